// Which plots can be opened, and how the map shows it.
#include "building/UBuilding.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "map/UTerrainManager.h"

namespace {

enum class Land : uint8_t { Bare, Closed, Used };

// What covers a plot and the cells around it; the first one is the plot's lower neighbour on both axes.
Grid<Land> landAround(const UBuilding& plot) {
  const Cell from{plot.dx - 1, plot.dy - 1}, size{plot.width + 2, plot.height + 2};
  Grid<Land> land(size);
  for (const auto& [id, one] : UBuildingManager::buildingDic) {
    if (!one) continue;
    const bool used = !one->locked && one->state == UBuilding::Idle && one->canEdit;
    const int right = std::min(one->dx + one->width - from.x, size.x);
    const int top = std::min(one->dy + one->height - from.y, size.y);
    for (int x = std::max(one->dx - from.x, 0); x < right; ++x)
      for (int y = std::max(one->dy - from.y, 0); y < top; ++y)
        land[{x, y}] = std::max(land[{x, y}], used ? Land::Used : Land::Closed);
  }
  return land;
}

// The fence along a side. The two at the back lie behind the plot.
struct Side {
  const char* picture;
  float x, y, depth;  // moves it a little
};
constexpr Side sides[] = {{"_02_02", 0, 0, -0.0001f},
                          {"_01_02", 0.08f, 0.08f, 0.0001f},
                          {"_01_01", -0.08f, 0.08f, 0.0001f},
                          {"_02_01", 0, 0, -0.0001f}};

// Along so many cells of the plot, from this one on.
void standFence(SceneObject& block, const Side& side, int64_t cells, Cell first, float height) {
  SpriteRenderer& fence = block.need<SpriteRenderer>();
  fence.sprite =
      AssetsManager::LoadSprite(str("Map/Other/Fence_winter/weilan1X", cells, side.picture, ".png"));
  fence.sortingLayer = "Building";
  fence.sortingOrder = 2;
  block.setPosition(
      {float(first.x + first.y) + side.x, float(first.y - first.x) / 2 + height + side.y, side.depth});
}

}  // namespace

// Land opens beside land that is in use, or that nothing covers.
bool UBuilding::checkCanUnlock(Beside& besideList) {
  HOTFIX_VALUE(this, besideList);
  besideList.assign(size_t(width + height) * 2, {});
  const Ref<Tarn::UTerrainManager> terrain = Tarn::UTerrainManager::instance;
  if (!isPlot() || !terrain) return false;
  const Grid<Land> land = landAround(*this);
  bool any = false;
  auto beside = besideList.begin();
  const auto look = [&](int x, int y) {
    auto& entry = *beside++;
    if (land[{x + 1, y + 1}] == Land::Closed) return;
    if (!terrain->getBuildable({float(dx + x), float(dy + y)}, std::nullopt, width, height)) return;
    entry = {std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1), 1};
    any = true;
  };
  for (const int y : {-1, height})
    for (int x = 0; x < width; ++x) look(x, y);
  for (const int x : {-1, width})
    for (int y = 0; y < height; ++y) look(x, y);
  return any;
}

bool UBuilding::GetCheckCanUnlock() {
  HOTFIX_VALUE(this);
  Beside beside;
  return checkCanUnlock(beside);
}

// A plot that can't be opened keeps the look that it has.
bool UBuilding::updateCanUnlockState() {
  HOTFIX_VALUE(this);
  Beside beside;
  if (!isPlot() || state != Idle || !checkCanUnlock(beside)) return false;
  if (MaterialIndex >= 0) picture().sprite = AssetsManager::LoadBuildingIconSale(buildingType, MaterialIndex);
  beside.resize(size_t(width + height) * 2);  // a script may know only that the plot can be opened
  sideBlocks.resize(std::size(sides));
  const auto isOpen = [](const auto& cell) { return cell[2] == 1; };
  auto cells = beside.begin();
  for (size_t side = 0; side < sideBlocks.size(); ++side) {
    const bool across = side < 2;
    const auto end = cells + (across ? width : height);
    const auto first = std::find_if(cells, end, isOpen);
    const auto open = std::count_if(first, end, isOpen);
    cells = end;
    Ref<SceneObject>& block = sideBlocks[side];
    if (!block) block = object().addChild("side");
    block->setActive(open > 0);
    if (open)
      standFence(*block, sides[side], open, {(*first)[0], (*first)[1]},
                 float(width - (across ? open : 1)) / 2);
  }
  return true;
}

void UBuildingManager::checkCanUnlock() {
  HOTFIX(this);
  if (Tarn::UserData::IsVisitor) return;
  for (const Building& plot : weijiesuoList)
    if (plot) plot->updateCanUnlockState();
}
