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
      if (pixels.width != width || pixels.height != height || pixels.all.empty())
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
    screen = into || !window ? nullptr : SDL_GetWindowSurface(window);
    fill();
    steps.clear();
    firstSeen = 0;
    corners.clear();
    indices.clear();
    if (into) into->replace(std::move(pixels));
    if (screen) SDL_UpdateWindowSurface(window);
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
      for (int top; (top = next.fetch_add(rows)) < pixels.height;) {
        const int bottom = std::min(top + rows, pixels.height);
        for (const Step& step : std::span(steps).subspan(firstSeen))
          rasterise(pixels, top, bottom,
                    {step.pixels,
                     {&corners[step.corner], step.cornerCount},
                     {&indices[step.index], step.indexCount}});
        if (screen) show(top, bottom);
      }
    };
    const int threads = std::min<int>(int(std::thread::hardware_concurrency()), pixels.height / rows);
    std::vector<std::jthread> helpers;
    for (int i = 1; i < threads; ++i) helpers.emplace_back(work);
    work();
  }

  // Windows have their own order of the colours.
  void show(int top, int bottom) {
    const int width = std::min(pixels.width, screen->w);
    for (int y = top; y < std::min(bottom, screen->h); ++y) {
      const uint32_t* from = &pixels.all[size_t(y) * pixels.width];
      void* to = static_cast<char*>(screen->pixels) + size_t(y) * screen->pitch;
      if (screen->format->format == SDL_PIXELFORMAT_RGB888 ||
          screen->format->format == SDL_PIXELFORMAT_ARGB8888)
        std::transform(from, from + width, static_cast<uint32_t*>(to), [](uint32_t color) {
          return (color & 0xff00ff00u) | (color >> 16 & 0xffu) | (color & 0xffu) << 16;
        });
      else
        SDL_ConvertPixels(width, 1, SDL_PIXELFORMAT_RGBA32, from, pixels.width * 4, screen->format->format,
                          to, screen->pitch);
    }
  }

  SDL_Window* window;
  SDL_Surface* screen = nullptr;  // what the window shows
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
