// New buildings find their place, standing ones move, and the server has the last word.
#include <algorithm>
#include <cmath>

#include "building/UBuildingCell.h"
#include "building/UBuildingManager.h"
#include "building/UBuildingWindow.h"
#include "core/LoadExcelData.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/PlayerPrefsOverride.h"
#include "core/tables/general.h"
#include "core/tables/map.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/BuildingMsg.pb.h"
#include "map/CameraManager.h"
#include "map/UTerrainManager.h"
#include "map/UTouchManager.h"
#include "net/send.h"
#include "task/Guide.h"
#include "ui/MainButtonUi.h"
#include "ui/ToastManager.h"
#include "ui/tell.h"

using Tarn::UTouchManager;
using Type = BuildingType;

namespace {

constexpr int dragSound = 35;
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

protocol::BuildingLocation locationOf(const UBuilding& building) {
  protocol::BuildingLocation location;
  location.set_x(building.dx);
  location.set_y(building.dy);
  location.set_direction(1);
  return location;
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
  const auto found = Guide::guiding && !field ? middle : freePlace.find(type, middle, lastBuild);
  if (!found) ToastManager::tip("建筑周围已没有空位，请手动寻找");

  buildingID = ++maxBuildingId;
  PlayerPrefsOverride::SetInt("buildingIDForGame", buildingID + 1);
  UBuilding& made = make(found.value_or(middle), type, false, buildingID, index, 1, themeOf(type));
  stand(made, {made.dx, made.dy});
  if (field) lastBuild = made;
  createFlag = true;
  oType = optionType::create;
  currentBuilding = made.object();
  moveBuilding();
  onClickBuildingEdit(false);

