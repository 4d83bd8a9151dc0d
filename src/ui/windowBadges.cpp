// Windows that are made and stay hidden: they ask the server for what the badges of the main screen show.
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "ui/BaseWindow.h"
#include "ui/MainButtonUi.h"
#include "ui/MainMenuManager.h"
#include "ui/Setting.h"
#include "ui/tell.h"

using Tarn::CommonVariable;
using Menu = MainMenuManager;

namespace {

template <class... A>
void ask(int type, const std::string& name, const A&... values) {
  if (const auto window = MainButtonUi::_instance->UpdateWindow(type))
    tell(window->object(), name, values...);
}

// The building behind a button of the menu, when both can be used.
Ref<UBuilding> usable(int id, Bound<SceneObject> MainMenuManager::*button) {
  const Ref<UBuilding> building = UBuildingManager::building(id);
  const bool shown = Menu::instance && ((*Menu::instance).*button)->parent()->active();
  return shown && building && !building->locked ? building : nullptr;
}

}  // namespace

void MainButtonUi::UpdateWelfare() {
  HOTFIX(this);
  UpdateWindow(WindowType::Welfare);
}

// The look at the notices when the town appears must not cost the player a tap.
void MainButtonUi::checkEventNotice(bool automatic) {
  HOTFIX(this, automatic);
  if (!automatic && !LoadExcelData::AddLockMessageDic(UBuildingManager::pointerupID)) return;
  const Ref<BaseWindow> window = UpdateWindow(WindowType::NoticeBox);
  if (window) tell(window->object(), "checkNotice", automatic);
}

void MainButtonUi::onUpdateHead() {
  HOTFIX(this);
  const Ref<BaseWindow> window = UpdateWindow(WindowType::Setting);
  if (Setting* setting = window ? window->get<Setting>() : nullptr) setting->updateUserInfo();
}

void MainButtonUi::checkRedDotInventory() {
  HOTFIX(this);
  ask(WindowType::Inventory, "checkPriceInfo");
}

void MainButtonUi::CheckRedDotExpress() {
  HOTFIX(this);
  if (const Building station = usable(CommonVariable::ExpressBuildingId, &Menu::btnExpress))
    ask(WindowType::Express, "requestListUpdate", station);
}

void MainButtonUi::CheckRedDotPort() {
  HOTFIX(this);
  if (const Building port = usable(CommonVariable::PortBuildingId, &Menu::btnPort))
    ask(WindowType::Port, "requestExchangeList", port);
}

void MainButtonUi::CheckRedDotTrain(bool unlock) {
  HOTFIX(this, unlock);
  const int id = CommonVariable::TrainBuildingId;
  const Building station = unlock ? UBuildingManager::building(id) : usable(id, &Menu::btnTrain);
  if (station) ask(WindowType::Train, "requestTrainList", 0, station);
}

void MainButtonUi::CheckRedDotChargeWnd() {
  HOTFIX(this);
  ask(WindowType::ChargeWnd, "requestDataList");
}

void MainButtonUi::CheckMiniGamesEntry() {
  HOTFIX(this);
  uiusing = true;
  ask(WindowType::MiniGamesEntry, "checkMini");
}

void MainButtonUi::CheckRedDotNewFriend() {
  HOTFIX(this);
  ask(WindowType::FriendWnd, "RequestListReq");
}

void MainButtonUi::CheckRedDotCommTask() {
  HOTFIX(this);
  if (Tarn::UserData::level >= Menu::GetRecommendTaskUnlockLevel())
    ask(WindowType::RecommendTask, "taskDataRequest");
}

void MainButtonUi::InitPrivilege() {
  HOTFIX(this);
  UpdateWindow(WindowType::Privilege);
}

void MainButtonUi::InitActiveTicket() {
  HOTFIX(this);
  ask(WindowType::ActiveTicket, "initListener");
  ask(WindowType::ActiveTicket, "requestActiveState");
}

void MainButtonUi::CheckRedDotMasterTask() {
  HOTFIX(this);
  if (Tarn::UserData::level >= Menu::GetMasterUnlockLevel())
    ask(WindowType::MasterStrokeManager, "RequestTaskList");
}

void MainButtonUi::CheckRedDotBuilding() {
  HOTFIX(this);
  if (genrepanel) tell(genrepanel, "updateRedDot");
}
