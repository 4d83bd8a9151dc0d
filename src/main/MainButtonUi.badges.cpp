// Windows that are made and stay hidden: they ask the server for what the badges of the main screen show.
#include "main/MainButtonUi.h"

#include "activity/ActiveTicket.h"
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "building/UBuildingWindow.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "game/ActivityMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/Express.h"
#include "logistics/PortManager.h"
#include "logistics/Train.h"
#include "main/MainMenuManager.h"
#include "main/Setting.h"
#include "minigame/hub/MiniGameHub.h"
#include "shop/PayWindow.h"
#include "social/EventNotice.h"
#include "social/Friend.h"
#include "task/MasterStrokeManager.h"
#include "task/RecommendTaskManager.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

using Tarn::CommonVariable;
using Menu = MainMenuManager;

namespace {

// Asks the window of a feature to ask the server.
template <class T, class... A, class... G>
void ask(int type, void (T::*request)(A...), G&&... given) {
  if (const Ref<T> window = MainButtonUi::window<T>(type)) ((*window).*request)(std::forward<G>(given)...);
}

// The building behind a button of the menu, when both can be used.
Ref<UBuilding> usable(int id, Bound<SceneObject> MainMenuManager::* button) {
  const Ref<UBuilding> building = UBuildingManager::building(id);
  const bool shown = Menu::instance && ((*Menu::instance).*button)->parent()->active();
  return shown && building && !building->isShut() ? building : nullptr;
}

}  // namespace

void MainButtonUi::UpdateWelfare() {
  HOTFIX(this);
  UpdateWindow(WindowType::Welfare);
}

// The look at the notices when the town appears must not cost the player a tap.
void MainButtonUi::checkEventNotice(bool automatic) {
  HOTFIX(this, automatic);
  if (!automatic && !tapped()) return;
  ask(WindowType::NoticeBox, &EventNotice::checkNotice, automatic);
}

void MainButtonUi::onUpdateHead() {
  HOTFIX(this);
  ask(WindowType::Setting, &Setting::updateUserInfo);
}

void MainButtonUi::checkRedDotInventory() {
  HOTFIX(this);
  ask(WindowType::Inventory, &InventoryManager::checkPriceInfo);
}

void MainButtonUi::CheckRedDotExpress() {
  HOTFIX(this);
  if (const Building station = usable(CommonVariable::ExpressBuildingId, &Menu::btnExpress))
    ask(WindowType::Express, &Express::requestListUpdate, station);
}

void MainButtonUi::CheckRedDotPort() {
  HOTFIX(this);
  if (const Building port = usable(CommonVariable::PortBuildingId, &Menu::btnPort))
    ask(WindowType::Port, &PortManager::requestExchangeList, port);
}

void MainButtonUi::CheckRedDotTrain(bool unlock) {
  HOTFIX(this, unlock);
  const int id = CommonVariable::TrainBuildingId;
  const Building station = unlock ? UBuildingManager::building(id) : usable(id, &Menu::btnTrain);
  if (station) ask(WindowType::Train, &Train::requestTrainList, false, station);
}

void MainButtonUi::CheckRedDotChargeWnd() {
  HOTFIX(this);
  ask(WindowType::ChargeWnd, &PayWindow::requestDataList);
}

void MainButtonUi::CheckMiniGamesEntry() {
  HOTFIX(this);
  uiusing = true;
  ask(WindowType::MiniGamesEntry, &MiniGameHub::checkMini);
}

void MainButtonUi::CheckRedDotNewFriend() {
  HOTFIX(this);
  ask(WindowType::FriendWnd, &Friend::RequestListReq);
}

void MainButtonUi::CheckRedDotCommTask() {
  HOTFIX(this);
  if (Tarn::UserData::level >= Menu::GetRecommendTaskUnlockLevel())
    ask(WindowType::RecommendTask, &RecommendTaskManager::taskDataRequest);
}

void MainButtonUi::InitPrivilege() {
  HOTFIX(this);
  UpdateWindow(WindowType::Privilege);
}

void MainButtonUi::InitActiveTicket() {
  HOTFIX(this);
  ask(WindowType::ActiveTicket, &ActiveTicket::initListener);
  ask(WindowType::ActiveTicket, &ActiveTicket::requestActiveState);
}

void MainButtonUi::CheckRedDotMasterTask() {
  HOTFIX(this);
  if (Tarn::UserData::level >= Menu::GetMasterUnlockLevel())
    ask(WindowType::MasterStrokeManager, &MasterStrokeManager::RequestTaskList);
}

void MainButtonUi::CheckRedDotBuilding() {
  HOTFIX(this);
  if (genrepanel) genrepanel->get<UBuildingWindow>()->updateRedDot();
}