  auto arrive = mine([this, one = Building(made)] {
    if (lifted != one) return;
    one->object().setActive(true);
    const float hand = one->object().position().y;
    raise(*one, 2);
    Tween::moveY(one->object(), hand, 1).ease(Ease::OutBack);
  });
  if (!found) return arrive();
  made.object().setActive(false);
  CameraManager::instance->moveMainCameraToPosition(made, arrive, 0.5f);
}

void UBuildingManager::moveBuilding() {
  HOTFIX(this);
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
  if (one.spineObj) tell(one.spineObj, "BuilingUp");
  UTouchManager::touchBeginEvent.add({this, &UBuildingManager::PlaceBuildingAtMusicPluse});
  UTouchManager::dragEvent.add({this, &UBuildingManager::PlaceBuildingAt});
}

// --- Under the finger ---

void UBuildingManager::PlaceBuildingAtMusicPluse(const TouchPlus& touch) {
  HOTFIX(this, touch);
  MusicManager::play(dragSound);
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
  constexpr int decoration = 8, placeBuilding = 80806, placeDecoration = 80807;
  isEditMode = true;
  if (MainButtonUi::_instance) MainButtonUi::_instance->mainpanel->setActive(false);
  if (!panelBuilding) return;
  panelBuilding->parent()->setActive(true);
  panelBuilding->child(1).get<Button>()->interactable = !Guide::guiding;
  panelBuilding->child(2).setActive(candelete);
  const auto kind = BuildingBaseData::getItemData(currentType);
  const bool decorates = kind && kind->F_code_type == decoration;
  if (const auto text = TipJsonData::getItemData(decorates ? placeDecoration : placeBuilding))
    tip->setText(text->F_explain);
}

void UBuildingManager::ExitBuildingEditMode() {
  HOTFIX(this);
  isEditMode = false;
  if (panelBuilding) panelBuilding->parent()->setActive(false);
  if (MainButtonUi::_instance) MainButtonUi::_instance->mainpanel->setActive(true);
}

void UBuildingManager::settleDownBuilding() {
  HOTFIX(this);
  if (!lifted || !canSettleDownFlag) return;
  const UBuilding& one = *lifted;
  if (oType == optionType::move && cellBefore == Cell{one.dx, one.dy}) return OnExitBuildingEditMode();
  asked = Asked::Place;
  one.picture().tint = Tint::Plain;
  if (oType == optionType::move) {
    BuildingMoveReq request;
    request.set_id(one.id);
    *request.mutable_location() = locationOf(one);
    Net::send(MSG::BuildingMoveReq, request);
    return;
  }
  OrlDebug::Log(str("=====================> on building down:", one.buildingType));
  BuildingCreateReq request;
  request.set_modelid(one.buildingType);
  *request.mutable_location() = locationOf(one);
  Net::send(MSG::BuildingCreateReq, request);
  if (Guide::isAt(1, 11)) Guide::instance->onStepOver(true, false, 99);
}

bool UBuildingManager::canDelete(int type) {
  const int* keeps = MenuIconJsonData::buildingDeletable.get(str("building_base_", type));
  return keeps && *keeps == 0;
}

void UBuildingManager::onClickDelete() {
  HOTFIX(this);
  if (!lifted || createFlag || !canDelete(lifted->buildingType)) return;
  if (!LoadExcelData::AddLockMessageDic(MSG::BuildingSellReq)) return;
  asked = Asked::Sale;
  BuildingSellReq request;
  request.set_id(lifted->id);
  Net::send(MSG::BuildingSellReq, request);
}

// A tool of the designers.
void UBuildingManager::lockedBuilding() {
  HOTFIX(this);
  if (!lifted) return;
  lifted->locked = !lifted->locked;
  if (const Ref<SceneObject> button = Scene::find("Btn_lockBuilding"))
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
  currentBuilding = nullptr;
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  const Building one = std::exchange(lifted, nullptr);
  if (!one) return one;
  Tween::stop(one->object());
  one->isEditing = false;
  one->showEdit(false);
  one->setSortOrder(false);
  one->picture().tint = Tint::Plain;
  if (one->spineObj) tell(one->spineObj, "BuilingDown");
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

// --- The server's answer ---

// The player may have given up or taken something else in hand meanwhile; then it is news like any other.
void UBuildingManager::updateCreateCurrentInfo(const BuildingInfo& info) {
  const bool awaited =
      lifted && asked == Asked::Place &&
      (createFlag ? !building(info.id()) && info.pro().modelid() == currentType : info.id() == lifted->id);
  if (!awaited) return takeIn(info);
  const bool isNew = std::exchange(createFlag, false);
  const Building one = letGo();
  if (isNew) {
    one->id = info.id();
    enter(*one);
  } else {
    stand(*one, cellBefore);
  }
  takeIn(info);
  OnExitBuildingEditMode();
  if (!one) return;
  land(*one);
  checkCanUnlock();
  if (isNew && one->isField() && !Guide::guiding) later(0, &UBuildingManager::CreatGengDi);
  if ((one->buildingType == Type::siliaochang && Guide::isAt(1, 11)) ||
      (one->buildingType == Type::danjichang && Guide::isAt(2, 5)))
    Guide::instance->onStepOver(true, false, 99);
}

// Fields are laid in rows: another one follows as long as the player may have it and can pay.
void UBuildingManager::CreatGengDi() {
  HOTFIX(this);
  const Ref<UBuildingCell> entry = std::exchange(menuCell, nullptr);
  const Ref<UBuildingWindow> menu = UBuildingWindow::instance;
  if (!entry || !menu || lifted) return;
  menu->updateBuildingTypeData();
  std::string missing;
  if (menu->buildingTypeNum[Type::gengdi] < UBuildingCell::checkBuildLocked(Type::gengdi) &&
      menu->checkGoldEnough(Type::gengdi, missing))
    entry->onClickCell();
}

// The connection was lost before the answer came: the list of all buildings tells what has become of the
// request.
void UBuildingManager::settleAfterBreak(const BuildingInfosRes& told) {
  if (!lifted || asked == Asked::Nothing) return;
  const Building one = lifted;
  const auto stands = [&](const BuildingInfo& info) {
    return info.id() == one->id && info.state() != UBuilding::Removed;
  };
  const auto isPlaced = [&](const BuildingInfo& info) {
    const BuildingPro& pro = info.pro();
    if (createFlag) return pro.modelid() == currentType && !building(info.id());
    return stands(info) && pro.location().x() == one->dx && pro.location().y() == one->dy;
  };
  if (asked == Asked::Place) {
    if (std::ranges::any_of(told.datas(), isPlaced)) OnExitBuildingEditMode();
    return;
  }
  const bool sold = std::ranges::none_of(told.datas(), stands);
  OnExitBuildingEditMode();
  if (sold) removeBuilding(*one);
}
