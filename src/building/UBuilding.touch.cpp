// What a finger on a building does: a tap opens what the building is for, a longer touch lifts it.
#include "building/UBuilding.h"

#include "building/UBuildingManager.h"
#include "building/workshops.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tables/task.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "engine/time.h"
#include "engine/touchedSeconds.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "map/CameraManager.h"
#include "net/NetManager.h"
#include "production/PlantManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"

using Type = BuildingType;
using Code = Tarn::Ids::BUILDING_CODE;

namespace {

constexpr float tapTime = 0.2f, liftTime = 0.5f;  // seconds

bool mapIsBusy() {
  const Ref<CameraManager> camera = CameraManager::instance;
  return camera && (camera->IsPanning || camera->IsUsingUI);
}

// Some windows wait for the player's level, and say so.
bool reached(int level, const char* name) {
  if (Tarn::UserData::Level() >= level) return true;
  const auto tip = TipJsonData::getItemData(Tip::levelUnlocks);
  ToastManager::tip(str(name, level, tip ? std::string(tip->F_des) : ""));
  return false;
}

// A lesson that asks for a field means any: also one that it doesn't point at.
bool isTaught(const UBuilding& building) {
  if (Guide::pointsAt(building.object())) return true;
  if (!building.isField()) return false;
  return building.isGrowed ? building.crop->canHarvest && Guide::awaits(Act::ChoseCrops)
                           : Guide::awaits(Act::ChoseField);
}

// A tap shows how long it still takes, and nothing else. The second of a double tap has just hidden that.
bool onlyTells(const UBuilding& building) {
  if (Tarn::UserData::IsVisitor) return false;  // he helps
  const bool grows = building.isGrowed && building.crop && !building.crop->canHarvest;
  return grows || (building.state == UBuilding::Working && Net::Connection::now() < building.endTime);
}

bool shopOpens() {
  const int level = UnlockJsonData::getItemData(Tarn::Ids::MODEL_ID::shop);
  if (!level) ToastManager::tip("商店暂不可用");
  return level && reached(level, "商店");
}

}  // namespace

// --- Pressing ---

void UBuilding::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  const int key =
      int(uint32_t(UBuildingManager::pointerupID) + uint32_t(buildingType) * 1000u + uint32_t(id));
  if (Guide::guiding && !isTaught(*this)) return;
  if (mapIsBusy() || (!mayAsk(key) && !onlyTells(*this))) return;
  touchFlag = true;
  touchTime = 0;
  moveTime = Time::now - event.rested;
}

void UBuilding::OnPointerUp(const PointerEvent& event) {
  HOTFIX(this, event);
  showArrows(false);
  if (!std::exchange(touchFlag, false) || mapIsBusy()) return;
  if (Tarn::UserData::IsVisitor) return RequestHelpBuild();
  const auto kind = row();
  const double seen = Time::now - Time::delta - moveTime;  // a slow frame makes no tap longer
  if (seen < tapTime && kind && kind->F_can_choose != 0) tapped();
}

void UBuilding::OnPointerClick(const PointerEvent& event) {
  HOTFIX(this, event);
  if (isField() && !isEditing) MusicManager::play(Sound::fieldClick);
}

// In each frame under the finger: after a moment arrows announce that the building will be lifted.
void UBuilding::hold(float seconds) {
  const CameraManager& camera = *CameraManager::instance;
  if (camera.IsPanning) touchFlag = false;
  const bool movable = canEdit && !locked && !Guide::guiding && !Tarn::UserData::IsVisitor;
  const bool rests = touchFlag && movable && !camera.IsPanningScene && MainButtonUi::townIsFree();
  touchTime = rests ? touchTime + touchedSeconds(seconds) : 0;
  if (touchTime > liftTime) return lift();
  showArrows(touchTime > tapTime);
}

void UBuilding::showArrows(bool on) {
  if (editarrow->active() == on) return;
  editarrow->setActive(on);
  if (!isField()) animate(on ? AnimationType::SlectLoop : AnimationType::None);
}

void UBuilding::lift() {
  showArrows(false);
  touchFlag = false;
  const Ref<PlantManager> planting = PlantManager::_instance;
  if (!planting || !planting->draging) {
    if (MainButtonUi::_instance) MainButtonUi::_instance->CloseOtherWnd();
    MusicManager::play(Sound::editMode);
  }
  UBuildingManager& manager = *UBuildingManager::Instance();
  manager.cancelToAnotherBuildingEdit();
  manager.currentBuilding = object();
  manager.oType = UBuildingManager::optionType::move;
  manager.moveBuilding();
  if (!isField()) animate(AnimationType::Up);
  manager.onClickBuildingEdit(UBuildingManager::canDelete(buildingType));
}

// --- Tapping ---

void UBuilding::tapped() {
  if (!MainButtonUi::townIsFree()) return;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  const auto openToUnlock = [&] {
    main->CloseOtherWnd();
    main->OpenUnlockBuildingWindow(this);
  };
  const bool station =
      buildingType == Type::kuaidizhan || buildingType == Type::gaotie || buildingType == Type::gangkou;
  const bool over = Net::Connection::now() >= startTime + buildtime;
  animate(AnimationType::Slect);
  if (inRuins()) return openToUnlock();
  if (state == Working) return over ? onClickEnd() : setSelectState(true);
  if (state != Idle) return;
  if (isPlot() && !GetCheckCanUnlock()) return ToastManager::tip("请先解锁周围区域");
  if (isPlot() || (locked && station)) return openToUnlock();
  if (!isField()) main->CloseOtherWnd();
  openWindow();
  if (isField()) Guide::did(isGrowed ? Act::ChoseCrops : Act::ChoseField);
}

void UBuilding::openWindow() {
  using Menu = MainMenuManager;
  MainButtonUi& main = *MainButtonUi::_instance;
  if (isFactory(buildingType))
    main.openFactory(this, nullptr);
  else if (isFarm(buildingType))
    main.openBreed(this, nullptr);
  else if (row()->F_code_type == Code::RED)
    main.openRed(this);
  else
    switch (buildingType) {
      case Type::shuichang:
        return RequestCollect();
      case Type::gengdi:
        if (isGrowed && !crop->canHarvest) return setSelectState(true);
        PlantManager::finishFlag = isGrowed;
        main.CloseBuild();
        return main.openPlant(this, 0);
      case Type::cangku:
        main.openInventory();
        break;
      case Type::shangdian:
        if (!shopOpens()) return;
        main.openShop(nullptr);
        break;
      case Type::rencaishichang:
        if (!reached(Menu::GetHeroShopUnlockLevel(), "人才市场")) return;
        main.openHeroShop(this);
        break;
      case Type::nongmaoshichang:
        main.OpenMarket(nullptr);
        break;
      case Type::kuaidizhan:
        main.openExpress(this);
        break;
      case Type::gaotie:
        main.openTrain(this);
        break;
      case Type::gangkou:
        main.openPort(this);
        break;
      case Type::fishing:
        if (!reached(Menu::GetFishingUnlockLevel(), "渔场")) return;
        main.openFishingPool(this, nullptr);
        break;
      case Type::mingpai:
        main.showNameEdit(false);
        break;
      default:
        if (locked) return;
        setSelectState(true);
        return ToastManager::tip(std::string(row()->F_name));
    }
  MusicManager::play(Sound::windowOpen);
}
