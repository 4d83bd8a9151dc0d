/*
 * Runs the window that sells the annual pass and holds its opening back until the server has
 * answered. ShowWindow asks for the offers and the price and stores the real opening in
 * initCallBack, which UpdateInfos runs once the pass is among the offers. The price travels
 * separately: updateGoodsList stores the matching charge row, and frame then shows the buy button.
 * After a payment onPaid drops that row and asks for the offers again. canBuy and
 * currentChargeInfo are static and so outlast the window.
 */
#include "activity/AnnualPassManager.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/DataDicConventer.h"
#include "core/OrlDebug.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Pay.pb.h"
#include "game/RechargeGift.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "ui/itemCell.h"
#include "ui/wanted.h"

MEMBERS(AnnualPassManager, PayWindow, instance, canBuy, currentChargeInfo, initListener, clearListener,
        requestAnnualPassInfo, Clear, onClickClose, InitUI, UpdateInfos, requestPayState, tryPay,
        bonusContent, detailBoard, targetFromNode, btnBuy, detailTitle, detailDescribe, targetFrom, buyPrice,
        cardGoodsId, showing, needToShow, ShowWindow, OnDataRes, updateGoodsList)
KNOWN_AS(AnnualPassManager, updateChargeInfo, AnnualPassManager::updateGoodsList)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<AnnualPassManager> AnnualPassManager::instance;
Row<ChargeJsonData> AnnualPassManager::currentChargeInfo;

void AnnualPassManager::created() {
  module = CHARGE_TYPE::ANNUALPASS;
  instance = this;
  PayWindow::created();
}

void AnnualPassManager::initListener() {
  HOTFIX();
  // Removing first keeps a second call from registering OnDataRes twice.
  clearListener();
  MsgManager::AddListener(MSG::RechargeGiftInfoRes, &OnDataRes);
}

void AnnualPassManager::clearListener() {
  HOTFIX();
  MsgManager::RemoveListener(MSG::RechargeGiftInfoRes, &OnDataRes);
}

void AnnualPassManager::Clear() {
  HOTFIX();
  canBuy = false;
  currentChargeInfo = nullptr;
}

// --- Opening and closing ---

void AnnualPassManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                                   bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  // A window that is open, or still waiting and wanted, ignores the call. One that waits but is no
  // longer wanted may start afresh.
  if (showing || (needToShow && isWanted(type))) return;
  want(type);
  InitUI();
  askAgain();
  needToShow = true;
  initCallBack =
      mine([=, this] { BaseWindow::ShowWindow(type, needEffect, building, callback, FromMainUI, nullptr); });
}

void AnnualPassManager::askAgain() {
  requestAnnualPassInfo();
  requestPayState();
}

void AnnualPassManager::stands() {
  showing = true;
}

void AnnualPassManager::InitUI() {
  HOTFIX(this);
  endCells(*bonusContent, 0);
  detailBoard->setActive(false);
  btnBuy->setActive(false);
}

void AnnualPassManager::onClickClose() {
  HOTFIX(this);
  close();
}

void AnnualPassManager::closed() {
  showing = needToShow = false;
}

// --- What it brings ---

void AnnualPassManager::requestAnnualPassInfo() {
  HOTFIX();
  // Until the answer arrives, the pass counts as not for sale.
  canBuy = false;
  Net::send(RechargeGiftInfoReq());
}

void AnnualPassManager::OnDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const auto reply = messageEvent.as<RechargeGiftInfoRes>();
  canBuy = !reply->rechargegiftinfos().empty();
  if (MainMenuManager::instance) MainMenuManager::instance->UpdateButton();
  if (instance) instance->UpdateInfos(reply);
}

void AnnualPassManager::UpdateInfos(Shared<const RechargeGiftInfoRes> reply) {
  HOTFIX(this, reply);
  enum { annualPass = 3 };
  enum { special = 1, listed };
  // The listener is static, so replies also come while the window is neither open nor waiting;
  // those change nothing in it.
  if (!object().active() && !needToShow) return;
  const auto& offers = reply->rechargegiftinfos();
  const auto pass = std::ranges::find(offers, annualPass, &RechargeGiftInfo::giftgroupid);
  if (pass == offers.end()) {  // it is sold no longer
    needToShow = false;
    // An open window closes itself, while one that is still waiting has nothing to close and only
    // calls freeMain.
    return object().active() ? onClickClose() : freeMain();
  }
  OrlDebug::Log("==========> update info");
  // Counts only the gifts that get a cell, so skipped ones leave no gap: of three gifts with the
  // second one special, cells 0 and 1 are filled and endCells gets 2.
  int shown = 0;
  for (const GiftItem& gift : pass->giftitems()) {
    const auto row = GiftPckJsonData::getItemData(gift.itemid());
    if (!row) continue;
    if (row->reward_type == listed)
      showItem(cellAt(*bonusContent, shown++), row->F_item, str("x", row->F_num));
    if (row->reward_type == special) spGiftData = row;
  }
  endCells(*bonusContent, shown);
  if (spGiftData) showSpecial();
  if (!needToShow || object().active() || !initCallBack) return;
  // Asked again because the player may have turned to something else while the reply was on its
  // way. Then the stored opening is not run.
  needToShow = isWanted(type);
  if (needToShow) initCallBack();
}

void AnnualPassManager::showSpecial() {
  detailBoard->setActive(true);
  detailTitle->setText(spGiftData->name);
  detailDescribe->setText(spGiftData->txt);
  targetFrom->setText(spGiftData->obtain);
  targetFromNode->setActive(!spGiftData->obtain.empty());
}

// --- What it costs ---

void AnnualPassManager::requestPayState() {
  HOTFIX(this);
  requestDataList();
}

void AnnualPassManager::updateGoodsList(Shared<const PayOrdersListRes> reply) {
  HOTFIX(this, reply);
  constexpr int card = 7, year = 3;
  for (const PayOrderModelDTO& model : reply->ordermodels()) {
    const auto row = DataDicConventer::convertData<ChargeJsonData>(model.data());
    if (!row || row->moduleId != module) continue;
    // type and parameter are read only after init. The first row of this module with type 7 and
    // parameter 3 is taken; without one, the earlier row stays.
    row->init();
    if (row->type != card || row->parameter != year) continue;
    currentChargeInfo = row;
    return;
  }
}

void AnnualPassManager::frame(float) {
  // The visible button marks the price as written, so the work is done once. InitUI and onPaid
  // hide it, which lets the price be written anew. Looking each frame also makes it unimportant
  // whether price or offers come first.
  if (!currentChargeInfo || btnBuy->active()) return;
  buyPrice->setText(currentChargeInfo->moneyGame);
  cardGoodsId = currentChargeInfo->id;
  btnBuy->setActive(true);
}

void AnnualPassManager::tryPay() {
  HOTFIX(this);
  requestPay(cardGoodsId);
}

void AnnualPassManager::onPaid(const std::vector<int>& goods) {
  if (std::ranges::find(goods, cardGoodsId) == goods.end()) return;
  // Must go along with the button, or frame would show it again at once. If the offers asked for
  // below no longer hold the pass, UpdateInfos closes the window.
  currentChargeInfo = nullptr;
  btnBuy->setActive(false);
  thank();
  requestAnnualPassInfo();
}
