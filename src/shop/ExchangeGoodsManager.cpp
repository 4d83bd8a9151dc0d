/*
 * Runs the exchange window: it finds the open activities, lets the player choose a tab and loads
 * what that tab offers. The replies form a chain, from the activity list to the node of the chosen
 * tab, to the node's offer, and on to the product request. onDataRes moves each handled reply to
 * the main thread, and those of the activity chain count only when they carry this window's tag.
 * outtime locks the tabs while a load is running, and menuType says which tab the answers are for.
 */
#include "shop/ExchangeGoodsManager.h"

#include "activity/ActivityManager.h"
#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/Item.pb.h"
#include "game/RealShop.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "shop/ExchangeDetailWnd.h"
#include "shop/ExchangeScore.h"
#include "startup/serviceReply.h"
#include "task/Guide.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(ExchangeGoodsManager, BaseWindow, instance, PageIds, menuType, shopCoinNum, scoreNode, onClickClose,
        onClickHelp, onChangeMenuType, forceChangeMenuType, changeMenuType, updateActivityState,
        updateActivityNodeInfo, updateActivityNodeFunc, requestGoodsInfo,
        (updateGoodsInfos, void(std::string, Node, Offer), void(Shared<const RealShopRes>)),
        updateNewPlayerActivity, UpdateImgShopInfo, requestItemNum, requestHistory, callToMiniprogramAuth,
        callToMiniprogramHistory, updateAccountInfo, OnClickToMiniprogramMain, requestShopList, showMenu,
        showExchangeWnd, showAddressWnd, menuBtns, interfaceMenu, sp_sec, sp_unsec, goodsContent, detailWnd,
        loadTip, imgShopNode, imgContent, currencyNode, currencyAddNode, imgShopPic, scrollImg, showImgPic,
        onDataRes)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;
using Tarn::UserData;

Ref<ExchangeGoodsManager> ExchangeGoodsManager::instance;
const char* ExchangeGoodsManager::failed = "打开栖禾云商小程序失败";
// Tabs count from 1 and this list from 0: tab 3 reads PageIds[2], which is "duihuan". Its length
// also limits which tabs changeMenuType accepts.
std::vector<std::string> ExchangeGoodsManager::PageIds{"231030", "", "duihuan", ""};

namespace {

// created and destroyed both use this list, so what is listened to is also given up. A message
// added here needs a branch in onDataRes as well.
constexpr MSG::Id heard[] = {MSG::RealOrderListRes, MSG::RealShopBuyRes,         MSG::RealShopRes,
                             MSG::AddressUpdateRes, MSG::AddressListRes,         MSG::ActivityInfosRes,
                             MSG::ActivityNodeRes,  MSG::ActivityNodeFunctionRes};

template <class Reply>
std::shared_ptr<const Reply> noted(const MessageEvent& event) {
  const auto reply = event.as<Reply>();
  return reply;
}

}  // namespace

void ExchangeGoodsManager::created() {
  instance = this;
  MsgManager::listen(heard, this);
  ExchangeScore::initListener();
}

void ExchangeGoodsManager::destroyed() {
  MsgManager::unlisten(heard, this);
}

// Sent along with the activity requests and compared with msghash in the replies, so that answers
// to other askers are passed over.
std::string ExchangeGoodsManager::tag() const {
  return std::to_string(object().number());
}

// --- Opening and closing ---

bool ExchangeGoodsManager::opens(Ref<UBuilding>) {
  // With no tab open, askAgain asks for the whole activity list, and the first tab chosen
  // afterwards can't be taken for the one already open.
  menuType = -1;
  outtime = 0;  // what was loading when it closed doesn't matter any more
  for (const auto& panel : interfaceMenu) panel->setActive(false);
  // During the guide the tabs stay as they are; otherwise they are hidden until the activity list
  // says which of them are open.
  if (!Guide::guiding)
    for (const auto& tab : menuBtns) tab->setActive(false);
  imgShopNode->setActive(true);
  imgShopNode->setSize(object().size());
  imgShopPic->object().setActive(false);
  // A page of products from an earlier visit may have left the currency at 128 and 124.
  placeCurrency(80, 80);
  say("获取活动信息...");
  return true;
}

