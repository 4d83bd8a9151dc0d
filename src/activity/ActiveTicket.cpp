#include "activity/ActiveTicket.h"

#include <algorithm>
#include <utility>

#include "activity/TicketEffectManager.h"
#include "building/UBuilding.h"
#include "core/DataDicConventer.h"
#include "core/parse.h"
#include "core/tables/activity.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "engine/time.h"
#include "game/ActivityMsg.pb.h"
#include "game/Pay.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

MEMBERS(ActiveTicket, PayWindow, instance, activityInfo, vipStaticUnLock, updateActivityTime, isActivityOpen,
        getActiveId, getActivityName, Clear, initListener, clearListener, requestActiveState,
        requestShowLevel, init, close, onClickClose, onClickGotoGetScore, tryPay, IsWaiting, updateItemList,
        showDetail, hideDetail, onRectValChanged, showUpgradeLevel, showListLevelUpgrade, showItemUnlock,
        itemContent, itemParentContent, viewRect, tipL, tipR, tipDetail, listProgressBoard, levelEffect,
        btnVipBuy, btnBuyLevel, btnToGetScore, vipBuyOver, ticketObj, maxLevelTip, srItemList, itemTemplates,
        listProgress, levelProgress, levelExptip, listExptip, levelText, ticketPriceText, leveUpPriceText,
        leftTime, updateActivityInfo, onDataRes, updateGoodsList)
KNOWN_AS(ActiveTicket, updateChargeInfo, ActiveTicket::updateGoodsList)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<ActiveTicket> ActiveTicket::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::ActiveBaseShowRes, MSG::ActiveGetRewardRes};

// When the list of activities comes, several corners of the game want to know of the pass at once.
bool firstInFrame(int64_t& last) {
  return std::exchange(last, Time::frame) != Time::frame;
}

void askForState() {
  static int64_t asked = -1;
  if (!firstInFrame(asked)) return;
  ActiveBaseShowReq request;
  request.set_activityid(ActiveTicket::activityInfo->activityid());
  Net::send(request);
}

}  // namespace

void ActiveTicket::created() {
  module = CHARGE_TYPE::TICKET;
  instance = this;
  PayWindow::created();
  initListener();
}

void ActiveTicket::destroyed() {
  PayWindow::destroyed();
  clearListener();
}

void ActiveTicket::initListener() {
  HOTFIX(this);
  MsgManager::listen(heard, static_cast<PayWindow*>(this));
}

void ActiveTicket::clearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, static_cast<PayWindow*>(this));
}

// --- The activity ---

void ActiveTicket::updateActivityInfo(const ActivityInfo& info) {
  HOTFIX(info);
  activityInfo = std::make_shared<ActivityInfo>(info);
  askForState();
}

int64_t ActiveTicket::updateActivityTime() {
  HOTFIX_VALUE();
  if (!activityInfo) return -1;
  return std::max<int64_t>(-1, activityInfo->endtime() / 1000 - Net::Connection::now());
}

bool ActiveTicket::isActivityOpen() {
  HOTFIX_VALUE();
  return updateActivityTime() >= 0;
}

int ActiveTicket::getActiveId() {
  HOTFIX_VALUE();
  return instance ? instance->activeId : -1;
}

std::string ActiveTicket::getActivityName() {
  HOTFIX_VALUE();
  return activityInfo ? activityInfo->name() : "通行证";
}

void ActiveTicket::Clear() {
  HOTFIX();
  activityInfo = nullptr;
  vipStaticUnLock = false;
}

// --- Opening and closing ---

bool ActiveTicket::opens(Ref<UBuilding>) {
  if (isActivityOpen())
    init();
  else
    ToastManager::tip("通行证活动已结束");
  return isActivityOpen();
}

void ActiveTicket::init() {
  HOTFIX(this);
  for (const Ref<SceneObject>& part :
       {tipDetail, tipL, tipR, btnBuyLevel, btnVipBuy, vipBuyOver, ticketObj, btnToGetScore, levelEffect})
    part->setActive(false);
  for (const auto& tip : {levelExptip, listExptip}) tip->object().setActive(false);
  levelProgress->fillAmount = 0;
  for (const auto& text : {levelText, ticketPriceText, leveUpPriceText}) text->setText("");
  toshow = true;
  waitforanime = false;
}

void ActiveTicket::close() {
  HOTFIX(this);
  object().setActive(false);
}

void ActiveTicket::onClickClose() {
  HOTFIX(this);
  BaseWindow::close();
}

void ActiveTicket::onClickGotoGetScore() {
  HOTFIX(this);
  close();
  if (MainButtonUi::_instance) MainButtonUi::_instance->openTask(nullptr);
}

void ActiveTicket::frame(float) {
  const Ref<MainMenuManager> menu = MainMenuManager::instance;
  if (const int64_t now = Net::Connection::now(); menu && std::exchange(shownTime, now) != now)
    leftTime->setText(menu->UpdateActiveTicketTime());
}

// The list has its new width by then.
void ActiveTicket::physics() {
  if (srTargetPos < 0) return;
  srItemList->setPosition({std::exchange(srTargetPos, -1.0f), 0});
  onRectValChanged();
}

// --- The server ---

void ActiveTicket::requestActiveState() {
  HOTFIX(this);
  askAtRest = waitforanime;
  if (waitforanime || !isActivityOpen()) return;
  static int64_t asked = -1;
  askForState();
  if (firstInFrame(asked)) requestDataList();
}

void ActiveTicket::requestShowLevel() {
  HOTFIX(this);
  ActiveShowLevelReq request;
  request.set_acitiveid(activeId);
  Net::send(request);
}

void ActiveTicket::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::ActiveBaseShowRes) {
    const auto state = messageEvent.as<ActiveBaseShowRes>();
    updateItemList(state);
  } else if (msg == MSG::ActiveGetRewardRes) {
    requestActiveState();
  } else {
    PayWindow::onDataRes(msg, messageEvent);
  }
}

// --- What is sold ---

void ActiveTicket::updateGoodsList(Shared<const PayOrdersListRes> reply) {
  HOTFIX(this, reply);
  enum { pass = 3, levels };
  for (const PayOrderModelDTO& model : reply->ordermodels()) {
    const auto row = DataDicConventer::convertData<ChargeJsonData>(model.data());
    if (!row || row->moduleId != module) continue;
    row->init();
    if (row->type == pass) {
      ticketGoodsId = row->id;
      ticketPriceText->setText(row->moneyGame);
    } else if (row->type == levels) {
      ticketLevelGoodsId = row->id;
      ticketLevelGoodsPrice = decimalNumber(std::string(row->moneyGame)).value_or(row->moneyYuan);
      leveUpPriceText->setText(row->moneyGame);
    }
  }
}

void ActiveTicket::tryPay(int type) {
  HOTFIX(this, type);
  enum { pass, levels };
  if (waitforanime) return;
  if (type == pass) requestPay(ticketGoodsId);
  if (type != levels) return;
  askPlayer(str("确认花费", digits(ticketLevelGoodsPrice), "元购买", getActivityName(),
                "直升礼包？<color=green>(直升到20级)</color>"),
            mine([this] { requestPay(ticketLevelGoodsId); }));
}

// Nothing is offered until the server has told what the player has now. Bought levels are shown as they come.
void ActiveTicket::onPaid(const std::vector<int>& goods) {
  for (const auto& button : {btnVipBuy, btnBuyLevel}) button->setActive(false);
  thank(mine([=, this] {
    toshow |= std::ranges::count(goods, ticketLevelGoodsId) > 0;
    requestActiveState();
  }));
}
