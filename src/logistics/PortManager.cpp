/*
 * Runs the port's window: it asks the server for orders, shows them in cells and sends the
 * player's fills, ships and swaps. Answers come in through onDataRes, which puts the work off to
 * the next frame of the current instance. lastInfos holds the orders sorted by id, and cells and
 * badge are drawn from it. asked holds requests by order and crate: waits uses it to hold back
 * repeats, swapping to count refreshes under way, and answered clears what the server has settled.
 */
#include "logistics/PortManager.h"

#include <algorithm>

#include "activity/ActivityManager.h"
#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/NotEnoughUIManager.h"
#include "logistics/PortTaskitem.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/Guide.h"
#include "toast/ask.h"
#include "ui/EffectsManager.h"
#include "ui/Help.h"
#include "ui/itemCell.h"

MEMBERS(PortManager, BaseWindow, instance, currentBuilding, showHelp, onClickRank, requestExchangeList,
        requestFill, sendPortSend, requestRefresh, freeRefresh, requestJewelRefresh, onClickJewelRefresh,
        showFillTip, closeFillTip, updateExchangList, updateTaskInfo, updateRedDot, updateTime,
        requestScoreInfo, updateScoreInfo, requestGetPointBonus, showScoreBonus, hideScoreBonus, taskListNode,
        taskListContent, timeTextList, timeEffect, noneTip, leftRefreshTimes, stateOpen, stateClose,
        bonusProcNode, bonusList, bonusTip, scoreProgress, pointReachBoard, pointUnReachBoard, btnRank,
        refreshNode, refreshUnitIcon, refreshCostNum, refreshCost, refreshCostUnit, fillTip, fillBlank,
        targetTime, leftRefreshNum, refreshNum, refreshId, activityState, lastInfos, scoreInfoRes,
        scoreRewardsList, initListener, clearListener, onDataRes, updateActivityInfo)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<PortManager> PortManager::instance;

namespace {

constexpr int module = 34;           // in the table of refresh prices
// Crates count from 1, so neither value can be mistaken for one. waits relies on both being no
// greater than ship.
constexpr int ship = 0, other = -1;  // what is asked for in place of a crate
// Used for listening and for its end alike, so the two can't differ. A message added here needs
// its case in onDataRes.
constexpr MSG::Id told[] = {MSG::PortListRes,  MSG::PortUpdataRes,    MSG::ScoreRewardRes,
                            MSG::PortResetRes, MSG::ActivityInfosRes, MSG::ScoreInfoRes};

}  // namespace

// The first window made becomes the instance; a later one doesn't push it aside.
void PortManager::created() {
  if (!instance) instance = this;
  initListener();
}

void PortManager::destroyed() {
  clearListener();
}

// --- Opening and closing ---

bool PortManager::opens(Ref<UBuilding> building) {
  constexpr int opening = 1402000;
  // Refused before anything is changed, so the window keeps its building and contents.
  if (!building || !mayAsk(opening, 1.2f)) return false;
  currentBuilding = building;
  showClosed();
  return true;
}

void PortManager::stands() {
  showCountdown();
}

bool PortManager::closes() {
  closeFillTip();
  for (const Ref<Text>& digit : timeTextList) digit->object().setActive(false);
  return true;
}

// Until the server has told of the festival and its orders.
void PortManager::showClosed() {
  constexpr int places = 3;
  // With no refreshes left freeRefresh says no until the list has come and showRefreshes has
  // counted them.
  leftRefreshNum = refreshNum = 0;
  activityState = -1;
  targetTime = 0;
  closeFillTip();
  for (const Ref<Text>& digit : timeTextList) digit->object().setActive(false);
  for (SceneObject* part : {&*noneTip, &*bonusProcNode, &*bonusTip, &*refreshNode}) part->setActive(false);
  taskListNode->setActive(true);
  leftRefreshTimes->setText("");
  btnRank->interactable = false;
  for (int i = 0; i < places; ++i) {
    SceneObject& cell = cellAt(*taskListContent, i);
    cell.setActive(true);
    // An empty order stands for a place whose order isn't known yet.
    cell.get<PortTaskitem>()->updateState(nullptr);
  }
  endCells(*taskListContent, places);
  updateTime();
}