void ExchangeGoodsManager::stands() {
  detailWnd->setActive(false);
}

// What was loading when the line broke doesn't come any more.
void ExchangeGoodsManager::askAgain() {
  // This also lifts the lock on the tabs, so a caller that wants them locked must set outtime
  // after this call.
  outtime = 0;
  if (menuType < 1) return ActivityManager::requestActivities(tag(), nullptr);
  // menuType is at least 1 here, so the index can't fall below 0. When the activity is no longer
  // known, nothing is asked for.
  if (const auto activity = ActivityManager::getActivity(PageIds.at(size_t(menuType) - 1)))
    ActivityManager::requestActivityNodeInfo(activity->activityId, tag());
}

void ExchangeGoodsManager::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::ExchangeWnd, nullptr);
}

void ExchangeGoodsManager::onClickHelp() {
  HOTFIX(this);
  showHelp(CommonVariable::TipType::helpExchange);
}

void ExchangeGoodsManager::frame(float seconds) {
  outtime = std::max(0.0f, outtime - seconds);
}

void ExchangeGoodsManager::say(const std::string& text) {
  loadTip->setText(text);
  loadTip->object().setActive(true);
}

// So far below the window's upper edge.
void ExchangeGoodsManager::placeCurrency(float add, float amount) {
  // Heights count from the middle of the window, so its upper edge lies at half its height. In a
  // window 1280 high the edge is at 640, and a distance of 80 gives 560.
  const float top = object().size().y / 2;
  const auto place = [](SceneObject& part, float y) { part.setPosition({part.position().x, y}); };
  place(*currencyAddNode, top - add);
  place(*currencyNode, top - amount);
}

// --- Tabs ---

void ExchangeGoodsManager::updateActivityState(Shared<const ActivityInfosRes> list) {
  HOTFIX(this, list);
  if (!object().active()) return;  // closed meanwhile
  // Counts from 1 like menuType, which leaves 0 free for "none open". If only PageIds[2] is open,
  // this becomes 3.
  int first = 0;
  for (size_t i = 0; i < menuBtns.size(); ++i) {
    // The scene may hold more buttons than there are page ids; those beyond the list are hidden,
    // not looked up.
    const bool open = i < PageIds.size() && ActivityManager::isActivityOpen(PageIds[i]);
    menuBtns[i]->setActive(open);
    if (open && !first) first = int(i) + 1;
  }
  if (first) return onChangeMenuType(first);
  say("暂无活动！");
  // Without an open tab no product page follows to ask for the points, so that is done here.
  requestItemNum();
}

void ExchangeGoodsManager::onChangeMenuType(int type) {
  HOTFIX(this, type);
  changeMenuType(type, false);
}

void ExchangeGoodsManager::forceChangeMenuType(int type) {
  HOTFIX(this, type);
  changeMenuType(type, true);
}

void ExchangeGoodsManager::changeMenuType(int type, bool force) {
  HOTFIX(this, type, force);
  constexpr float longest = 10;
  constexpr const char *chosen = "#A44F18", *other = "#4A81D5";
  // A choice is ignored when it is out of range, when the tabs are locked, or when that tab is
  // already open and the change isn't forced. Force doesn't get past the lock.
  if (type < 1 || type > int(PageIds.size()) || outtime > 0 || (type == menuType && !force)) return;
  // The history opens outside this window, so menuType, the marked tab and the lock stay as they
  // were.
  if (type == history) return requestHistory();
  // Checked before menuType changes, so a tab without an activity leaves the earlier one chosen.
  if (!ActivityManager::getActivity(PageIds[size_t(type) - 1])) return say("活动未开放");
  menuType = type;
  askAgain();
  // Must come after askAgain, which sets outtime to 0. If no answer comes, frame counts these ten
  // seconds down and the tabs open again by themselves.
  outtime = longest;
  for (size_t i = 0; i < menuBtns.size(); ++i) {
    const bool on = int(i) + 1 == type;
    menuBtns[i]->get<Image>()->sprite = on ? sp_sec : sp_unsec;
    Color::parse(on ? chosen : other, menuBtns[i]->child(0).get<Image>()->color);
  }
  // The old tab's panel goes at once; the new one is shown when its products have arrived.
  for (const auto& panel : interfaceMenu) panel->setActive(false);
}

