/*
 * Draws the sea as a picture computed anew for each drawing, laid over the squares of a grid that
 * contain water. Depth comes from the distance to the shore and is measured again only when the
 * terrain has changed. It is read at the corners of the squares, and between them it blends the
 * colour and weakens the waves. Each point then gets its tone from the slope of the waves and its
 * foam from their height. The tables of tones are filled once, in started.
 */
#include "map/Water.h"

#include <cmath>

#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/lanes.h"
#include "engine/scene.h"
#include "engine/texture.h"
#include "engine/time.h"
#include "map/UTerrainManager.h"

using Tarn::UTerrainManager;

MEMBERS(Water, WorldVisual, sInstance, Instance, area, waves, waterCamera, dark, plain, bright, shallow,
        DrawMesh, wet)

Ref<Water> Water::sInstance;

namespace {

constexpr int side = 16;        // of a square, in points of the grid
constexpr Vec2 toGround{1, 2};  // which is seen from the side

// As many points as the screen has pixels, or the largest whole part of them within the bound.
Cell pointsFor(Vec2 screen) {
  constexpr int MaxVerticeCount = 65000;
  // A screen of 1920 by 1080 is divided by 6, giving 320 by 180 or 57600 points; by 5 it would
  // still be 82944.
  for (int divisor = 1;; ++divisor) {
    const Cell points{int(screen.x) / divisor, int(screen.y) / divisor};
    if (points.x * points.y <= MaxVerticeCount) return points;
  }
}

uint64_t lanes(Color color) {
  const auto byte = [](float value) { return uint32_t(value * 255 + 0.5f); };
  return Lanes::spread(byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | 0xff000000u);
}

// In cells of the map, counted by their corners.
Vec2 cellsAt(Vec2 place, Cell map) {
  // The map is a diamond here: a step to the right raises both x and y, a step up lowers x and
  // raises y. On a map of 40 by 40 the place (0, 0) is (0.5, 39.5).
  const float sum = place.x + float(map.x), difference = place.y * 2 + float(map.y - 1);
  return Vec2{sum - difference, sum + difference} / 2;
}

}  // namespace

void Water::created() {
  sInstance = this;
}

Ref<Water> Water::Instance() {
  HOTFIX_VALUE();
  if (!sInstance) sInstance = Scene::findComponent<Water>(true);
  return sInstance;
}

void Water::started() {
  for (size_t i = 0; i < deepTones.size(); ++i) {
    // Tone 0 is fully dark, the middle is plain and 255 is fully bright. lightRow looks colours up
    // by this scale instead of mixing them for each point.
    const float lean = float(i) / 127.5f - 1;
    const Color tone = lerp(plain, lean < 0 ? dark : bright, std::abs(lean));
    deepTones[i] = lanes(tone);
    shallowTones[i] = lanes(lerp(tone, shallow, 0.75f));
  }
}

void Water::DrawMesh(Vec2 place, float size) {
  HOTFIX(place, size);
  if (const Ref<Water> sea = Instance()) sea->waterCamera->ForceDrawMesh(place * toGround, size);
}

bool Water::wet(Vec2 place) {
  HOTFIX_VALUE(place);
  const Ref<UTerrainManager> ground = UTerrainManager::instance;
  if (!ground) return false;
  const Vec2 cells = cellsAt(place, ground->map->Size2D());
  return ground->isWalterPostion(int(std::lround(cells.x)), int(std::lround(cells.y)));
}

// --- Where there is sea, and how deep ---

float Water::depthAt(Cell corner) const {
  // Beyond the map the sea is as deep as it gets.
  return depths.contains(corner) ? depths[corner] : 1;
}

// The sea grows deeper with each cell from the shore, and across a corner half as much again.
void Water::measure() {
  const UTerrainManager& ground = *UTerrainManager::instance;
  // Stores the new count and compares the old one in one go, so the work is done once for each
  // change.
  if (std::exchange(measured, ground.changes) == ground.changes) return;
  constexpr float each = 0.3f, across = 0.42f;
  const Cell size = ground.map->corners();
  depths = Grid<float>(size);
  const auto isLand = [&](Cell corner) {
    const Ref<UTerrainTile> tile = ground.TerrainTiles().get(corner);
    // Each corner is read from a single tile, as that tile's corner 1. Where there is no tile,
    // there is sea.
    return tile && tile->CornerTypes()[1] != TerrainTileType::Water;
  };
  // Two sweeps carry the distance from land. The first looks only at neighbours it has already
  // passed, so it misses land that lies further on; the second comes back and takes the smaller
  // value. Straight out from the shore the depths are 0, 0.3, 0.6, 0.9 and then 1.
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y)
      depths[{x, y}] = isLand({x, y})
                           ? 0
                           : std::min({1.0f, depthAt({x - 1, y}) + each, depthAt({x, y - 1}) + each,
                                       depthAt({x - 1, y - 1}) + across, depthAt({x - 1, y + 1}) + across});
  for (int x = size.x; x--;)
    for (int y = size.y; y--;)
      depths[{x, y}] = std::min({depths[{x, y}], depthAt({x + 1, y}) + each, depthAt({x, y + 1}) + each,
                                 depthAt({x + 1, y + 1}) + across, depthAt({x + 1, y - 1}) + across});
}

