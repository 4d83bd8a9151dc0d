// The cells under a building that is moved, and whether it may stand there.
#include "building/UBuilding.h"

#include <algorithm>
#include <utility>

#include "building/ProgressUIManager.h"
#include "building/TownTip.h"
#include "building/UBuildingManager.h"
#include "building/UBuildingWorker.h"
#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"

namespace {

// A building doesn't stand in its own way.
bool isBlocked(Cell cell, const std::vector<int>& surfaces, int width, int height, const UBuilding* self) {
  const Vec2 corner{float(cell.x), float(cell.y)};
  // The terrain is asked with the size of the whole building, though the cell is just one of those
  // under it. The search through all buildings comes last.
  if (!Tarn::UTerrainManager::instance->getBuildable(corner, surfaces, width, height)) return true;
  if (Tarn::URoadManager::Instance()->RoadTileMatrix().get(cell)) return true;
  return std::ranges::any_of(UBuildingManager::buildingDic, [&](const auto& entry) {
    const UBuilding* other = entry.second.get();
    // Empty entries are passed over. With self null, as in the static BuildRegulation, no building
    // is excepted.
    return other && other != self && other->covers(cell.x, cell.y);
  });
}

}  // namespace

// What floats over the building has its place over the middle.
void UBuilding::addEditSprites(bool canEdit) {
  HOTFIX(this, canEdit);
  // A building of 2 by 3 has its middle at (2.5, 2.5).
  const float middle = float(width + height) / 2;
  center = {middle, middle};
  for (SceneObject* sign :
       {&*InventoryUp, &*ShopFlush, &*producttip, &*editarrow, &*helpGengDi, &*helpBuilding})
    sign->setPosition(center);
  if (canEdit && buildingType == BuildingType::mingpai)
    ProgressUIManager::Instance()->getTownTip()->get<TownTip>()->init(this);
}

// Only what is moved gets markers, on the first time.
void UBuilding::showEdit(bool flag) {
  HOTFIX(this, flag);
  // Forgetting the cell makes the next BuildRegulation look again, even if the building hasn't
  // moved.
  preCoordPlace = {-1, -1};
  // checkPlace may have left the building at 0.85.
  if (!flag) setOpacity(1);
  setSpineWorkerActive(!flag);
  // The shadow stands for all the markers: makeMarkers creates them together, so it must run once
  // only.
  if (flag && !baseEditShadow) makeMarkers();
  if (baseEditShadow) baseEditShadow->setActive(flag);
  // They start hidden either way; checkPlace turns them on when the place isn't free.
  for (const Ref<SceneObject>& marker : editObjects) marker->setActive(false);
}

// On the ground, below the player's hand.
void UBuilding::makeMarkers() {
  const auto add = [&](std::string name, Vec3 at, Sprite sprite, int order) -> SpriteRenderer& {
    SceneObject& made = object().addChild(std::move(name));
    made.setPosition(at);
    SpriteRenderer& picture = made.add<SpriteRenderer>();
    picture.sprite = std::move(sprite);
    picture.sortingLayer = "Building";
    picture.sortingOrder = order;
    // The markers must not catch touches that are meant for the building.
    picture.touchable = false;
    return picture;
  };
  SpriteRenderer& shadow =
      add("baseEditShadow", {0, -0.5f}, AssetsManager::LoadBuildingBaseModel(str(width, "x", height)), -1);
  shadow.color = {0, 0, 0, 0.6f};
  baseEditShadow = shadow.object();
  // The order matters: BuildRegulation finds a marker at i * height + j. In a building of 2 by 3,
  // cell (1, 2) is marker 5 and lies at x = 4, y = 1.
  for (int i = 0; i < width; ++i)
    for (int j = 0; j < height; ++j)
      editObjects.push_back(add(str(i, j), {float(i + j + 1), float(j - i + width - 1) / 2}, {}, 4).object());
}

void UBuilding::setSpineWorkerActive(bool active) {
  HOTFIX(this, active);
  // Without a figure, a child called worker or the component on it, nothing happens.
  SceneObject* worker = spineObj ? spineObj->find("worker") : nullptr;
  if (UBuildingWorker* walks = worker ? worker->get<UBuildingWorker>() : nullptr)
    active ? walks->Show() : walks->Hide();
}

void UBuilding::setOpacity(float opacity) {
  // The new value is stored in any case; if it is the same as before, the walk through the
  // figure's parts is saved.
  if (std::exchange(picture().color.a, opacity) == opacity || !spineObj) return;
  for (Figure* part : spineObj->inChildren<Figure>(true)) part->color.a = opacity;
}

// The markers come only where something is in the way: red where it is, green on the cells that are free. It
// is seen through the building.
void UBuilding::checkPlace() {
  // The result has to be stored here, because BuildRegulation reads it back while the building
  // stays on the same cell.
  const bool free = UBuildingManager::canSettleDownFlag = BuildRegulation();
  setOpacity(free ? 1 : 0.85f);
  // The markers are switched together, so the first one speaks for all. Active equal to free means
  // that they are the wrong way round.
  if (!editObjects.empty() && editObjects[0]->active() == free)
    for (const Ref<SceneObject>& marker : editObjects) marker->setActive(!free);
}

bool UBuilding::BuildRegulation() {
  HOTFIX_VALUE(this);
  const Cell cell{dx, dy};
  // For an unchanged cell the last answer is reused. It lies in a flag that all buildings share,
  // so the caller must have stored it there, as checkPlace does.
  if (std::exchange(preCoordPlace, cell) == cell) return UBuildingManager::canSettleDownFlag;
  const UBuildingManager& manager = *UBuildingManager::Instance();
  bool free = true;
  for (int i = 0; i < width; ++i)
    for (int j = 0; j < height; ++j) {
      const bool blocked = isBlocked({dx + i, dy + j}, settleSurface, width, height, this);
      // The loop doesn't stop at a blocked cell, since the remaining markers need their colour
      // too.
      free &= !blocked;
      // Before makeMarkers has run the list is empty, and the cells are checked without colouring
      // anything.
      if (const size_t marker = size_t(i * height + j); marker < editObjects.size())
        editObjects[marker]->get<SpriteRenderer>()->sprite = blocked ? manager.editRed : manager.editGreen;
    }
  return free;
}

// For a place where no building stands yet: it touches no markers and stops at the first cell that
// is blocked.
bool UBuilding::BuildRegulation(int dx, int dy, int width, int height, std::vector<int> applySurface) {
  HOTFIX_VALUE(dx, dy, width, height, applySurface);
  const Cell size = Tarn::UTerrainManager::instance->map->corners();
  for (int x = dx; x < dx + width; ++x)
    for (int y = dy; y < dy + height; ++y) {
      // The bounds come before isBlocked, so that no cell off the map is looked up. With a size of
      // 100 the last cell is 99.
      if (x < 0 || y < 0 || x >= size.x || y >= size.y) return OrlDebug::LogError("进入出界"), false;
      if (isBlocked({x, y}, applySurface, width, height, nullptr)) return false;
    }
  return true;
}