// The next tab can be chosen 1.5 seconds after the last one, or as soon as that has been loaded.
void ExchangeGoodsManager::loaded() {
  constexpr float spared = 8.5f;
  // An answer after 0.5 seconds finds 9.5 left and leaves 1, so the lock lasts 1.5 in all. An
  // answer after 4 seconds finds 6, and the result is held at 0.
  outtime = std::max(0.0f, outtime - spared);
}

void ExchangeGoodsManager::updateActivityNodeInfo(Node info) {
  HOTFIX(this, info);
  // Kept because the next reply brings only the offer; onDataRes puts the two together again for
  // updateActivityNodeFunc.
  nodeInfo = info;
  if (info) return ActivityManager::requestActivityNodeFunc(info->id(), tag());
  say("活动未开放");
  // The chain ends here, so the lock is shortened now. On success it goes on until the products
  // are answered.
  loaded();
}

void ExchangeGoodsManager::updateActivityNodeFunc(Offer finfo, Node info) {
  HOTFIX(this, finfo, info);
  if (!object().active()) return;
  if (!finfo || !finfo->has_shop()) {
    say("获取活动信息失败，请稍后重试！");
    return loaded();
  }
  const auto& categories = finfo->shop().shopcategoryids();
  say("获取商品列表...");
  // The first page is enough, since requestGoodsInfo asks for up to 999 products at once. The lock
  // isn't touched here, because the answer to that request shortens it.
  requestGoodsInfo(1, {categories.begin(), categories.end()}, info, finfo);
}

// --- The shop's other pages ---

void ExchangeGoodsManager::requestHistory() {
  HOTFIX(this);
  // Both the WeChat id and the shop tag are needed to go straight to the orders. Otherwise the
  // player is sent to the login page, and the account is fetched again once that call has
  // succeeded.
  if (!UserData::WxUnionId.empty() && UserData::MiniShopTag) return callToMiniprogramHistory();
  callToMiniprogramAuth();
}

void ExchangeGoodsManager::callToMiniprogramAuth() {
  HOTFIX(this);
  CommonVariable::callToMiniprogramByPath(
      str("pages/login/login?onlyAuth=true&orlAppId=velmora&flag=myorder&orlAccountId=", UserData::AccountId),
      mine([this] { updateAccountInfo(); }), failed);
}

void ExchangeGoodsManager::callToMiniprogramHistory() {
  HOTFIX(this);
  CommonVariable::callToMiniprogramByPath(
      str("pages/order/myorder?onlyAuth=true&orlAppId=velmora&orlAccountId=", UserData::AccountId,
          "&flag=myorder"),
      nullptr, "");
}

void ExchangeGoodsManager::updateAccountInfo() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->fetchAccount();
}

void ExchangeGoodsManager::OnClickToMiniprogramMain() {
  HOTFIX(this);
  CommonVariable::callToMiniprogramByPath(
      str("pages/index/index?orlAppId=velmora&flag=myorder&orlAccountId=", UserData::AccountId), nullptr,
      failed);
}

// --- What the game itself would give ---

void ExchangeGoodsManager::requestShopList() {
  HOTFIX(this);
  if (!mayAsk(MSG::RealShopReq)) return;
  RealShopReq request;
  request.set_neednum(999);
  Net::send(request);
}

