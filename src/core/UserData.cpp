/*
 * Keeps the player in static fields, so that all code shares one state and the object from
 * getInstance() holds nothing of its own. updateData() overwrites that state from a server
 * message. Sound settings must pass through initVolumeData() first: until then the volumes are 0
 * and the switches off, and saveSetting() would store just that.
 */
#include "core/UserData.h"

#include <algorithm>

#include "core/MusicManager.h"
#include "core/PlayerPrefsOverride.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/settings.h"
#include "game/General.pb.h"
#include "game/Info.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"

MEMBERS(Tarn::UserData, void, userId, townName, headUrl, headId, exp, level, itemBagNum, itemBagNumTemp, Age,
        ChgLevel, isLevelUp, IsVisitor, TargetFriend, AccountId, AccountToken, WxOpenId, WxUnionId,
        MiniShopTag, BGMVulome, CLIPVulome, BGMSwitch, CLIPSwitch, SHAKESwitch, getInstance, UserId, TownName,
        Level, PlayerLevel, updateHeadId, initVolumeData, saveSetting, clear, registerListener, clearListener,
        onDataRes, updateData)

namespace {

using Tarn::UserData;

// Shared by registerListener() and clearListener(), so that both cover the same messages.
constexpr MSG::Id heard[] = {MSG::ExpRes, MSG::LevelRes, MSG::ItemBagRes, MSG::ChangeNameRes};

// The next start sounds as the last player wanted it: until he has logged in, the player's id is 0.
void saveForLogin() {
  Settings::setFloat("0bgmvolume", UserData::BGMVulome);
  Settings::setFloat("0clipvolume", UserData::CLIPVulome);
  Settings::setInt("0bgmswitch", UserData::BGMSwitch);
  Settings::setInt("0clipswitch", UserData::CLIPSwitch);
  Settings::setInt("0shakeswitch", UserData::SHAKESwitch);
}

}  // namespace

Tarn::UserData* Tarn::UserData::getInstance() {
  HOTFIX_VALUE();
  static UserData only;
  return &only;
}

int Tarn::UserData::PlayerLevel() {
  HOTFIX_VALUE();
  // The flag is asked first because clear() resets it but leaves TargetFriend set. A visit without
  // a friend gives the player's own level.
  return IsVisitor && TargetFriend ? TargetFriend->level() : level;
}

int Tarn::UserData::reachable(int level) {
  int last = 0;
  for (const auto& [known, needed] : LevelJsonData::dataDic) last = std::max(last, known);
  // If the table ends at level 60, 75 becomes 60 and -3 becomes 0. An empty table has no top, so
  // the level passes unchanged instead of being pressed to 0.
  return last ? std::clamp(level, 0, last) : level;
}

void Tarn::UserData::updateData(const PlayerMsg& player) {
  HOTFIX(player);
  userId = player.playerid();
  townName = player.name();
  headId = player.head();
  level = reachable(player.level());
  exp = player.exp();
}

void Tarn::UserData::updateHeadId(int id) {
  HOTFIX(id);
  headId = id;
}

void Tarn::UserData::initVolumeData() {
  HOTFIX();
  using Prefs = PlayerPrefsOverride;
  BGMVulome = Prefs::GetFloat("bgmvolume", 1);
  CLIPVulome = Prefs::GetFloat("clipvolume", 1);
  BGMSwitch = Prefs::GetInt("bgmswitch", 1) == 1;
  CLIPSwitch = Prefs::GetInt("clipswitch", 1) == 1;
  SHAKESwitch = Prefs::GetInt("shakeswitch", 0) == 1;
  saveForLogin();
  applyVolumes();
}

// Stores only; a changed volume is heard once applyVolumes() runs.
void Tarn::UserData::saveSetting() {
  HOTFIX();
  using Prefs = PlayerPrefsOverride;
  Prefs::SetFloat("bgmvolume", BGMVulome);
  Prefs::SetFloat("clipvolume", CLIPVulome);
  Prefs::SetInt("bgmswitch", BGMSwitch);
  Prefs::SetInt("clipswitch", CLIPSwitch);
  Prefs::SetInt("shakeswitch", SHAKESwitch);
  saveForLogin();
}

void Tarn::UserData::applyVolumes() {
  MusicManager& music = MusicManager::GetInstance();
  // A switch that is off sends 0 but leaves the volume field alone, so switching on again brings
  // back the old loudness.
  music.ChangeBKValue(BGMSwitch ? BGMVulome : 0);
  music.ChangeSoundValue(CLIPSwitch ? CLIPVulome : 0);
}

void Tarn::UserData::clear() {
  HOTFIX();
  IsVisitor = isLevelUp = false;
}

void Tarn::UserData::registerListener() {
  HOTFIX();
  MsgManager::listen(heard, &onDataRes);
}

void Tarn::UserData::clearListener() {
  HOTFIX();
  MsgManager::unlisten(heard, &onDataRes);
}
