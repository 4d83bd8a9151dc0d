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
#include "logistics/PortTaskitem.h"
#include "main/MainButtonUi.h"
#include "market/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/itemCell.h"

MEMBERS(PortManager, BaseWindow, instance, currentBuilding, close, showHelp, onClickRank, requestExchangeList,
        requestFill, sendPortSend, requestRefresh, freeRefresh, requestJewelRefresh, onClickJewelRefresh,
        showFillTip, closeFillTip, updateExchangList, updateTaskInfo, updateRedDot, updateTime,
        requestScoreInfo, updateScoreInfo, requestGetPointBonus, showScoreBonus, hideScoreBonus, taskListNode,
        taskListContent, timeTextList, timeEffect, noneTip, leftRefreshTimes, stateOpen, stateClose,
        bonusProcNode, bonusList, bonusTip, scoreProgress, pointReachBoard, pointUnReachBoard, btnRank,
        refreshNode, refreshUnitIcon, refreshCostNum, refreshCost, refreshCostUnit, fillTip, fillBlank,
        targetTime, leftRefreshNum, refreshNum, refreshId, activityState, ShowWindow, HideWindow,
        initListener, clearListener, onDataRes, updateActivityInfo)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<PortManager> PortManager::instance;

namespace {

constexpr int module = 34;  // in the table of refresh prices
constexpr MSG::Id told[] = {MSG::PortListRes,  MSG::PortUpdataRes,    MSG::ScoreRewardRes,
                            MSG::PortResetRes, MSG::ActivityInfosRes, MSG::ScoreInfoRes};

}  // namespace

void PortManager::created() {
  if (!instance) instance = this;
  initListener();
}

void PortManager::destroyed() {
  clearListener();
}

// --- Opening and closing ---

void PortManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                             bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  constexpr int opening = 1402000;
  if (!building || !mayAsk(opening, 1.2f)) return;
  currentBuilding = building;
  const Action opened = mine([this] { showCountdown(); });
  BaseWindow::ShowWindow(type, needEffect, building, opened, FromMainUI,
                         mine([this] { ActivityManager::requestActivity(Activity::port, tag()); }));
  showClosed();
}

// Until the server has told of the Activity::port and its orders.
void PortManager::showClosed() {
  constexpr int places = 3;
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

void PortManager::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  for (const Ref<Text>& digit : timeTextList) digit->object().setActive(false);
  const Action closed = [] {
    freeMain();
    if (!Guide::guiding && MainButtonUi::_instance) MainButtonUi::_instance->checkCloseGuide(false);
  };
  BaseWindow::HideWindow(needEffect, closed, ControlBtn);
}

void PortManager::close() {
  HOTFIX(this);
  closeFillTip();
  if (MainButtonUi::_instance) MainButtonUi::_instance->ClosePort();
}

void PortManager::showHelp() {
  HOTFIX(this);
  closeFillTip();
  if (MainButtonUi::_instance) MainButtonUi::_instance->showHelp(CommonVariable::TipType::helpPort);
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

void PortManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  const auto then = inNextFrame(instance);
  switch (msg) {
    case MSG::PortListRes:
      return then([res = event.as<PortListRes>()](PortManager& port) {
        port.updateExchangList(res);
        port.requestScoreInfo();
        ActivityManager::requestActivity(Activity::portRanking, port.tag());
        port.updateRedDot(res);
      });
    case MSG::PortUpdataRes:
      return then([res = event.as<PortUpdataRes>()](PortManager& port) {
        port.replaceOrder({res, &res->infos()}, -1);
        port.requestScoreInfo();
      });
    case MSG::PortResetRes:
      return then([res = event.as<PortResetRes>()](PortManager& port) {
        port.replaceOrder({res, &res->info()}, res->refreshnum());
      });
    case MSG::ActivityInfosRes:
      return then([res = event.as<ActivityInfosRes>()](PortManager& port) { port.heardActivities(*res); });
    case MSG::ScoreInfoRes:
      return then([res = event.as<ScoreInfoRes>()](PortManager& port) {
        if (port.object().active() && res->msghash() == port.tag()) port.updateScoreInfo(res);
      });
    case MSG::ScoreRewardRes:
      return then([res = event.as<ScoreRewardRes>()](PortManager& port) {
        if (res->activityid() == Activity::port) port.requestScoreInfo();
      });
  }
}

// --- The orders ---

void PortManager::requestExchangeList(Ref<UBuilding> building) {
  HOTFIX(this, building);
  if (!instance) instance = this;
  if (building) currentBuilding = building;
  if (!currentBuilding) return;
  PortListReq request;
  request.set_buildingid(currentBuilding->id);
  Net::send(MSG::PortListReq, request);
}

