#include <SDL.h>

#include <atomic>
#include <bit>
#include <stdexcept>
#include <string_view>
#include <thread>

#include "engine/crew.h"
#include "engine/log.h"
#include "engine/rasteriser.h"
#include "engine/texture.h"

namespace {

constexpr uint32_t black = 0xff000000u;

// Whether two triangles, one behind the other, are a rectangle in full colour over the whole picture.
bool coverAll(std::span<const Corner> corners, const int* indices, int width, int height) {
  unsigned missing[2] = {};  // which of the picture's corners a triangle doesn't reach, one bit for each axis
  for (unsigned& corner : missing) {
    unsigned reached = 0;
    for (int i = 0; i < 3; ++i) {
      const auto& [at, color, uv] = corners[size_t(*indices++)];
      const bool right = at.x >= float(width), low = at.y >= float(height);
      if (color >> 24 < 255 || (!right && at.x > 0) || (!low && at.y > 0)) return false;
      reached |= 1u << (right + 2 * low);
    }
    if (std::popcount(reached) != 3) return false;
    corner = unsigned(std::countr_one(reached));
  }
  return (missing[0] ^ missing[1]) == 3;  // they face each other
}

// Windows have their own order of the colours.
void show(const Stripe& stripe, SDL_Surface& screen) {
  char* to = static_cast<char*>(screen.pixels) + size_t(stripe.top) * size_t(screen.pitch);
  const uint32_t format = screen.format->format;
  if (format != SDL_PIXELFORMAT_RGB888 && format != SDL_PIXELFORMAT_ARGB8888)
    return void(SDL_ConvertPixels(stripe.width, stripe.bottom - stripe.top, SDL_PIXELFORMAT_RGBA32,
                                  stripe.pixels, stripe.width * 4, format, to, screen.pitch));
  for (int y = stripe.top; y < stripe.bottom; ++y, to += screen.pitch)
    std::transform(stripe.row(y), stripe.row(y + 1), reinterpret_cast<uint32_t*>(to), [](uint32_t color) {
      return (color & 0xff00ff00u) | (color >> 16 & 0xffu) | (color & 0xffu) << 16;
    });
}

// Collects a whole picture first; then several threads fill it, each some of its rows.
class SoftwareRenderer : public Renderer {
 public:
  explicit SoftwareRenderer(SDL_Window* window) : window(window) {}

  void begin(const std::shared_ptr<Texture>& target) override {
    into = target;
    screen = into || !window ? nullptr : SDL_GetWindowSurface(window);
    width = into ? into->width() : screen ? screen->w : 0;
    height = into ? into->height() : screen ? screen->h : 0;
  }

  void draw(const std::shared_ptr<Texture>& texture, int level, std::span<const Corner> corners,
            std::span<const int> indices) override {
    steps.push_back({texture, texture ? &texture->pixels(level) : nullptr, this->corners.size(),
                     corners.size(), this->indices.size(), indices.size()});
    this->corners.insert(this->corners.end(), corners.begin(), corners.end());
    this->indices.insert(this->indices.end(), indices.begin(), indices.end());
    for (size_t i = 0; !texture && i + 6 <= indices.size(); i += 6)
      if (coverAll(corners, &indices[i], width, height)) steps.erase(steps.begin(), steps.end() - 1);
  }

  bool prepare(const std::shared_ptr<Texture>& texture, int level) override {
    return !texture->made(level) && !texture->pixels(level).all.empty();
  }

  void end() override {
    if (into) {
      Pixels picture(width, height);
      inStripes([&](int top, int bottom) { fill({&picture.at(0, top), width, top, bottom}); });
      into->replace(std::move(picture));
    } else if (screen) {
      inStripes([&](int top, int bottom) {
        std::vector<uint32_t> pixels(size_t(width) * size_t(bottom - top), black);
        const Stripe stripe{pixels.data(), width, top, bottom};
        fill(stripe);
        show(stripe, *screen);
      });
      SDL_UpdateWindowSurface(window);
    }
    steps.clear();
    corners.clear();
    indices.clear();
    into = nullptr;
  }

 private:
  struct Step {
    std::shared_ptr<Texture> texture;
    const Pixels* pixels;
    size_t corner, cornerCount, index, indexCount;
  };

  // Each thread takes the next rows that nobody has taken yet.
  template <class Work>
  void inStripes(Work work) {
    constexpr int rows = 24, worthAThread = 64;
    std::atomic<int> next = 0;
    crew.share(std::min(processors, height / worthAThread) - 1, [&] {
      for (int top; (top = next.fetch_add(rows)) < height;) work(top, std::min(top + rows, height));
    });
  }

  void fill(const Stripe& stripe) const {
    for (const Step& step : steps)
      rasterise(
          stripe,
          {step.pixels, {&corners[step.corner], step.cornerCount}, {&indices[step.index], step.indexCount}});
  }

  SDL_Window* window;
  SDL_Surface* screen = nullptr;  // what the window shows
  std::shared_ptr<Texture> into;
  int width = 0, height = 0;
  std::vector<Step> steps;
  std::vector<Corner> corners;
  std::vector<int> indices;
  const int processors = int(std::thread::hardware_concurrency());
  Crew crew;
};

// Whether SDL can put a finished picture straight into a window. On others it needs the graphics driver.
bool takesPictures(std::string_view screen) {
  return screen != "wayland" && screen != "KMSDRM";
}

}  // namespace

std::unique_ptr<Renderer> softwareRenderer(SDL_Window* window) {
  if (window && takesPictures(SDL_GetCurrentVideoDriver()))
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  if (window && !SDL_GetWindowSurface(window))
    throw std::runtime_error(str("the window can't show a picture. ", SDL_GetError()));
  return std::make_unique<SoftwareRenderer>(window);
}
