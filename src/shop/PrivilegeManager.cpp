#include "shop/PrivilegeManager.h"

#include <optional>

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "core/DataDicConventer.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "game/Pay.pb.h"
#include "game/Privilege.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "shop/privilegeCellManager.h"
#include "task/Guide.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"

MEMBERS(PrivilegeManager, PayWindow, instance, CurryCanBuyInfos, CurryHaveInfos, GetCurryCanBuyInfos,
        GetCurryHaveInfos, initListener, clearListener, onClickClose, help, RequestPrivilegesInfoReq,
        requestList, UpdatePrivilegeInfo, UpdatePrivilghe, InitPrivilghe, requestOrderList, content, buyAll,
        updateGoodsList)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<PrivilegeManager> PrivilegeManager::instance;

namespace {

// The recharge window has something for nothing. Lists of other windows say nothing of that.
void showChargeBadge(const PayOrdersListRes& goods) {
  std::optional<bool> free;
  for (const PayOrderModelDTO& model : goods.ordermodels()) {
    const auto row = DataDicConventer::convertData<ChargeJsonData>(model.data());
    if (!row || row->moduleId != PayWindow::CHARGE_TYPE::SHOP) continue;
    free = row->moneyGame == "免费" && model.limitnumnow() > 0 && row->limitNum > 0;
    if (row->moneyGame == "免费") break;
  }
  if (!free) return;
  RedDotDataMgr::Main_Charge_isRead = !*free;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainChargeBtn);
}

// What concerns the main screen, too, and so comes before there is a window.
void hear(MSG msg, const MessageEvent& event) {
  Ref<PrivilegeManager>& window = PrivilegeManager::instance;
  if (msg == MSG::PayOrdersListRes) {
    const auto goods = event.as<PayOrdersListRes>();
    showChargeBadge(*goods);
    if (window) window->RequestPrivilegesInfoReq();
  } else if (msg == MSG::PrivilegesInfoRes) {
    if (!window && MainButtonUi::_instance) MainButtonUi::_instance->InitPrivilege();
    if (window) window->UpdatePrivilegeInfo(event.as<PrivilegesInfoRes>());
  }
}

constexpr MSG::Id heard[] = {MSG::PayOrdersListRes, MSG::PrivilegesInfoRes};

}  // namespace

void PrivilegeManager::initListener() {
  HOTFIX();
  MsgManager::listen(heard, &hear);
}

void PrivilegeManager::clearListener() {
  HOTFIX();
  MsgManager::unlisten(heard, &hear);
}

void PrivilegeManager::created() {
  module = CHARGE_TYPE::PRIVILEGE;
  instance = this;
  PayWindow::created();
  initListener();
}

void PrivilegeManager::destroyed() {
  PayWindow::destroyed();
  clearListener();
}

// --- Opening and closing ---

bool PrivilegeManager::opens(Ref<UBuilding>) {
  askAgain();
  orderCheckData.clear();
  return true;
}

void PrivilegeManager::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::Privilege, nullptr);
}

void PrivilegeManager::help() {
  HOTFIX(this);
  showHelp(Tarn::Ids::TipType::helpPrivilege);
}

// --- The cards ---

void PrivilegeManager::RequestPrivilegesInfoReq() {
  HOTFIX(this);
  if (mayAsk(MSG::PrivilegesInfoReq)) requestList();
}

void PrivilegeManager::requestList() {
  HOTFIX(this);
  Net::send(PrivilegesInfoReq());
}

void PrivilegeManager::requestOrderList() {
  HOTFIX(this);
  requestDataList();
}

void PrivilegeManager::UpdatePrivilegeInfo(Shared<const PrivilegesInfoRes> reply) {
  HOTFIX(this, reply);
  CurryCanBuyInfos.clear();
  CurryHaveInfos.clear();
  for (const PrivilegeFunctionInfo& held : reply->functioninfos())
    if (const auto row = PrivilegeParameterJsonData::dataForBuffDic.get(held.functionid()))
      CurryHaveInfos[(*row)->ID] = {reply, &held};
  for (const PrivilegeBuyInfo& offer : reply->buyinfos())
    CurryCanBuyInfos[offer.privilegeid()] = {reply, &offer};
  showMenuButton();
  InitPrivilghe();
}

// Not before the guide has come to it.
void PrivilegeManager::showMenuButton() {
  constexpr std::pair shownFrom{6, 18};  // group and step
  if (!MainMenuManager::instance) return;
  const bool early = Guide::guiding && Guide::instance &&
                     std::pair(Guide::instance->GuideId, Guide::instance->GuideStep) < shownFrom;
  MainMenuManager::instance->btnPrivilege->setActive(!early && !CurryCanBuyInfos.empty());
}

void PrivilegeManager::InitPrivilghe() {
  HOTFIX(this);
  UpdatePrivilghe();
}

void PrivilegeManager::UpdatePrivilghe() {
  HOTFIX(this);
  const auto fill = [this](SceneObject& object) {
    if (const auto card = object.get<privilegeCellManager>())
      card->InIt(CurryHaveInfos.contains(card->PrivilegeId));
  };
  fill(*buyAll);
  for (int i = 0; i < content->childCount(); ++i) fill(content->child(i));
}

// --- For money ---

// The recharge window's goods stay: it may lie open behind.
void PrivilegeManager::updateGoodsList(Shared<const PayOrdersListRes> reply) {
  HOTFIX(this, reply);
  priced = true;
  for (const PayOrderModelDTO& model : reply->ordermodels()) {
    const auto row = DataDicConventer::convertData<ChargeJsonData>(model.data());
    if (row && row->moduleId == module) row->init();
  }
}

// The server tells of the new card by itself.
void PrivilegeManager::onPaid(const std::vector<int>& /*goods*/) {
  thank();
}