void PortManager::updateExchangList(std::shared_ptr<const PortListRes> res) {
  HOTFIX(this, res);
  lastInfos.clear();
  for (const PortInfo& order : res->infos()) lastInfos.emplace_back(res, &order);
  std::ranges::stable_sort(lastInfos, {}, [](const auto& order) { return order->id(); });
  showRefreshes(res->refreshnum());
  taskListNode->setActive(true);
  for (size_t i = 0; i < lastInfos.size(); ++i) {
    SceneObject& cell = cellAt(*taskListContent, int(i));
    cell.get<PortTaskitem>()->updateState(lastInfos[i]);
    cell.setActive(true);
  }
  endCells(*taskListContent, int(lastInfos.size()));
}

void PortManager::showRefreshes(int used) {
  constexpr int freeOnes = 3;
  if (used >= 0) {
    refreshNum = used;
    leftRefreshNum = std::max(freeOnes - used, 0);
  }
  leftRefreshTimes->setText(str(leftRefreshNum));
}

void PortManager::replaceOrder(std::shared_ptr<const PortInfo> info, int refreshnum) {
  updateTaskInfo(info, refreshnum);
  const size_t place = size_t(info->id() - 1);
  if (place >= lastInfos.size()) return;
  lastInfos[place] = info;
  updateRedDot(nullptr);
}

void PortManager::updateTaskInfo(std::shared_ptr<const PortInfo> info, int refreshnum) {
  HOTFIX(this, info, refreshnum);
  showRefreshes(refreshnum);
  for (const Ref<SceneObject>& cell : taskListContent->children())
    if (PortTaskitem& order = *cell->get<PortTaskitem>(); order.checkInfo(info->id()))
      order.updateState(info);
}

// The badge says that some order can be completed with what is in store.
void PortManager::updateRedDot(std::shared_ptr<const PortListRes> res) {
  HOTFIX(this, res);
  constexpr int open = 1;
  const bool ready = std::ranges::any_of(
      lastInfos, [](const auto& order) { return order->state() == open && PortTaskitem::inStore(*order); });
  RedDotDataMgr::Main_Port_isRead = !ready;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainPort);
  if (!res && object().active())
    for (const Ref<SceneObject>& cell : taskListContent->children()) cell->get<PortTaskitem>()->showStock();
}

void PortManager::showFillTip(Ref<PortTaskitem> target, int index) {
  HOTFIX(this, target, index);
  constexpr int port = 23;
  if (!currentBuilding || !target || target->slot(index).isFull) return;
  fillTip->show(currentBuilding->buildingType, port, target, index);
  fillBlank->setActive(true);
}

void PortManager::closeFillTip() {
  HOTFIX(this);
  fillBlank->setActive(false);
  fillTip->close();
}

void PortManager::requestFill(int id, int index, int repay) {
  HOTFIX(this, id, index, repay);
  if (!currentBuilding || !mayAsk(MSG::PortGetReq)) return;
  PortGetReq request;
  request.set_buildingid(currentBuilding->id);
  request.set_portid(id);
  request.set_index(index);
  request.set_repayoption(repay);
  Net::send(MSG::PortGetReq, request);
}

bool PortManager::sendPortSend(int id) {
  HOTFIX_VALUE(this, id);
  if (!currentBuilding || !mayAsk(MSG::PortSendReq)) return false;
  PortSendReq request;
  request.set_buildingid(currentBuilding->id);
  request.set_portid(id);
  Net::send(MSG::PortSendReq, request);
  return true;
}

// --- Another order in place of one ---

void PortManager::requestRefresh(int id) {
  HOTFIX(this, id);
  closeFillTip();
  if (!currentBuilding || !mayAsk(MSG::PortResetReq)) return;
  PortResetReq request;
  request.set_buildingid(currentBuilding->id);
  request.set_portid(id);
  Net::send(MSG::PortResetReq, request);
}

void PortManager::requestJewelRefresh(int id) {
  HOTFIX(this, id);
  refreshId = id;
  refreshNode->child(0).get<EffectsManager>()->Open(nullptr, false, nullptr);
  auto price = RefreshNumJsonData::getItemData(str(module, "_", refreshNum + 1));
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
  if (InventoryManager::inquireAmount(refreshCostUnit) >= refreshCost) return requestRefresh(refreshId);
  if (ToastManager::Instance)
    ToastManager::Instance->showMsgBox(MessageBox::OK, "提示", "雾岭币不足", nullptr, nullptr, "", false);
}
