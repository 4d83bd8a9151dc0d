#include "logistics/Express.h"

#include <algorithm>

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "building/buffIcons.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/MusicManager.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tip.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/BuildingMsg.pb.h"
#include "game/Exchange.pb.h"
#include "inventory/NotEnoughUIManager.h"
#include "logistics/ExpressCell.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/Help.h"
#include "ui/itemCell.h"

MEMBERS(Express, BaseWindow, instance, expresslist, currentBuilding, show, onClickExchange, onClickDelete,
        onClickSpeedup, onClickHelp, requestListUpdate, updateExpressInfos, updateRemain, UpdateRedDot,
        selectCell, currentCellAutoSet, updateCurrentInfoState, getSpeedUpInfo, getBuildingPos,
        calculateCameraInfo, expressPointScreenPosCalc, updateDeliveringState, updateCarMoveState, carMove,
        ButtonOver, UpdateIndex, brushMap, tilebase, expressLimitTimesText, cdStateTip, cdTip, speedupCost,
        deliveryText, buffListContent, taskCellBase, infonode, costContent, bonusNode, cdnode, speedUpBtn,
        currentNode, heroParent, speedupUnitIcon, currentNPC, accept, sencond, delivingProgress, third,
        miniMap, defaultIcon, expIcon, pointDoing, pointOver, over, Delivery, expressPort, deliverNode, car,
        Over, miniMapCamera, buildingId, nLimitRemain, vLimitRemain, currentCell, delivering, publicCDStart,
        publicCDEnd, delivernum, carTrailPointIndex, expressInfos, currentInfo, speedup_unit, speedup_price,
        speedup_pricerate, Clear, HideWindow, updateBuffList, initListener, clearListener, onDataRes,
        updateTask)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<Express> Express::instance;

namespace {

constexpr MSG::Id told[] = {MSG::ExpressListRes, MSG::ExpressGetRes, MSG::ExpressResetRes};
enum State { Open = 0, Cooling = 1, Hidden = 2 };

}  // namespace

void Express::created() {
  instance = this;
  baseCameraPos = miniMapCamera->object().position();
  initListener();
  BuffManager::changed.add({this, &Express::updateBuffList});
}

void Express::destroyed() {
  clearListener();
  BuffManager::changed.remove({this, &Express::updateBuffList});
}

void Express::Clear() {
  HOTFIX();
  instance = nullptr;
  expresslist = nullptr;
}

// --- Opening and closing ---

bool Express::opens(Ref<UBuilding> building) {
  if (!building || object().active()) return false;
  currentBuilding = building;
  buildingId = building->id;
  currentNPC->sprite = defaultIcon;
  expressLimitTimesText->setText("");
  endDelivery();
  miniMapCamera->object().setActive(true);
  getSpeedUpInfo();
  calculateCameraInfo();
  expressPointScreenPosCalc();
  for (const auto& [id, cell] : expressInfos) place(*cell);
  return true;
}

void Express::appears() {
  updateBuffList(BuffManager::buffList);
}

void Express::show(Ref<UBuilding> building) {
  HOTFIX(this, building);
  if (!opens(building)) return;
  currentNode->setActive(true);
  ButtonOver(false);
  GetEffmang()->Open(nullptr, true, mine([this] { askAgain(); }));
}

bool Express::closes() {
  if (Guide::keepsWindow()) return false;
  Tween::stop(car);
  return true;
}

// The lesson of a level that the player has passed long ago may begin now.
void Express::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  const Action gone = [callback] {
    if (MainButtonUi::_instance) MainButtonUi::_instance->checkCloseGuide(true);
    if (callback) callback();
  };
  BaseWindow::HideWindow(needEffect, gone, ControlBtn);
}

void Express::closed() {
  if (miniMapCamera) miniMapCamera->object().setActive(false);
  portrait.putAway();
}

void Express::onClickHelp() {
  HOTFIX(this);
  showHelp(CommonVariable::TipType::helpExpress);
}

void Express::frame(float) {
  updateCurrentInfoState(false);
  if (outdated) requestListUpdate(nullptr);
  // An order is delivered or discarded.
  accept->get<Button>()->interactable = !delivery.waits() && !discard.waits();
  speedUpBtn->get<Button>()->interactable = !hurry.waits();
}

void Express::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  offerBuffs(*buffListContent, list, BuildingType::kuaidizhan);
}

// --- What the server says ---

void Express::initListener() {
  HOTFIX();
  MsgManager::listen(told, &onDataRes);
}

void Express::clearListener() {
  HOTFIX();
  MsgManager::unlisten(told, &onDataRes);
}