void ExchangeGoodsManager::updateGoodsInfos(Shared<const RealShopRes> rsRes) {
  HOTFIX(this, rsRes);
  enum { Real = 1, Virtual };
  // Each reply replaces the lists. Goods of a type other than 1 or 2 end up in neither of them.
  realGoodsInfoList.clear();
  virtualGoodsInfoList.clear();
  for (const RealGoodsInfo& info : rsRes->goods()) {
    if (info.goodstype() == Real) realGoodsInfoList.push_back(std::make_shared<RealGoodsInfo>(info));
    if (info.goodstype() == Virtual) virtualGoodsInfoList.push_back(std::make_shared<RealGoodsInfo>(info));
  }
  showMenu();
}

void ExchangeGoodsManager::showMenu() {
  HOTFIX(this);
  constexpr int real = 1;
  int shown = 0;
  // The cells follow the game's own table, not the lists just filled, and only rows of type 1 get
  // one.
  for (const auto& [id, row] : GoodsExchangeJsonData::dataDic)
    if (row->F_type == real) cellAt(*goodsContent, shown++).setActive(true);
  endCells(*goodsContent, shown);
}

void ExchangeGoodsManager::showExchangeWnd(ServiceReply itemdata) {
  HOTFIX(this, itemdata);
  detailWnd->get<ExchangeDetailWnd>()->init(itemdata);
}

void ExchangeGoodsManager::showAddressWnd(ServiceReply itemdata, int num) {
  HOTFIX(this, itemdata, num);
}

// --- Replies ---

void ExchangeGoodsManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  // The activities are filed before this window looks at them.
  const auto take = [this](const auto& reply, auto step) {
    // The step runs later, so the lambda holds its own share of the reply. The tag is compared at
    // that time too.
    Loom::QueueOnMainThread(mine([=, this] {
      if (reply->msghash() == tag()) step(*reply);
    }));
  };
  if (msg == MSG::ActivityInfosRes) {
    const auto reply = messageEvent.as<ActivityInfosRes>();
    take(reply, [=, this](const auto&) { updateActivityState(reply); });
  } else if (msg == MSG::ActivityNodeRes) {
    take(messageEvent.as<ActivityNodeRes>(), [this](const ActivityNodeRes& reply) {
      // A reply without an activity is passed on as null, which updateActivityNodeInfo reports as
      // not open.
      updateActivityNodeInfo(reply.has_activity() ? std::make_shared<ActivityNodeInfo>(reply.activity())
                                                  : nullptr);
    });
  } else if (msg == MSG::ActivityNodeFunctionRes) {
    // Only the first node of the reply is used, and an empty list becomes null. nodeInfo is read
    // when the step runs, so it is the node stored last by then.
    take(messageEvent.as<ActivityNodeFunctionRes>(), [this](const ActivityNodeFunctionRes& reply) {
      updateActivityNodeFunc(reply.activitynodes().empty()
                                 ? nullptr
                                 : std::make_shared<ActivityNodeFunctionInfo>(reply.activitynodes(0)),
                             nodeInfo);
    });
  } else if (msg == MSG::RealShopRes) {
    const auto reply = noted<RealShopRes>(messageEvent);
    // These replies carry no check of the tag, so the lists are refreshed whoever asked for them.
    Loom::QueueOnMainThread(mine([=, this] { updateGoodsInfos(reply); }));
  } else if (msg == MSG::RealShopBuyRes) {
    noted<RealShopBuyRes>(messageEvent);
  } else if (msg == MSG::AddressListRes) {
    noted<AddressListRes>(messageEvent);
  } else if (msg == MSG::AddressUpdateRes) {
    noted<AddressUpdateRes>(messageEvent);
  } else if (msg == MSG::RealOrderListRes) {
    noted<RealOrderListRes>(messageEvent);
  }
}
