#include "map/brush.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/cooldown.h"
#include "engine/button.h"
#include "game/BuildingMsg.pb.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"
#include "net/msg.h"
#include "net/send.h"

namespace Tarn {

bool Brush::inHand() {
  const Ref<UTerrainManager> ground = UTerrainManager::instance;
  const Ref<URoadManager> roads = URoadManager::instance;
  const Ref<UPavementManager> floors = UPavementManager::instance;
  return (ground && ground->isTerrainEditMode) ||
         (roads && (roads->isRoadAddMode || roads->isRoadEreaseMode)) ||
         (floors && (floors->isPavementAddMode || floors->isPavementEreaseMode));
}

void Brush::take(bool& protect, std::vector<Ear> ears) {
  putDown();
  protect = true;
  passed.reset();
  this->protect = &protect;
  this->ears = std::move(ears);
  this->ears.push_back({&UTouchManager::touchBeginEvent, {this, &Brush::touched}});
  for (const auto& [event, handler] : this->ears) event->add(handler);
  CameraManager::instance->IsUsingUI = true;
}

void Brush::putDown() {
  for (const auto& [event, handler] : std::exchange(ears, {})) event->remove(handler);
}

void Brush::leave(Signal<>& exitEvent) {
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  exitEvent();
}

void Brush::bind(const Ref<SceneObject>& buttons, const std::vector<Delegate<>>& presses) {
  if (!buttons) return;
  for (size_t i = 0; i < presses.size(); ++i) buttons->child(int(i)).need<Button>().click.add(presses[i]);
}

void Brush::touched(const TouchPlus& touch) {
  *protect = false;
  passed = cellUnder(touch.touchRaw.at);
}

Cell Brush::cellUnder(Vec2 screen) {
  const Vec3 place = CameraManager::ScreenPosToGround(screen);
  return {int(std::floor(place.x)), int(std::floor(place.z))};
}

std::vector<Cell> Brush::cellsUnder(Vec2 screen) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  const bool beside = main && !main->checkNoneWindow();
  if (beside || CameraManager::instance->fromUIArea) passed.reset();  // it had no beginning on the map
  if (beside) return {};
  const Cell end = cellUnder(screen);
  std::vector<Cell> cells{passed.value_or(end)};
  const int x = end.x - cells[0].x, y = end.y - cells[0].y;
  for (int i = 0, j = 0; cells.back() != end;) {
    const bool across = (1 + 2 * i) * std::abs(y) < (1 + 2 * j) * std::abs(x);  // which edge comes first
    const Cell step = across ? Cell{x < 0 ? -1 : 1, 0} : Cell{0, y < 0 ? -1 : 1};
    across ? ++i : ++j;
    cells.push_back(cells.back() + step);
  }
  passed = end;
  return cells;
}

bool Brush::isBuiltOn(Cell cell, bool onlyLocked) {
  return std::ranges::any_of(UBuildingManager::buildingObjectsList, [&](const Ref<SceneObject>& object) {
    const UBuilding* building = object ? object->get<UBuilding>() : nullptr;
    return building && building->covers(cell.x, cell.y) && (building->locked || !onlyLocked);
  });
}

bool Brush::askForWays(const std::vector<Cell>& cells, int way) {
  if (!mayAsk(MSG::SceneWayReq)) return false;
  SceneWayReq request;
  for (const Cell cell : cells) {
    SceneWay& wish = *request.add_datas();
    wish.set_x(cell.x);
    wish.set_y(cell.y);
    wish.set_way(way);
  }
  return Net::send(request);
}

}  // namespace Tarn
