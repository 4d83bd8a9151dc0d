// The player takes a building in hand, new or standing, and puts it elsewhere.
#include "building/UBuildingManager.h"

#include <cmath>

#include "building/UbuildingSpineManager.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/PlayerPrefsOverride.h"
#include "core/ids.h"
#include "core/tables/building.h"
#include "core/tables/general.h"
#include "core/tables/map.h"
#include "core/tip.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "map/UTerrainManager.h"
#include "map/UTouchManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

using Tarn::UTouchManager;
using Type = BuildingType;

namespace {

constexpr float inHand = 0.5f;  // over the ground, in world units

// The cell that lies in the middle of the screen.
Cell middleOfScreen() {
  const Vec2 place = CameraManager::instance->GetScreenHit(Screen::size() / 2).xy();
  Cell cell;
  if (const auto hit = Collider::at(place, "TileRay"); !hit.empty())
    CameraManager::checkCoordByLocalPos(hit[0]->object().fromWorld(place), cell.x, cell.y);
  return cell;
}

void raise(UBuilding& building, float height) {
  const Vec3 ground = UBuildingManager::reCalculatePos(building.dx, building.dy, building);
  building.object().setPosition(ground + Vec3{0, height});
}

// The menu offers restaurants and shops among its decorations, too.
bool decorates(int type) {
  constexpr int decorations = 6;  // their menu_type
  const auto* menu = MenuIconJsonData::menuTypeDic.get(decorations);
  const auto kind = BuildingBaseData::getItemData(type);
  return (menu && menu->contains(str("building_base_", type))) ||
         (kind && kind->F_code_type == Tarn::Ids::BUILDING_CODE::DECORATION);
}

}  // namespace

// --- Taking a building in hand ---

void UBuildingManager::SwitchType(int type) {
  HOTFIX(this, type);
  this->type = type;
}

void UBuildingManager::createNewBuilding(int index) {
  HOTFIX(this, index);
  cancelToAnotherBuildingEdit();
  const bool field = type == Type::gengdi;
  const Cell middle = middleOfScreen();
  const std::optional<Cell> place = Guide::guiding && !field ? middle : choosePlace(middle);
  if (!place) ToastManager::tip("建筑周围已没有空位，请手动寻找");

  buildingID = ++maxBuildingId;
  PlayerPrefsOverride::SetInt("buildingIDForGame", buildingID + 1);
  UBuilding& made = make(place.value_or(middle), type, false, buildingID, index, 1, themeOf(type));
  stand(made, {made.dx, made.dy});
  if (field) lastBuild = made;
  createFlag = true;
  oType = optionType::create;
  currentBuilding = made.object();
  moveBuilding();
  onClickBuildingEdit(false);

  auto arrive = mine([this, one = Building(made)] {
    if (!one || lifted != one) return;
    one->object().setActive(true);
    const float hand = one->object().position().y;
    raise(*one, 2);
    Tween::moveY(one->object(), hand, 1).ease(Ease::OutBack);
  });
  if (!place) return arrive();
  made.object().setActive(false);
  CameraManager::instance->moveMainCameraToPosition(made, arrive, 0.5f);
}

bool UBuildingManager::IsOccupying() {
  HOTFIX_VALUE(this);
  return bool(lifted);
}

void UBuildingManager::moveBuilding() {
  HOTFIX(this);
  touchElsewhere({});
  lifted = currentBuilding ? currentBuilding->get<UBuilding>() : nullptr;
  if (!lifted) return;
  UBuilding& one = *lifted;
  currentType = one.buildingType;
  cellBefore = {one.dx, one.dy};
  asked = Asked::Nothing;
  Tween::stop(one.object());
  one.isEditing = true;
  one.showEdit(true);
  one.setSortOrder(true);
  one.picture().tint = Tint::Outline;
  raise(one, inHand);
  if (one.spineObj) one.figure()->BuilingUp();
  UTouchManager::touchBeginEvent.add({this, &UBuildingManager::PlaceBuildingAtMusicPluse});
  UTouchManager::dragEvent.add({this, &UBuildingManager::PlaceBuildingAt});
}

// --- Under the finger ---