// The points stay where they are in the world while the map is dragged.
void Water::fit(const Rect& view) {
  step = view.h / float(pointsFor(Screen::size()).y);
  origin = {std::floor(view.x / step) * step, std::floor(view.y / step) * step};
  // A view of 320 points takes 20 squares and 2 more: the division drops the rest, and the origin
  // starts a little left of the view and below it.
  const Cell squares{int(view.w / step) / side + 2, int(view.h / step) / side + 2};
  if (sea.size() != squares) {
    sea = Grid<char>(squares);
    corners = Grid<Corner>(squares + Cell{1, 1});
    picture = Texture::blank(squares.x * side, squares.y * side);
  }
}

Vec2 Water::placeOf(Cell square) const {
  return origin + Vec2{float(square.x), float(square.y)} * (step * side);
}

bool Water::hasSea(Cell square) const {
  const Vec2 low = placeOf(square), high = placeOf(square + Cell{1, 1});
  const Cell map = depths.size() + Cell{1, 1};
  const Vec2 left = cellsAt({low.x, high.y}, map), right = cellsAt({high.x, low.y}, map);
  const Vec2 bottom = cellsAt(low, map), top = cellsAt(high, map);
  // The square's four corners give the outermost cells in each direction. Rounding outwards takes
  // in all the depths that cornerAt may blend, so no square with a wet edge is left out.
  for (int x = int(std::floor(left.x)); x <= int(std::ceil(right.x)); ++x)
    for (int y = int(std::floor(bottom.y)); y <= int(std::ceil(top.y)); ++y)
      if (depthAt({x, y}) > 0) return true;
  return false;
}

Water::Corner Water::cornerAt(Vec2 place) const {
  const Vec2 cells = cellsAt(place, depths.size() + Cell{1, 1});
  const Cell cell{int(std::floor(cells.x)), int(std::floor(cells.y))};
  const float right = cells.x - float(cell.x), up = cells.y - float(cell.y);
  const float depth = std::lerp(std::lerp(depthAt(cell), depthAt(cell + Cell{1, 0}), right),
                                std::lerp(depthAt(cell + Cell{0, 1}), depthAt(cell + Cell{1, 1}), right), up);
  // Gusts wander over the sea: some of it is always calmer than the rest.
  const float time = float(Time::now);
  const float gust = std::sin(place.x * 0.23f - time * 0.17f) * std::sin(place.y * 0.41f + time * 0.13f);
  // The gust lies between -1 and 1, so the strength is 0.55 to 1.15 times the depth and the waves
  // die away at the shore.
  return {depth, depth * (0.85f + 0.3f * gust)};
}

// --- Light ---

// A row of the waves as they lie under a row of the grid. Places are in 1/65536 of the points between which
// it is read, so that they begin anew by themselves.
struct Water::Swell {
  std::vector<WaveSpectrum::Point> row;
  uint32_t step = 0, start = 0;

  void take(const std::vector<WaveSpectrum::Point>& points, int count, Vec2 place, float way) {
    // Going through int64_t lets places below zero wrap as well: -0.25 in a row of 64 becomes
    // point 63 and three quarters. This needs a count that is a power of two, since the masks
    // below cut off the higher bits.
    const auto fine = [](float at) { return uint32_t(int64_t(at * 65536)); };
    const uint32_t y = fine(place.y);
    const float up = float(y & 65535) / 65536;
    const auto* low = &points[(y >> 16 & uint32_t(count - 1)) * uint32_t(count)];
    const auto* high = &points[(((y >> 16) + 1) & uint32_t(count - 1)) * uint32_t(count)];
    row.resize(size_t(count) + 1);
    for (int i = 0; i < count; ++i)
      row[size_t(i)] = {low[i].lean + (high[i].lean - low[i].lean) * up,
                        low[i].height + (high[i].height - low[i].height) * up};
    // The first point is repeated at the end so that `at` can read the next one without wrapping.
    row.back() = row.front();
    start = fine(place.x);
    step = fine(way);
  }
  WaveSpectrum::Point at(uint32_t point) const {
    const uint32_t place = start + point * step;
    const size_t cell = place >> 16 & (row.size() - 2);
    const float right = float(place & 65535) / 65536;
    const auto &a = row[cell], &b = row[cell + 1];
    return {a.lean + (b.lean - a.lean) * right, a.height + (b.height - a.height) * right};
  }
};

