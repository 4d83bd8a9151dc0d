#include "core/UserData.h"

#include "building/UBuildingManager.h"
#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "core/PlayerPrefsOverride.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "game/Info.pb.h"
#include "game/Item.pb.h"
#include "market/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/logText.h"
#include "task/Guide.h"
#include "ui/BaseWindow.h"
#include "ui/MainButtonUi.h"
#include "ui/UserInfo.h"
#include "ui/tell.h"

MEMBERS(Tarn::UserData, void, userId, townName, headUrl, headId, exp, level, itemBagNum, itemBagNumTemp, Age,
        ChgLevel, isLevelUp, IsVisitor, TargetFriend, AccountId, AccountToken, WxOpenId, WxUnionId,
        MiniShopTag, BGMVulome, CLIPVulome, BGMSwitch, CLIPSwitch, SHAKESwitch, getInstance, UserId, TownName,
        Level, PlayerLevel, updateHeadId, initVolumeData, saveSetting, clear, registerListener, clearListener,
        onDataRes, updateData)

namespace {

constexpr MSG::Id heard[] = {MSG::ExpRes, MSG::LevelRes, MSG::ItemBagRes, MSG::ChangeNameRes};

// Messages are dear to write out, so only while somebody reads the log.
void note(const char* what, const google::protobuf::Message& reply) {
  if (OrlDebug::IsDebug()) OrlDebug::Log(what + logText(reply));
}

void refreshBar(bool gained) {
  if (UserInfo::instance) UserInfo::instance->updateInfo(nullptr, gained);
}

// Whatever the player drags out of a panel would hang in the air when the panel goes. The sickle stays while
// the guide lets him harvest for the first time.
void endDrags(MainButtonUi& main) {
  if (main.plant && !Guide::isAt(1, 7)) tell(main.plant, "endHarvest");
  for (const int type : {WindowType::Factory, WindowType::Breed}) {
    const auto window = MainButtonUi::Window.find(type);
    if (window == MainButtonUi::Window.end() || !window->second || !window->second->object().active())
      continue;
    return tell(window->second->object(), "endDrag");
  }
}

// The town stands alone when the level-up is celebrated.
void levelUp(int level) {
  Tarn::UserData::ChgLevel = level;
  Tarn::UserData::isLevelUp = true;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (main) {
    endDrags(*main);
    main->CloseAllWnd();
    main->CloseOtherWnd();
  }
  refreshBar(false);
  if (UBuildingManager::instance) UBuildingManager::instance->OnExitBuildingEditMode();
  if (main) main->CheckRedDotBuilding();
}

}  // namespace

Tarn::UserData* Tarn::UserData::getInstance() {
  HOTFIX_VALUE();
  static UserData only;
  return &only;
}

int Tarn::UserData::PlayerLevel() {
  HOTFIX_VALUE();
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
    case MSG::ChangeNameRes: {
      const std::string name = event.as<ChangeNameRes>()->name();
      if (name.empty()) return;
      townName = name;
      return Loom::QueueOnMainThread([name] {
        refreshBar(false);
        if (const auto main = MainButtonUi::_instance; main && main->NameEdit)
          tell(main->NameEdit, "onNamechgCallback", name);
      });
    }
    case MSG::ExpRes:
      exp = event.as<ExpRes>()->exp();
      note("=========>expChange", *event.as<ExpRes>());
      return Loom::QueueOnMainThread([] { refreshBar(true); });
    case MSG::LevelRes:
      level = event.as<LevelRes>()->level();
      return Loom::QueueOnMainThread([reply = event.as<LevelRes>()] {
        note("levelUp", *reply);
        levelUp(reply->level());
      });
    case MSG::ItemBagRes:
      note("=========>ItemBagNum", *event.as<ItemBagRes>());
      itemBagNum = event.as<ItemBagRes>()->num();
      itemBagNumTemp = event.as<ItemBagRes>()->numadd();
      if (InventoryManager::instance) tell(InventoryManager::instance->object(), "updateNum");
  }
}
