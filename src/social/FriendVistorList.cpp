/*
 * Runs the bar shown during a visit: a list of other friends that slides in and out, the number of
 * helps left, and a way to the next building that can be helped. init() prepares it for each town
 * and starts it closed. The explanation of helping is only marked as due by CheckShowHelp();
 * frame() opens it when the cover is gone.
 */
#include "social/FriendVistorList.h"

#include <algorithm>
#include <iterator>

#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/PlayerPrefsOverride.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Friend.pb.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "net/messageValue.h"
#include "social/FriendListCell.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"
#include "ui/fillCells.h"

MEMBERS(FriendVistorList, Component, instance, stops, init, onClickShow, onClickHide, UpdateHelpNum,
        CheckShowHelp, HelpShuoMing, GoHelp, show, bar, listContent, btnShow, btnHide, list, nonetip,
        buildingHelpNum)

Ref<FriendVistorList> FriendVistorList::instance;

void FriendVistorList::created() {
  instance = this;
  // Taken before the first slide moves the bar, as slide() reckons both ends from it.
  stops = bar->anchored();
}

// Everybody but the one who is being visited.
void FriendVistorList::init(Shared<const FriendsListRes> flRes) {
  HOTFIX(this, flRes);
  // An explanation still pending from the town before must not open in this one.
  explains = false;
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindowUI(WindowType::Help);  // of the last town
  const auto host = Tarn::UserData::TargetFriend;
  std::vector<PlayerMsg> others;
  if (flRes)
    std::ranges::copy_if(flRes->friends(), std::back_inserter(others),
                         [&](const PlayerMsg& one) { return !host || one.playerid() != host->playerid(); });
  fillCells(*listContent, others, FriendListCell::showing(FriendListCell::Known));
  list->setActive(!others.empty());
  nonetip->setActive(others.empty());
  object().setActive(true);
  slide(false, 0.1f);
}

void FriendVistorList::slide(bool open, float seconds) {
  constexpr float width = 576;
  btnHide->setActive(open);
  btnShow->setActive(!open);
  // A slide still running would pull the bar against the new one.
  Tween::stop(bar);
  // The goal comes from stops and not from where the bar is now, so pressing in the middle of a
  // slide adds up no error. With stops.x at 10, open is 586 and closed is 10.
  const Vec2 to{stops.x + (open ? width : 0), stops.y};
  Tween::value(bar, &SceneObject::anchored, &SceneObject::setAnchored, to, seconds);
}

void FriendVistorList::onClickShow() {
  HOTFIX(this);
  constexpr int opens = 38;
  slide(true, 0.5f);
  MusicManager::play(opens);
}

void FriendVistorList::onClickHide() {
  HOTFIX(this);
  slide(false, 0.5f);
}

// --- Helping ---

void FriendVistorList::UpdateHelpNum(int helpNum) {
  HOTFIX(this, helpNum);
  buildingHelpNum->setText(str("剩余帮助次数：<color=#9dbf3b>", helpNum, "</color>"));
}

// Once for each player on this device, when the friend's town can be seen.
void FriendVistorList::CheckShowHelp() {
  HOTFIX(this);
  const std::string shown = "ShowHelpFriend";
  // -1 stands for a value never stored; the first call writes 1, and later ones end here.
  if (PlayerPrefsOverride::GetInt(shown, -1) != -1) return;
  PlayerPrefsOverride::SetInt(shown, 1);
  explains = true;
}

void FriendVistorList::frame(float) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  // The flag is cleared before the window opens, so the following frames do not open it again.
  if (explains && main && !main->covers()) explains = false, HelpShuoMing();
}

void FriendVistorList::HelpShuoMing() {
  HOTFIX(this);
  showHelp(Tarn::CommonVariable::TipType::helpFriendVisit);
}

void FriendVistorList::GoHelp() {
  HOTFIX(this);
  auto& offered = UBuildingManager::helpBuilding;
  // This trims the shared list itself: buildings that are gone, or that pass neither check, are
  // dropped, and the camera then goes to the first one left.
  std::erase_if(offered, [](const Ref<UBuilding>& building) {
    return !building || !(building->CheckHelpBuilding() || building->CheckHelpGengDi());
  });
  if (offered.empty()) return ToastManager::tip("已经没有可帮助的建筑了");
  if (CameraManager::instance)
    CameraManager::instance->moveMainCameraToPosition(offered.front(), nullptr, 0.5f);
}

void FriendVistorList::show() {
  HOTFIX(this);
}