// The digits appear out of a short sparkle.
void PortManager::showCountdown() {
  constexpr float sparkles = 0.8f;
  for (const Ref<SceneObject>& effect : timeEffect) effect->setActive(true);
  later(sparkles, [this] {
    for (const Ref<SceneObject>& effect : timeEffect) effect->setActive(false);
    for (const Ref<Text>& digit : timeTextList) digit->object().setActive(true);
  });
}

void PortManager::showHelp() {
  HOTFIX(this);
  closeFillTip();
  ::showHelp(CommonVariable::TipType::helpPort);
}

// --- What the server says ---

void PortManager::initListener() {
  HOTFIX();
  MsgManager::listen(told, &onDataRes);
}

void PortManager::clearListener() {
  HOTFIX();
  MsgManager::unlisten(told, &onDataRes);
}

// Static, so it reaches the window only through instance. The lambdas hold the decoded message by
// value, because they run when this call is long over.
void PortManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  const auto then = inNextFrame(instance);
  switch (msg) {
    case MSG::PortListRes:
      return then([res = event.as<PortListRes>()](PortManager& port) {
        // First of all, since updateRedDot reads the lastInfos that are filled here.
        port.updateExchangList(res);
        port.requestScoreInfo();
        ActivityManager::requestActivity(Activity::portRanking, port.tag());
        port.updateRedDot(res);
      });
    case MSG::PortUpdataRes:
      return then([res = event.as<PortUpdataRes>()](PortManager& port) {
        // The pointer to the order shares ownership of the whole message and so keeps it alive. -1
        // says that this message brings no refresh count and that the order is still the same one.
        port.replaceOrder({res, &res->infos()}, -1);
        port.requestScoreInfo();
      });
    case MSG::PortResetRes:
      return then([res = event.as<PortResetRes>()](PortManager& port) {
        // A count of 0 or more marks the order as swapped, which settles the requests made for the
        // old one.
        port.replaceOrder({res, &res->info()}, res->refreshnum());
      });
    case MSG::ActivityInfosRes:
      return then([res = event.as<ActivityInfosRes>()](PortManager& port) { port.heardActivities(*res); });
    case MSG::ScoreInfoRes:
      return then([res = event.as<ScoreInfoRes>()](PortManager& port) {
        // Only the answer to this window's own request counts, and only while it is open; the tag
        // tells it from others.
        if (port.object().active() && res->msghash() == port.tag()) port.updateScoreInfo(res);
      });
    case MSG::ScoreRewardRes:
      return then([res = event.as<ScoreRewardRes>()](PortManager& port) {
        // The claim's answer isn't shown itself; the score is asked for again instead.
        if (res->activityid() == Activity::port) port.requestScoreInfo();
      });
  }
}

// --- The orders ---

void PortManager::requestExchangeList(Ref<UBuilding> building) {
  // Without a building the list of the current one is asked for again.
  HOTFIX(this, building);
  if (!instance) instance = this;
  if (building) currentBuilding = building;
  if (!currentBuilding) return;
  PortListReq request;
  request.set_buildingid(currentBuilding->id);
  Net::send(request);
}

void PortManager::updateExchangList(Shared<const PortListRes> res) {
  HOTFIX(this, res);
  lastInfos.clear();
  // Each entry shares ownership of the message, so the orders live as long as lastInfos holds
  // them.
  for (const PortInfo& order : res->infos()) lastInfos.emplace_back(res, &order);
  // replaceOrder finds an order by its id less one, so the list must be in order of ids, and these
  // must run from 1 without gaps.
  std::ranges::stable_sort(lastInfos, {}, [](const auto& order) { return order->id(); });
  for (const auto& order : lastInfos) answered(*order, false);
  showRefreshes(res->refreshnum());
  taskListNode->setActive(true);
  for (size_t i = 0; i < lastInfos.size(); ++i) {
    SceneObject& cell = cellAt(*taskListContent, int(i));
    cell.get<PortTaskitem>()->updateState(lastInfos[i]);
    cell.setActive(true);
  }
  endCells(*taskListContent, int(lastInfos.size()));
}