void Water::light(Pixels& pixels) {
  const auto& points = waves->at(Time::now);
  const float perUnit = float(waves->N) / waves->L;
  constexpr float smaller = 2.3f;  // the same waves once more, so that they don't seem to repeat themselves
  Swell coarse, fine;
  for (int y = 0; y < sea.size().y * side; ++y) {
    const Vec2 place = (origin + Vec2{0.5f, float(y) + 0.5f} * step) * toGround * perUnit;
    coarse.take(points, waves->N, place, step * perUnit);
    fine.take(points, waves->N, place * smaller, step * perUnit * smaller);
    for (int x = 0; x < sea.size().x; ++x)
      if (sea[{x, y / side}])
        lightRow(&pixels.at(x * side, pixels.height - 1 - y), {x, y / side}, y % side, coarse, fine);
  }
}

void Water::lightRow(uint32_t* pixels, Cell square, int row, const Swell& coarse, const Swell& fine) const {
  const float up = (float(row) + 0.5f) / side;
  // All four corners have been filled by draw, which does so for each square that has sea.
  const auto between = [&](Cell low) {
    const Corner &a = corners[low], &b = corners[low + Cell{0, 1}];
    return Corner{a.depth + (b.depth - a.depth) * up, a.strength + (b.strength - a.strength) * up};
  };
  const Corner left = between(square), right = between(square + Cell{1, 0});
  const uint64_t white = Lanes::spread(0xfffffdf8u);
  const bool rings = waterCamera->moves();
  const float edge = std::clamp(0.075f / step, 0.6f, 1.6f);  // of the foam: from afar it would be jagged
  for (int i = 0; i < side; ++i) {
    const float along = (float(i) + 0.5f) / side;
    const float depth = left.depth + (right.depth - left.depth) * along;
    const float strength = left.strength + (right.strength - left.strength) * along;
    const uint32_t point = uint32_t(square.x * side + i);
    const auto large = coarse.at(point), small = fine.at(point);
    float lean = (large.lean + 0.3f * small.lean) * strength;
    const float height = (large.height + 0.35f * small.height) * strength;
    if (rings)
      lean += 20 * waterCamera->lean((placeOf(square) + Vec2{float(i) + 0.5f, float(row) + 0.5f} * step) *
                                     toGround);
    const size_t tone = size_t(std::clamp(127.5f + lean * 40, 0.0f, 255.0f));
    // With an edge of 1.6, foam starts at a height of 1.35 and is full at 1.975; with 0.6 it
    // starts at 1.1 and spreads up to about 2.77. The lean keeps it to one side of the waves.
    const float foam =
        std::clamp((height - 0.95f - edge / 4) * edge, 0.0f, 1.0f) * std::clamp(lean + 0.5f, 0.0f, 0.9f);
    const uint64_t color = Lanes::mix(shallowTones[tone], deepTones[tone], uint32_t(depth * 256));
    pixels[i] = Lanes::pack(Lanes::mix(color, white, uint32_t(foam * 256)));
  }
}

void Water::draw(Painter& painter) {
  if (!UTerrainManager::instance) return;
  // The depths and the grid must both be ready before the loop, which asks each square for its
  // sea; light in turn reads the squares and corners that the loop has filled.
  measure();
  fit(painter.visible());
  vertices.clear();
  triangles.clear();
  const Vec2 part{1 / float(sea.size().x), 1 / float(sea.size().y)};
  for (int x = 0; x < sea.size().x; ++x)
    for (int y = 0; y < sea.size().y; ++y) {
      if (!(sea[{x, y}] = hasSea({x, y}))) continue;
      // 16 bits are enough: a view of 320 by 180 points has 22 by 13 squares, at most 1144
      // vertices.
      const uint16_t first = uint16_t(vertices.size());
      for (const Cell corner : {Cell{x, y}, {x + 1, y}, {x + 1, y + 1}, {x, y + 1}}) {
        corners[corner] = cornerAt(placeOf(corner));
        vertices.push_back({placeOf(corner), {float(corner.x) * part.x, 1 - float(corner.y) * part.y}, {}});
      }
      for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(uint16_t(first + corner));
    }
  // With only land in view, the picture is neither computed nor replaced.
  if (vertices.empty()) return;
  Pixels pixels(picture->width(), picture->height());
  light(pixels);
  picture->replace(std::move(pixels));
  painter.triangles({}, picture, vertices, triangles);
}
