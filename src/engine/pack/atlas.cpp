/*
 * Packs sprites into PNG pages and writes a JSON text that says where each one lies. Each sprite
 * has a key, and the joined keys stand for the whole atlas in the cache; drawing and packing are
 * handed to the cache as functions. Pages settles the spots in its constructor and copies the
 * pixels in draw(), after which describe() puts picture and spot together.
 */
#include "engine/pack/atlas.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <numeric>

#include "engine/log.h"
#include "engine/pack/spriteList.h"

namespace fs = std::filesystem;

namespace {

constexpr int gap = 4;  // between sprites, so that none bleeds into its neighbour when shown small
constexpr int widest = 2048;

struct Spot {
  size_t page = 0;
  int x = 0, y = 0;
};

// Puts pictures side by side in rows, the highest first.
class Pages {
 public:
  explicit Pages(const std::vector<Picture>& pictures) : pictures(pictures), spots(pictures.size()) {
    std::vector<size_t> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    // Stable, so pictures of equal height keep the order of the list and the same input gives the
    // same pages.
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
      return pictures[a].pixels.height > pictures[b].pixels.height;
    });
    chooseWidth();
    for (size_t i : order) place(i);
  }

  const Spot& spot(size_t picture) const { return spots[picture]; }

  std::vector<std::string> draw() const {
    std::vector<Pixels> pages;
    for (int height : heights) pages.emplace_back(width, height);
    for (size_t i = 0; i < pictures.size(); ++i) {
      const Pixels& from = pictures[i].pixels;
      for (int y = 0; y < from.height; ++y)
        std::copy_n(&from.all[size_t(y) * from.width], from.width,
                    &pages[spots[i].page].at(spots[i].x, spots[i].y + y));
    }
    std::vector<std::string> drawn(pages.size());
    // Each call writes to its own element, so no lock is needed.
    inParallel(pages.size(), [&](size_t i) { drawn[i] = pages[i].png(); });
    return drawn;
  }

 private:
  void chooseWidth() {
    double area = 0;
    int needed = 64;
    for (const Picture& picture : pictures) {
      area += double(picture.pixels.width + gap) * (picture.pixels.height + gap);
      needed = std::max(needed, picture.pixels.width + 2 * gap);
    }
    // Aims at a roughly square page with 5% to spare: 100 sprites of 60 by 60 take 64 by 64 each,
    // the root of the area is 640, and the width becomes 672. A picture too wide for the limit
    // widens the pages beyond it.
    width = std::max(needed, std::min(widest, int(std::sqrt(area) * 1.05)));
  }

  // On a page 116 wide, three sprites of 60 by 60 lie below each other at y 4, 68 and 132, and the
  // page becomes 196 high.
  void place(size_t i) {
    const Pixels& pixels = pictures[i].pixels;
    if (x + pixels.width + gap > width) x = gap, y += rowHeight + gap, rowHeight = 0;
    // A picture that is too high for a page still goes into the top row, where y is the gap, and
    // the page grows with it; otherwise it would ask for new pages in vain.
    if (heights.empty() || (y + pixels.height + gap > widest && y > gap)) {
      heights.push_back(0);
      x = y = gap;
      rowHeight = 0;
    }
    spots[i] = {heights.size() - 1, x, y};
    x += pixels.width + gap;
    rowHeight = std::max(rowHeight, pixels.height);
    heights.back() = std::max(heights.back(), y + pixels.height + gap);
  }

  // Not a copy: the pictures must live as long as this object.
  const std::vector<Picture>& pictures;
  std::vector<Spot> spots;
  std::vector<int> heights;
  int width = 0, x = gap, y = gap, rowHeight = 0;
};

// The ground, roads and floors fill only half of their rectangle: the diamond between the middles of its
// sides. It goes along as the sprite's outline, so that what is transparent needn't be drawn.
std::vector<Vec2> diamondAround(const Picture& picture) {
  const int width = picture.pixels.width, height = picture.pixels.height;
  // Six pixels as a part of the longer side, so 0.03 for a picture of 200 by 100.
  const float softEdge = 1.5f * gap / float(std::max(width, height));
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // How far the pixel's middle is from the picture's, as a part of half the width; inside the
      // diamond both parts together are at most 1.
      const float across = std::abs(2 * float(x) + 1 - float(width)) / float(width);
      const float down = std::abs(2 * float(y) + 1 - float(height)) / float(height);
      // One visible pixel outside is enough to do without an outline.
      if (across + down > 1 + softEdge && picture.pixels.at(x, y) >> 24) return {};
    }
  std::vector<Vec2> corners;
  // The corners go out by half the soft edge, 3 pixels of 200, which is less than the gap to the
  // neighbour.
  for (const Vec2 way : {Vec2{-1, 0}, {0, 1}, {1, 0}, {0, -1}})
    corners.push_back((Vec2{0.5f, 0.5f} + way * (0.5f + softEdge / 2) - picture.pivot) * picture.show);
  return corners;
}

nlohmann::json describe(const Picture& picture, const Spot& spot) {
  nlohmann::json about{{"page", spot.page},
                       {"area", {spot.x, spot.y, picture.pixels.width, picture.pixels.height}},
                       {"size", {picture.show.x, picture.show.y}}};
  if (picture.pivot != Vec2{0.5f, 0.5f}) about["pivot"] = {picture.pivot.x, picture.pivot.y};
  if (!picture.border.empty()) about["border"] = picture.border;
  // Without corners the loop doesn't run, and no "outline" is written.
  for (const Vec2 corner : diamondAround(picture)) about["outline"].push_back({corner.x, corner.y});
  return about;
}

}  // namespace

PackedAtlas packAtlas(const Path& file, const Path& parts, const PackCache& cache) {
  const Path folder = Path(file).replace_extension();
  const PictureMaker maker(cache, parts, folder);
  const std::vector<SpriteText> sprites = listSprites(file, parts.parent_path());

  auto trying = [&](const SpriteText& sprite, auto call) {
    try {
      return call();
    } catch (const std::exception& problem) {
      throw std::runtime_error(
          str(file.string(), ":", sprite.line, ": ", sprite.names[0], ": ", problem.what()));
    }
  };
  std::vector<std::string> keys;
  for (const SpriteText& sprite : sprites) keys.push_back(trying(sprite, [&] { return maker.key(sprite); }));

  // A changed key or another order of the sprites gives another key for the atlas.
  const std::string all = std::accumulate(keys.begin(), keys.end(), std::string("atlas"));
  auto made = cache.get(all, [&] {
    std::vector<Picture> pictures(sprites.size());
    inParallel(sprites.size(), [&](size_t i) {
      trying(sprites[i], [&] {
        // Kept for each sprite as well, so a new atlas can take over the sprites whose keys are
        // the same.
        const auto drawn = cache.get(keys[i], [&] { return maker.make(sprites[i]).parts(); });
        pictures[i] = Picture::from(drawn);
      });
    });
    const Pages pages(pictures);
    PackCache::Parts packed = pages.draw();
    nlohmann::json about{{"pages", packed.size()}, {"sprites", nlohmann::json::object()}};
    for (size_t i = 0; i < sprites.size(); ++i)
      for (const std::string& name : sprites[i].names)
        about["sprites"][name] = describe(pictures[i], pages.spot(i));
    // The text goes last, behind the pages, and is taken off the end again below.
    packed.push_back(about.dump());
    return packed;
  });
  PackedAtlas atlas{made.back(), {}};
  made.pop_back();
  atlas.pages = std::move(made);
  return atlas;
}