// A negative count means that the server has named none: the numbers stay and only the text is
// drawn again. With 1 used 2 of the 3 free ones are left, and with one swap still unanswered the
// text says 1.
void PortManager::showRefreshes(int used) {
  constexpr int freeOnes = 3;
  if (used >= 0) {
    refreshNum = used;
    leftRefreshNum = std::max(freeOnes - used, 0);
  }
  leftRefreshTimes->setText(str(std::max(leftRefreshNum - swapping(), 0)));
}

void PortManager::replaceOrder(Shared<const PortInfo> info, int refreshnum) {
  updateTaskInfo(info, refreshnum);
  // Order 3 stands at place 2. An id of 0 wraps round to a huge number and is turned away by the
  // test below, as is one beyond the list.
  const size_t place = size_t(info->id() - 1);
  if (place >= lastInfos.size()) return;
  lastInfos[place] = info;
  updateRedDot(nullptr);
}

void PortManager::updateTaskInfo(Shared<const PortInfo> info, int refreshnum) {
  HOTFIX(this, info, refreshnum);
  // Before showRefreshes, which takes off the swaps still waiting. The other way round this swap
  // would count twice, once in the server's number and once as under way.
  answered(*info, refreshnum >= 0);
  showRefreshes(refreshnum);
  for (const Ref<SceneObject>& cell : taskListContent->children())
    if (PortTaskitem& order = *cell->get<PortTaskitem>(); order.checkInfo(info->id()))
      order.updateState(info);
}

// The badge says that some order can be completed with what is in store.
void PortManager::updateRedDot(Shared<const PortListRes> res) {
  HOTFIX(this, res);
  constexpr int open = 1;
  const bool ready = std::ranges::any_of(
      lastInfos, [](const auto& order) { return order->state() == open && PortTaskitem::inStore(*order); });
  // The flag means read, so it is the opposite of ready: false lights the badge.
  RedDotDataMgr::Main_Port_isRead = !ready;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainPort);
  // After a new list the cells have just been drawn. Without one a single order or the stock has
  // changed, and the cells show their amounts again.
  if (!res && object().active())
    for (const Ref<SceneObject>& cell : taskListContent->children()) cell->get<PortTaskitem>()->showStock();
}

void PortManager::showFillTip(Ref<PortTaskitem> target, int index) {
  HOTFIX(this, target, index);
  constexpr int port = 23;
  if (!currentBuilding || !target) return;
  // A crate that is full, or whose request or whose order's request is still unanswered, doesn't
  // open the tip.
  if (const Fillable::Slot crate = target->slot(index); crate.isFull || waits(crate.order, index)) return;
  fillTip->show(currentBuilding->buildingType, port, target, index);
  fillBlank->setActive(true);
}

void PortManager::closeFillTip() {
  HOTFIX(this);
  fillBlank->setActive(false);
  fillTip->close();
}

// The answer to a crate is that it's full, and to a whole order that its ship is away or that it's another
// one.
void PortManager::answered(const PortInfo& order, bool swapped) {
  constexpr int open = 1;
  // A swapped order keeps its id though it is another one, so the state alone wouldn't show that
  // the old requests are settled.
  const bool gone = swapped || order.state() != open;
  std::erase_if(asked, [&](const auto& one) {
    const auto [id, crate] = one.first;
    // ship and other are not above 0 and so never count as full; they end only with the order. If
    // crate 2 and the ship of order 4 are waiting and crate 2 is reported full, only the crate's
    // entry goes.
    const bool full = crate > 0 && crate <= order.items_size() && order.items(crate - 1).isfull();
    return id == order.id() && (gone || full);
  });
}

