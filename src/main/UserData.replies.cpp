// What the server tells of the player, and what the town does when he has risen a level.
#include "core/UserData.h"

#include "building/UBuildingManager.h"
#include "core/Loom.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "main/UserInfo.h"
#include "main/nameEdit.h"
#include "map/CameraManager.h"
#include "net/event.h"
#include "net/msg.h"
#include "ui/WindowManager.h"

namespace {

void refreshBar(bool gained) {
  if (UserInfo::instance) UserInfo::instance->updateInfo(nullptr, gained);
}

// Whatever the player drags out of a window would hang in the air when the window goes.
void endDrags() {
  if (const auto factory = MainButtonUi::opened<BaseWindow>(WindowType::Factory)) return factory->endDrag();
  if (const auto farm = MainButtonUi::opened<BaseWindow>(WindowType::Breed)) farm->endDrag();
}

// The town stands alone when the level-up is celebrated. Only what the player has just won stays until he has
// read it, and the celebration waits behind it.
void levelUp(int level) {
  Tarn::UserData::ChgLevel = level;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (main) {
    endDrags();
    const bool rewarded = main->BonusTip && main->BonusTip->active();
    main->CloseAllWnd();
    main->CloseOtherWnd();
    if (rewarded) main->BonusTip->setActive(true);
    if (CameraManager::instance) CameraManager::instance->IsUsingUI = rewarded;
  }
  refreshBar(false);
  if (UBuildingManager::instance) UBuildingManager::instance->OnExitBuildingEditMode();
  if (main) main->CheckRedDotBuilding();
}

}  // namespace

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
          main->NameEdit->get<nameEdit>()->onNamechgCallback(name);
      });
    }
    case MSG::ExpRes:
      exp = event.as<ExpRes>()->exp();
      return Loom::QueueOnMainThread([] { refreshBar(true); });
    case MSG::LevelRes:
      level = reachable(event.as<LevelRes>()->level());
      isLevelUp = true;
      return Loom::QueueOnMainThread([] { levelUp(level); });
    case MSG::ItemBagRes:
      itemBagNum = event.as<ItemBagRes>()->num();
      itemBagNumTemp = event.as<ItemBagRes>()->numadd();
      if (InventoryManager::instance) InventoryManager::instance->updateNum();
  }
}
