#include "core/UserData.h"

#include "core/OrlDebug.h"
#include "core/PlayerPrefsOverride.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/logText.h"

MEMBERS(Tarn::UserData, void, userId, townName, headId, exp, level, itemBagNum, itemBagNumTemp, Age, ChgLevel,
        isLevelUp, IsVisitor, BGMVulome, CLIPVulome, BGMSwitch, CLIPSwitch, SHAKESwitch, UserId, TownName,
        Level, PlayerLevel, updateHeadId, initVolumeData, saveSetting, clear, registerListener, clearListener)

namespace {

constexpr MSG::Id heard[] = {MSG::ExpRes, MSG::LevelRes, MSG::ItemBagRes, MSG::ChangeNameRes};

}  // namespace

int Tarn::UserData::PlayerLevel() {
  return IsVisitor && TargetFriend ? TargetFriend->level() : level;
}

void Tarn::UserData::updateData(const PlayerMsg& player) {
  HOTFIX(player);
  userId = player.playerid();
  townName = player.name();
  headId = player.head();
  level = player.level();
  exp = player.exp();
}

void Tarn::UserData::initVolumeData() {
  HOTFIX();
  using Prefs = PlayerPrefsOverride;
  BGMVulome = Prefs::GetFloat("bgmvolume", 1);
  CLIPVulome = Prefs::GetFloat("clipvolume", 1);
  BGMSwitch = Prefs::GetInt("bgmswitch", 1) == 1;
  CLIPSwitch = Prefs::GetInt("clipswitch", 1) == 1;
  SHAKESwitch = Prefs::GetInt("shakeswitch", 0) == 1;
}

void Tarn::UserData::saveSetting() {
  HOTFIX();
  using Prefs = PlayerPrefsOverride;
  Prefs::SetFloat("bgmvolume", BGMVulome);
  Prefs::SetFloat("clipvolume", CLIPVulome);
  Prefs::SetInt("bgmswitch", BGMSwitch);
  Prefs::SetInt("clipswitch", CLIPSwitch);
  Prefs::SetInt("shakeswitch", SHAKESwitch);
}

void Tarn::UserData::clear() {
  HOTFIX();
  IsVisitor = isLevelUp = false;
}

void Tarn::UserData::registerListener() {
  HOTFIX();
  clearListener();
  for (const MSG::Id id : heard) MsgManager::AddListener(id, &onDataRes);
}

void Tarn::UserData::clearListener() {
  HOTFIX();
  for (const MSG::Id id : heard) MsgManager::RemoveListener(id, &onDataRes);
}

void Tarn::UserData::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  switch (msg) {
    case MSG::ChangeNameRes:
      if (const std::string& name = event.as<ChangeNameRes>()->name(); !name.empty()) townName = name;
      break;
    case MSG::ExpRes:
      exp = event.as<ExpRes>()->exp();
      break;
    case MSG::LevelRes:
      level = ChgLevel = event.as<LevelRes>()->level();
      isLevelUp = true;
      break;
    case MSG::ItemBagRes:
      itemBagNum = event.as<ItemBagRes>()->num();
      itemBagNumTemp = event.as<ItemBagRes>()->numadd();
      break;
  }
}
