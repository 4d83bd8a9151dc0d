#include <SDL.h>

#include <atomic>
#include <bit>
#include <thread>

#include "engine/rasteriser.h"
#include "engine/texture.h"

namespace {

// Whether two triangles, one behind the other, are a rectangle in full colour over the whole picture.
bool coverAll(std::span<const Corner> corners, const int* indices, const Pixels& picture) {
  unsigned missing[2] = {};  // which of the picture's corners a triangle doesn't reach, one bit for each axis
  for (unsigned& corner : missing) {
    unsigned reached = 0;
    for (int i = 0; i < 3; ++i) {
      const auto& [at, color, uv] = corners[size_t(*indices++)];
      const bool right = at.x >= float(picture.width), low = at.y >= float(picture.height);
      if (color >> 24 < 255 || (!right && at.x > 0) || (!low && at.y > 0)) return false;
      reached |= 1u << (right + 2 * low);
    }
    if (std::popcount(reached) != 3) return false;
    corner = unsigned(std::countr_one(reached));
  }
  return (missing[0] ^ missing[1]) == 3;  // they face each other
}

// Collects a whole picture first; then several threads fill it, each some of its rows.
class SoftwareRenderer : public Renderer {
 public:
  explicit SoftwareRenderer(SDL_Window* window) : window(window) {}

  void begin(const std::shared_ptr<Texture>& target) override {
    if (target) {
      pixels = Pixels(target->width(), target->height());
    } else {
      int width = 0, height = 0;
      SDL_GetWindowSize(window, &width, &height);
      pixels = Pixels(width, height);
      std::fill(pixels.all.begin(), pixels.all.end(), 0xff000000u);
    }
    into = target;
  }

  void draw(const std::shared_ptr<Texture>& texture, int level, std::span<const Corner> corners,
            std::span<const int> indices) override {
    steps.push_back({texture, texture ? &texture->pixels(level) : nullptr, this->corners.size(),
                     corners.size(), this->indices.size(), indices.size()});
    this->corners.insert(this->corners.end(), corners.begin(), corners.end());
    this->indices.insert(this->indices.end(), indices.begin(), indices.end());
    for (size_t i = 0; !texture && i + 6 <= indices.size(); i += 6)
      if (coverAll(corners, &indices[i], pixels)) firstSeen = steps.size() - 1;
  }

  bool prepare(const std::shared_ptr<Texture>& texture, int level) override {
    return !texture->made(level) && !texture->pixels(level).all.empty();
  }

  void end() override {
    fill();
    steps.clear();
    firstSeen = 0;
    corners.clear();
    indices.clear();
    if (into)
      into->replace(std::move(pixels));
    else
      showInWindow();
    into = nullptr;
  }

 private:
  struct Step {
    std::shared_ptr<Texture> texture;
    const Pixels* pixels;
    size_t corner, cornerCount, index, indexCount;
  };

  void fill() {
    constexpr int rows = 64;
    std::atomic<int> next = 0;
    auto work = [&] {
      for (int top; (top = next.fetch_add(rows)) < pixels.height;)
        for (const Step& step : std::span(steps).subspan(firstSeen))
          rasterise(pixels, top, std::min(top + rows, pixels.height),
                    {step.pixels,
                     {&corners[step.corner], step.cornerCount},
                     {&indices[step.index], step.indexCount}});
    };
    const int threads = std::min<int>(int(std::thread::hardware_concurrency()), pixels.height / rows);
    std::vector<std::jthread> helpers;
    for (int i = 1; i < threads; ++i) helpers.emplace_back(work);
    work();
  }

  void showInWindow() {
    SDL_Surface* from = SDL_CreateRGBSurfaceWithFormatFrom(pixels.all.data(), pixels.width, pixels.height, 32,
                                                           pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_Surface* screen = SDL_GetWindowSurface(window);
    if (from && screen) {
      SDL_SetSurfaceBlendMode(from, SDL_BLENDMODE_NONE);
      SDL_BlitSurface(from, nullptr, screen, nullptr);
      SDL_UpdateWindowSurface(window);
    }
    SDL_FreeSurface(from);
  }

  SDL_Window* window;
  std::shared_ptr<Texture> into;
  Pixels pixels;
  std::vector<Step> steps;
  size_t firstSeen = 0;  // what was drawn before it is hidden
  std::vector<Corner> corners;
  std::vector<int> indices;
};

}  // namespace

std::unique_ptr<Renderer> softwareRenderer(SDL_Window* window) {
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");  // the finished picture goes straight into the window
  return std::make_unique<SoftwareRenderer>(window);
}
