// The express station's small map: a camera of its own films the town, and the orders stand on its picture.
#include "logistics/Express.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/OrlDebug.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/texture.h"
#include "game/Exchange.pb.h"
#include "logistics/ExpressCell.h"
#include "map/CameraManager.h"
#include "map/UTerrainManager.h"

using Tarn::UTerrainManager;

namespace {

// A tile type without a colour of its own, a value outside the enum included, comes out green,
// because brushMap casts the raw type of the map data.
Color colorOf(TerrainTileType ground) {
  switch (ground) {
    case TerrainTileType::Sand:
      return {0.85f, 0.75f, 0.48f, 1};
    case TerrainTileType::Dirt:
      return {0.3f, 0.13f, 0.13f, 1};
    case TerrainTileType::Water:
      return {0, 0.55f, 0.9f, 1};
    case TerrainTileType::Snow:
      return {1, 1, 1, 1};
    default:
      return {0, 0.8f, 0.2f, 1};
  }
}

}  // namespace

// Gives a map cell's place on the small map, counted in half widths of a scaled cell. The offsets
// and the scale come from calculateCameraInfo, so that has to run first. Without a terrain the
// answer is the zero point.
Vec2 Express::getBuildingPos(int dx, int dy, int ysize) {
  HOTFIX_VALUE(this, dx, dy, ysize);
  const Ref<UTerrainManager> terrain = UTerrainManager::instance;
  if (!terrain) return {};
  const Vec2 at = terrain->calMapPos(dx, dy);
  // A ysize of zero or less is lifted by 2 units, a positive one by its own size: 0 gives 2, 3
  // gives 3.
  const float rows = float(terrain->getMapdata().size().x), above = ysize > 0 ? float(ysize) : 2;
  return Vec2{at.x + xOffset, above + yOffset + at.y + rows / 2} * (baseCellWidth * baseScaleRate / 2);
}

// The camera hangs beside the town's own: in the window it would move and grow with it.
void Express::calculateCameraInfo() {
  HOTFIX(this);
  constexpr Cell middle{36, 44};
  constexpr float halfHeight = 23;
  const Ref<UTerrainManager> terrain = UTerrainManager::instance;
  if (!terrain || !CameraManager::instance) return;
  const Vec2 at = terrain->calMapPos(middle.x, middle.y);
  SceneObject& camera = miniMapCamera->object();
  camera.setParent(CameraManager::instance->object(), Keep::Local);
  // Only after setParent, which keeps the local place and would otherwise carry the camera off
  // with its new parent.
  camera.setWorldPosition({at.x + baseCameraPos.x, -20 - at.y / 2 + baseCameraPos.y, baseCameraPos.z});
  miniMapCamera->halfHeight = halfHeight;
  // The texture is made once, in the size miniMap has at that moment, and later calls go on
  // filming into it.
  if (!miniMapCamera->target) {
    const Vec2 size = miniMap->object().size();
    miniMapCamera->target = Texture::blank(int(size.x), int(size.y));
    miniMap->sprite = Sprite(miniMapCamera->target);
  }
  // The offsets undo the camera's shift: the middle cell lands on xOffsetBase, whatever its own x
  // on the terrain is. Whoever moves the camera above must move these too, or the orders slip off
  // the picture.
  xOffset = xOffsetBase - at.x;
  yOffset = at.y / 2 + 20 + yOffsetBase;
  baseScaleRate = 0.107f;
}

// Passing 0 as the size gives the port the default lift of 2 units. Without the building it stays
// where it was.
void Express::expressPointScreenPosCalc() {
  HOTFIX(this);
  const Ref<UBuilding> station = UBuildingManager::building(buildingId);
  if (!station) return;
  const Vec2 at = getBuildingPos(station->dx, station->dy, 0);
  OrlDebug::Log(str("express station at ", at.x, " ", at.y));
  expressPort->setPosition(at);
}

// Reads the order without a test, so checkData must have given the cell one before.
void Express::place(ExpressCell& cell) {
  const auto order = cell.getInfo();
  cell.object().setPosition(getBuildingPos(order->buildingx(), order->buildingy(), 0));
}

// What stands lower on the map is in front.
void Express::UpdateIndex() {
  HOTFIX(this);
  std::vector<Ref<SceneObject>> cells = taskCellBase->children();
  // The list is a copy, so the new sibling indices don't disturb the loop below. Of two cells at
  // the same height the one further right comes first and thus lies behind; equal places keep
  // their order.
  std::ranges::stable_sort(cells, [](const auto& a, const auto& b) {
    const Vec3 one = a->position(), other = b->position();
    return one.y != other.y ? one.y > other.y : one.x > other.x;
  });
  for (size_t i = 0; i < cells.size(); ++i) cells[i]->setSiblingIndex(int(i));
}

void Express::brushMap() {
  HOTFIX(this);
  const Ref<UTerrainManager> terrain = UTerrainManager::instance;
  if (!terrain) return;
  const auto& ground = terrain->getMapdata();
  const Cell size = ground.size();
  // A new grid is needed only when the map's size has changed; otherwise the tiles of the last run
  // are placed and coloured again.
  if (tileList.size() != size) tileList = Grid<Ref<SceneObject>>(size);
  // With a baseCellWidth of 100 and a scale of 0.107 one unit would be 5.35.
  const float unit = baseCellWidth * baseScaleRate / 2;
  for (int y = 0; y < size.y; ++y)
    for (int x = 0; x < size.x; ++x) {
      const auto& corner = ground[{x, y}];
      if (corner.invisible) continue;
      Ref<SceneObject>& tile = tileList[{x, y}];
      if (!tile) tile = copy(tilebase->child(0), &*tilebase);
      const Vec2 at = terrain->calMapPos(x, y);
      tile->name = str(x, " ", y);
      tile->setScale({baseScaleRate, baseScaleRate, 1});
      // The formula of getBuildingPos without its lift and one unit further left. The two must
      // change together, or buildings and ground drift apart.
      tile->setPosition(Vec2{at.x - 1 + xOffset, yOffset + at.y + float(size.x) / 2} * unit);
      tile->get<Image>()->color = colorOf(TerrainTileType(corner.type));
      tile->setActive(true);
    }
}