void UBuildingManager::PlaceBuildingAtMusicPluse(const TouchPlus& touch) {
  HOTFIX(this, touch);
  MusicManager::play(Sound::dragBuilding);
  PlaceBuildingAt(touch);
}

void UBuildingManager::PlaceBuildingAt(const TouchPlus& touch) {
  HOTFIX(this, touch);
  if (!lifted || CameraManager::instance->fromUIArea) return;
  const Vec3 ground = CameraManager::ScreenPosToGround(touch.touchRaw.at);
  const Cell cell{int(std::floor(ground.x)), int(std::floor(ground.z))};
  if (cell == Cell{lifted->dx, lifted->dy} || !Tarn::UTerrainManager::instance->map->CheckGridValid(cell))
    return;
  Tween::stop(lifted->object());
  lifted->object().setActive(true);
  stand(*lifted, cell);
  raise(*lifted, inHand);
}

// --- The panel ---

void UBuildingManager::onClickBuildingEdit(bool candelete) {
  HOTFIX(this, candelete);
  isEditMode = true;
  if (MainButtonUi::_instance) MainButtonUi::_instance->mainpanel->setActive(false);
  if (!panelBuilding) return;
  panelBuilding->parent()->setActive(true);
  panelBuilding->child(2).setActive(candelete);
  if (const auto text =
          TipJsonData::getItemData(decorates(currentType) ? Tip::placeDecoration : Tip::placeBuilding))
    tip->setText(text->F_explain);
}

void UBuildingManager::ExitBuildingEditMode() {
  HOTFIX(this);
  isEditMode = false;
  if (panelBuilding) panelBuilding->parent()->setActive(false);
  if (MainButtonUi::_instance) MainButtonUi::_instance->mainpanel->setActive(true);
}

void UBuildingManager::checkCurrentBuildingSelect(float x, float y) {
  HOTFIX(this, x, y);
  if (currentBuilding) currentBuilding->get<UBuilding>()->setSelectState(false);
}

// A tool of the designers.
void UBuildingManager::lockedBuilding() {
  HOTFIX(this);
  if (!lifted) return;
  lifted->locked = !lifted->locked;
  if (const SceneObject* button = panelBuilding ? panelBuilding->find("Btn_lockBuilding") : nullptr)
    button->child(0).need<Text>().setText(lifted->locked ? "已锁定" : "已解锁");
  OnExitBuildingEditMode();
}

// --- Out of the hand ---

void UBuildingManager::OnExitBuildingEditMode() {
  HOTFIX(this);
  if (!lifted && !isEditMode) return;
  const Building moved = createFlag ? nullptr : lifted;
  cancelToAnotherBuildingEdit();
  if (moved) land(*moved);
  ExitBuildingEditMode();
  exitBuildingEditModeEvent();
}

void UBuildingManager::cancelToAnotherBuildingEdit() {
  HOTFIX(this);
  const bool isNew = std::exchange(createFlag, false);
  const Building one = letGo();
  if (!one) return;
  if (!isNew) return stand(*one, cellBefore);
  OrlDebug::Log(str("=====> delete building ", one->id));
  leave(*one);
  one->object().destroy();
}

UBuildingManager::Building UBuildingManager::letGo() {
  UTouchManager::touchBeginEvent.remove({this, &UBuildingManager::PlaceBuildingAtMusicPluse});
  UTouchManager::dragEvent.remove({this, &UBuildingManager::PlaceBuildingAt});
  canSettleDownFlag = false;
  asked = Asked::Nothing;
  request.answered();
  currentBuilding = nullptr;
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  const Building one = std::exchange(lifted, nullptr);
  if (!one) return one;
  Tween::stop(one->object());
  one->isEditing = false;
  one->showEdit(false);
  one->setSortOrder(false);
  one->picture().tint = Tint::Plain;
  if (one->spineObj) one->figure()->BuilingDown();
  return one;
}

// Houses have an animation that lets them fall from the player's hand.
void UBuildingManager::land(UBuilding& building) {
  raise(building, 0);
  if (!building.isField()) building.ShowEffects(building.effectState = EffectState::Down, true);
  if (!building.isField() && !building.IsFence) return;
  const float ground = building.object().position().y;
  raise(building, inHand);
  Tween::moveY(building.object(), ground, 0.15f);
}
