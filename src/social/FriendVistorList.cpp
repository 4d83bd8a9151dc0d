#include "social/FriendVistorList.h"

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
#include "map/CameraManager.h"
#include "net/messageValue.h"
#include "social/FriendListCell.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/itemCell.h"

MEMBERS(FriendVistorList, Component, instance, stops, init, onClickShow, onClickHide, UpdateHelpNum,
        CheckShowHelp, HelpShuoMing, GoHelp, show, bar, listContent, btnShow, btnHide, list, nonetip,
        buildingHelpNum)

Ref<FriendVistorList> FriendVistorList::instance;

void FriendVistorList::created() {
  instance = this;
  stops = bar->position();
}

// Everybody but the one who is being visited.
void FriendVistorList::init(std::shared_ptr<const FriendsListRes> flRes) {
  HOTFIX(this, flRes);
  const auto host = Tarn::UserData::TargetFriend;
  int count = 0;
  if (flRes)
    for (const PlayerMsg& one : flRes->friends())
      if (!host || one.playerid() != host->playerid())
        cellAt(*listContent, count++)
            .get<FriendListCell>()
            ->init(std::make_shared<PlayerMsg>(one), FriendListCell::Known);
  endCells(*listContent, count);
  list->setActive(count);
  nonetip->setActive(!count);
  object().setActive(true);
  slide(false, 0.1f);
}

void FriendVistorList::slide(bool open, float seconds) {
  constexpr float width = 576;
  btnHide->setActive(open);
  btnShow->setActive(!open);
  Tween::stop(bar);
  Tween::moveX(bar, stops.x + (open ? width : 0), seconds);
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

// Once for each player on this device.
void FriendVistorList::CheckShowHelp() {
  HOTFIX(this);
  const std::string shown = "ShowHelpFriend";
  if (PlayerPrefsOverride::GetInt(shown, -1) != -1) return;
  PlayerPrefsOverride::SetInt(shown, 1);
  HelpShuoMing();
}

void FriendVistorList::HelpShuoMing() {
  HOTFIX(this);
  showHelp(Tarn::CommonVariable::TipType::helpFriendVisit);
}

void FriendVistorList::GoHelp() {
  HOTFIX(this);
  auto& offered = UBuildingManager::helpBuilding;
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
