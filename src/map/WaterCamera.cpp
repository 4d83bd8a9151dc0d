#include "map/WaterCamera.h"

#include <cmath>
#include <cstdlib>
#include <utility>

#include "engine/hotfix.h"

MEMBERS(WaterCamera, Component, ForceDrawMesh)

void WaterCamera::ForceDrawMesh(Vec2 place, float size) {
  HOTFIX(this, place, size);
  constexpr int seconds = 4;
  moveTo(place);
  calmAfter = int(seconds / Time::physicsStep);
  const int reach = int(size / spacing) + 1;
  const Cell middle{int(std::lround(place.x / spacing)) - first.x,
                    int(std::lround(place.y / spacing)) - first.y};
  for (int x = -reach; x <= reach; ++x)
    for (int y = -reach; y <= reach; ++y) {
      const Vec2 way = Vec2{float(x), float(y)} * (spacing / size);
      const Cell point = middle + Cell{x, y};
      if (now.contains(point)) now[point] = std::min(now[point], -0.35f * std::exp(-2 * Vec2::dot(way, way)));
    }
}

// The field follows the finger; what is left of its rings stays where it is in the world.
void WaterCamera::moveTo(Vec2 place) {
  const Cell wanted{int(std::lround(place.x / spacing)) - side / 2,
                    int(std::lround(place.y / spacing)) - side / 2};
  const Cell way{wanted.x - first.x, wanted.y - first.y};
  if (std::max(std::abs(way.x), std::abs(way.y)) < side / 4) return;
  for (Grid<float>* heights : {&now, &before}) {
    const Grid<float> old = std::exchange(*heights, Grid<float>({side, side}));
    for (int x = 0; x < side; ++x)
      for (int y = 0; y < side; ++y) (*heights)[{x, y}] = old.get(Cell{x, y} + way);
  }
  first = wanted;
}

void WaterCamera::physics() {
  if (!moves()) return;
  constexpr float pull = 0.05f;                        // of the neighbours
  constexpr float movement = 0.985f, height = 0.995f;  // what is left of them after each step
  for (int x = 1; x < side - 1; ++x)
    for (int y = 1; y < side - 1; ++y) {
      const float own = now[{x, y}];
      const float around = now[{x - 1, y}] + now[{x + 1, y}] + now[{x, y - 1}] + now[{x, y + 1}];
      before[{x, y}] = own * height + (own - before[{x, y}]) * movement + pull * (around - 4 * own);
    }
  std::swap(now, before);
  if (--calmAfter == 0) now = before = Grid<float>({side, side});
}

float WaterCamera::heightAt(Vec2 place) const {
  const float x = place.x / spacing - float(first.x), y = place.y / spacing - float(first.y);
  const Cell cell{int(x), int(y)};
  if (x < 0 || y < 0 || cell.x >= side - 1 || cell.y >= side - 1) return 0;
  const float right = x - float(cell.x), up = y - float(cell.y);
  return std::lerp(std::lerp(now[cell], now[cell + Cell{1, 0}], right),
                   std::lerp(now[cell + Cell{0, 1}], now[cell + Cell{1, 1}], right), up);
}

float WaterCamera::lean(Vec2 place) const {
  constexpr Vec2 toLight{-0.09f, 0.13f};
  return heightAt(place - toLight) - heightAt(place + toLight);
}