void Express::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  const auto then = inNextFrame(instance);
  switch (msg) {
    case MSG::ExpressListRes:
      expresslist = event.as<ExpressListRes>();
      return then([res = expresslist](Express& express) {
        express.updateExpressInfos(res);
        express.UpdateRedDot(res);
      });
    case MSG::ExpressGetRes:
      return then([res = event.as<ExpressGetRes>()](Express& express) {
        express.updateRemain(res->remaintimes(), res->vipremaintimes());
        express.updateTask({res, &res->infos()}, res->has_destination() ? &res->destination() : nullptr);
        MusicManager::play(Sound::express);
      });
    case MSG::ExpressResetRes:
      return then([res = event.as<ExpressResetRes>()](Express& express) {
        if (res->infos().state() != Hidden) express.updateTask({res, &res->infos()}, nullptr);
      });
  }
}

void Express::requestListUpdate(Ref<UBuilding> building) {
  HOTFIX(this, building);
  if (!instance) instance = this;
  outdated = !mayAsk(MSG::ExpressListReq);
  if (outdated) return;
  ExpressListReq request;
  request.set_buildingid(building ? building->id : buildingId);
  Net::send(request);
}

void Express::updateExpressInfos(Shared<const ExpressListRes> res) {
  HOTFIX(this, res);
  updateRemain(res->remaintimes(), res->vipremaintimes());
  if (res->infos().empty()) return showNoOrder();
  delivering = false;
  takeRun(res->has_destination() ? &res->destination() : nullptr);
  for (const auto& [id, cell] : expressInfos) cell->object().setActive(false);
  for (const ExpressInfo& order : res->infos()) {
    if (order.state() == Hidden) continue;
    Ref<ExpressCell>& cell = expressInfos[order.id()];
    if (!cell) cell = cellAt(*taskCellBase, int(expressInfos.size()) - 1).get<ExpressCell>();
    cell->checkData({res, &order});
    place(*cell);
    cell->object().setActive(true);
  }
  UpdateIndex();
  currentCellAutoSet();
  if (object().active()) Guide::did(Act::OrdersShown);
}

void Express::updateTask(Shared<const ExpressInfo> info, const ExpressDestination* destination) {
  HOTFIX(this, info, destination);
  takeRun(destination);
  const Ref<ExpressCell>* cell = expressInfos.get(info->id());
  if (cell && (*cell)->object().active()) {
    (*cell)->checkData(info);
    place(**cell);
    currentCellAutoSet();
  }
  UpdateIndex();
  requestListUpdate(nullptr);
}

void Express::updateRemain(int normal, int extra) {
  HOTFIX(this, normal, extra);
  nLimitRemain = normal;
  vLimitRemain = extra;
  const std::string more = extra < 0 ? "" : str("<color=#47EC61> + ", extra, "</color>");
  expressLimitTimesText->setText(str("今日剩余可发送次数:", normal, more, "次"));
}

// The badge says that some order can be delivered with what is in store.
void Express::UpdateRedDot(Shared<const ExpressListRes> res) {
  HOTFIX(this, res);
  if (!res) res = expresslist;
  if (!res) return;
  RedDotDataMgr::Main_Express_isRead = std::ranges::none_of(res->infos(), [](const ExpressInfo& order) {
    return order.state() == Open && ExpressCell::inStore(order);
  });
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainExpress);
}

// --- The player's orders ---

void Express::onClickExchange() {
  HOTFIX(this);
  if ((Guide::keepsWindow() && !Guide::awaits(Act::Delivered)) || !currentInfo || !currentCell ||
      currentInfo->state() != Open)
    return;
  if (nLimitRemain <= 0 && vLimitRemain <= 0) return ToastManager::tip(Tip::noDeliveries);
  if (delivering) return ToastManager::tip(Tip::delivering);
  if (!currentCell->checkCanFinish()) {
    showCost();  // the store may have changed since
    return get<NotEnoughUIManager>()->ShowUI("Express");
  }
  if (!mayAsk(MSG::ExpressGetReq)) return;
  ExpressGetReq request;
  request.set_buildingid(buildingId);
  request.set_expressid(currentInfo->id());
  if (delivery.send(request, {MSG::ExpressGetRes})) Guide::did(Act::Delivered);
}

void Express::onClickDelete() {
  HOTFIX(this);
  if (Guide::keepsWindow() || !currentInfo || delivery.waits() || !mayAsk(MSG::ExpressResetReq)) return;
  ExpressResetReq request;
  request.set_buildingid(buildingId);
  request.set_expressid(currentInfo->id());
  discard.send(request, {MSG::ExpressResetRes});
}

void Express::onClickSpeedup() {
  HOTFIX(this);
  if (!currentInfo || currentInfo->state() != Cooling || !currentBuilding) return;
  if (!mayAsk(MSG::BuildingAccelerateReq)) return;
  BuildingAccelerateReq request;
  request.set_id(currentBuilding->id);
  request.set_index(currentInfo->id());
  hurry.send(request, {MSG::ExpressListRes});
}
