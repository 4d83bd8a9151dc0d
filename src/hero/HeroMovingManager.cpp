#include "hero/HeroMovingManager.h"

#include <cmath>

#include "core/chance.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/tween.h"
#include "hero/HeroRoadManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"

MEMBERS(HeroMovingManager, Component, model, direct, coord, targetCoord, lastRound, figure, init,
        checkNextDirection, moveToNext, calcPosition, release)

using Tarn::URoadManager;
using Tarn::UTerrainManager;
using Tarn::UTileRoad;

namespace {

constexpr float wholeCell = 1;    // straight on
constexpr float toCorner = 0.8f;  // to the other end of the lane, where the next lane on the left begins
constexpr float toRight = 0.2f;   // round the near corner, into the lane on the right

// Each direction is a left turn from the one before.
struct Way {
  Cell step;
  Vec2 lane;  // where its lane begins in a cell
};
constexpr Way ways[] = {
    {{-1, 0}, {0.9f, 0.9f}}, {{0, -1}, {0.1f, 0.9f}}, {{1, 0}, {0.1f, 0.1f}}, {{0, 1}, {0.9f, 0.1f}}};

const Way& wayOf(int direct) {
  return ways[direct - 1];
}
int leftOf(int direct) {
  return direct % 4 + 1;
}
int rightOf(int direct) {
  return (direct + 2) % 4 + 1;
}

// A road is narrower than its cells, and so are its lanes.
Vec2 onRoad(Vec2 coord) {
  constexpr float narrower = 0.5f;
  const auto drawn = [](float at) {
    const float middle = std::floor(at) + 0.5f;
    return middle + (at - middle) * narrower;
  };
  return {drawn(coord.x), drawn(coord.y)};
}

bool isRoad(Cell cell) {
  return bool(URoadManager::Instance()->RoadTileMatrix().get(cell));
}
bool leads(Cell from, int direct) {
  return isRoad(from + wayOf(direct).step);
}

}  // namespace

void HeroMovingManager::show(int hero) {
  model = hero;
  figure->skin = HeroStarJsonData::star(hero, 1)->F_hero_model;
}

// The hero grows at his place instead of springing up out of nothing.
void HeroMovingManager::init(Ref<UTileRoad> tile) {
  HOTFIX(this, tile);
  checkNextDirection(tile);
  object().setScale(0);
  Tween::scale(object(), 1, 0.3f);
}

Vec3 HeroMovingManager::calcPosition(float x, float y) {
  HOTFIX_VALUE(this, x, y);
  const Vec2 at = UTerrainManager::instance->calMapPos(x, y);
  return {at.x, at.y, (at.y + at.x * 0.001f) * 0.01f - 10};  // as deep as a building in his place
}

// --- The way ---

HeroMovingManager::Step HeroMovingManager::firstStep(Cell cell) {
  std::vector<int> roads;
  for (int direct = 1; direct <= 4; ++direct)
    if (leads(cell, direct)) roads.push_back(direct);
  if (roads.empty()) return {chance(1, 2), toCorner, true};
  return {roads[chance<size_t>(0, roads.size() - 1)], wholeCell};
}

// At a corner of the lane he turns left until a road lies before him: that brings him back from a dead end.
HeroMovingManager::Step HeroMovingManager::nextStep(Cell cell) const {
  const int left = leftOf(direct), right = rightOf(direct);
  if (lastRound) return leads(cell, left) ? Step{left, wholeCell} : Step{left, toCorner, true};
  const bool ahead = leads(cell, direct);
  if (ahead && chance(0, 3) > 0) return {direct, wholeCell};
  if (chance(0, 1) == 0) return {direct, toCorner, true};
  if (leads(cell, right)) return {right, toRight};
  return ahead ? Step{direct, wholeCell} : Step{direct, toCorner, true};
}

void HeroMovingManager::checkNextDirection(Ref<UTileRoad> tile) {
  HOTFIX(this, tile);
  const Cell cell = tile ? tile->IntCoord() : Cell{int(coord.x), int(coord.y)};
  if (!isRoad(cell)) return comeElsewhere();
  const Step step = tile ? firstStep(cell) : nextStep(cell);
  const Way& way = wayOf(step.direct);
  direct = step.direct;
  if (tile) coord = Vec2{float(cell.x), float(cell.y)} + way.lane;
  targetCoord = coord + Vec2{float(way.step.x), float(way.step.y)} * step.length;
  moveToNext(step.corner, bool(tile), false);
}

// --- The walk ---

void HeroMovingManager::moveToNext(bool corner, bool first, bool outflag) {
  HOTFIX(this, corner, first, outflag);
  constexpr float size = 0.25f, time = 2;
  lastRound = corner;
  const Vec2 from = onRoad(coord), to = onRoad(targetCoord);
  const Vec3 start = calcPosition(from.x, from.y), end = calcPosition(to.x, to.y);
  const bool away = end.y > start.y, toTheRight = end.x > start.x;
  const char* walk = away ? "animation/back walk" : "animation/walk";
  if (first || figure->playing() != walk) figure->play(walk, true);
  figure->object().setScale({away == toTheRight ? -size : size, size, 1});
  figure->speed = Vec2::distance(from, to);  // he slows down at corners
  coord = targetCoord;
  if (first) object().setWorldPosition(start);
  Tween::stop(object());
  Tween::moveWorld(object(), end, time).ease(Ease::Linear).then(mine([=, this] {
    if (outflag) return release();
    checkNextDirection({});
  }));
}

// The road under the hero's feet has been taken away: somebody comes to another place instead.
void HeroMovingManager::comeElsewhere() {
  if (HeroRoadManager::instance) HeroRoadManager::instance->init();
  release();
}

void HeroMovingManager::release() {
  HOTFIX(this);
  if (HeroRoadManager::instance) HeroRoadManager::instance->remove(this);
  object().destroy();
}