bool PortManager::waits(int id, int crate) const {
  return std::ranges::any_of(asked, [=](const auto& one) {
    const auto [order, what] = one.first;
    // A request for the whole order blocks each of its crates, while one for a crate leaves the
    // others free: with crate 2 waiting, crate 3 may still be asked for.
    return order == id && (what == crate || what <= ship) && one.second.waits();
  });
}

void PortManager::requestFill(int id, int index, int repay) {
  HOTFIX(this, id, index, repay);
  if (!currentBuilding || waits(id, index) || !mayAsk(MSG::PortGetReq)) return;
  PortGetReq request;
  request.set_buildingid(currentBuilding->id);
  request.set_portid(id);
  request.set_index(index);
  request.set_repayoption(repay);
  // Kept under order and crate, where waits finds it, until answered removes it.
  asked[{id, index}].send(request);
}

void PortManager::sendPortSend(int id) {
  HOTFIX(this, id);
  if (!currentBuilding || waits(id) || !mayAsk(MSG::PortSendReq)) return;
  PortSendReq request;
  request.set_buildingid(currentBuilding->id);
  request.set_portid(id);
  // While this waits, the order's crates can't be filled and it can't be swapped.
  asked[{id, ship}].send(request);
}

// Lists only what is short: of 10 needed with 4 in store 6 are offered, and items held in full are
// left out.
void PortManager::offerMissing(const PortInfo& order) {
  NotEnoughUIManager& list = *get<NotEnoughUIManager>();
  list.ClearRewards();
  for (const auto& [item, needed] : PortTaskitem::needed(order))
    if (const int missing = needed - InventoryManager::inquireAmount(item); missing > 0)
      list.AddRewards(item, missing);
  list.ShowUI("Port");
}

// --- Another order in place of one ---

void PortManager::requestRefresh(int id) {
  HOTFIX(this, id);
  closeFillTip();
  if (!currentBuilding || waits(id) || !mayAsk(MSG::PortResetReq)) return;
  PortResetReq request;
  request.set_buildingid(currentBuilding->id);
  request.set_portid(id);
  // The number on screen falls at once, since swapping already counts this request; the server's
  // own count follows with the answer.
  if (asked[{id, other}].send(request)) showRefreshes(-1);
}

// Those under way take free ones, too, and make the next one dearer.
int PortManager::swapping() const {
  return int(std::ranges::count_if(
      asked, [](const auto& one) { return one.first.second == other && one.second.waits(); }));
}

bool PortManager::freeRefresh() const {
  HOTFIX_VALUE(this);
  // With one free refresh left and one swap under way the answer is no, as that swap will use it
  // up.
  return leftRefreshNum > swapping();
}

void PortManager::requestJewelRefresh(int id) {
  HOTFIX(this, id);
  // Kept for onClickJewelRefresh, which is told only yes or no.
  refreshId = id;
  refreshNode->child(0).get<EffectsManager>()->Open(nullptr, false, nullptr);
  // The row's key is the module and the number of the coming refresh: 3 used and 1 under way make
  // it 34_5.
  auto price = RefreshNumJsonData::getItemData(str(module, "_", refreshNum + swapping() + 1));
  if (!price) price = RefreshNumJsonData::getItemData(module);  // it rises no more
  if (!price) return;
  refreshCostUnit = price->costUnit;
  refreshCost = price->costNum;
  refreshUnitIcon->sprite = AssetsManager::LoadItemIcon(refreshCostUnit);
  refreshCostNum->setText(str(refreshCost));
}

void PortManager::onClickJewelRefresh(bool confirm) {
  HOTFIX(this, confirm);
  closeFillTip();
  refreshNode->child(0).get<EffectsManager>()->Close(nullptr, false);
  if (!confirm) return;
  // Nothing is taken from the stock here, and the request names only building and order, not the
  // price. Unit and cost are those that requestJewelRefresh has shown.
  if (InventoryManager::inquireAmount(refreshCostUnit) >= refreshCost) return requestRefresh(refreshId);
  tellPlayer(InventoryManager::getItemNameByID(refreshCostUnit) + "不足");
}
