/*
 * Draws textured triangles with SDL's accelerated renderer, into the window or into a texture.
 * begin() chooses and clears the target, draw() adds to it, and end() shows the window or gives
 * the texture a way to read its pixels back. Textures reach the device when they are first needed,
 * and later only their changed part is sent. graphicsRenderer() answers null when no suitable
 * device is found.
 */
#include <SDL.h>
#include <SDL_opengl.h>

#include <string_view>
#include <utility>

#include "engine/log.h"
#include "engine/renderer.h"
#include "engine/texture.h"

namespace {

using Device = std::shared_ptr<SDL_Renderer>;

class GraphicsRenderer : public Renderer {
 public:
  explicit GraphicsRenderer(Device made) : device(std::move(made)) {
    // Colours come multiplied by their alpha: no dark edges, and targets can be drawn like pictures.
    overlay = SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                         SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                         SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    // fetch() is static and finds the device through this; being weak, it doesn't keep the device
    // alive.
    current = device;
  }
  // Not every SDL driver can do a composed blend mode, and setting it is the way to find out.
  bool usable() const { return SDL_SetRenderDrawBlendMode(device.get(), overlay) == 0; }

  void begin(const std::shared_ptr<Texture>& target) override {
    into = target;
    SDL_SetRenderTarget(device.get(), target ? targetOf(*target) : nullptr);
    // A texture starts clear, so that it can be laid over others; the window starts in opaque
    // black.
    SDL_SetRenderDrawColor(device.get(), 0, 0, 0, target ? 0 : 255);
    SDL_RenderClear(device.get());
    SDL_SetRenderDrawBlendMode(device.get(), overlay);
  }

  void draw(const std::shared_ptr<Texture>& texture, int level, std::span<const Corner> corners,
            std::span<const int> indices) override {
    // Position, colour and uv lie together in each Corner, so SDL steps through all three by its
    // size. There must be at least one corner, since the first one's address is taken.
    constexpr int stride = sizeof(Corner);
    const int failed = SDL_RenderGeometryRaw(
        device.get(), texture ? pictureOf(*texture, level) : nullptr, &corners[0].at.x, stride,
        reinterpret_cast<const SDL_Color*>(&corners[0].color), stride, &corners[0].uv.x, stride,
        int(corners.size()), indices.data(), int(indices.size()), sizeof(int));
    // Said once only, else a lasting failure would fill the log at every call.
    if (failed && !std::exchange(complained, true)) Log::error("drawing failed: ", SDL_GetError());
  }

  bool prepare(const std::shared_ptr<Texture>& texture, int level) override {
    // True only when this call brought the level to the device; false when it was there already.
    return !texture->onDevice(level).handle && pictureOf(*texture, level);
  }

  void end() override {
    // Reading back from the device is slow, so end() passes on the function and reads nothing
    // itself.
    if (into)
      into->drawnInto(&fetch);
    else
      SDL_RenderPresent(device.get());
    SDL_SetRenderTarget(device.get(), nullptr);
    into = nullptr;
  }

 private:
  std::shared_ptr<void> make(SDL_TextureAccess access, int width, int height) {
    SDL_Texture* made = SDL_CreateTexture(device.get(), SDL_PIXELFORMAT_RGBA32, access, width, height);
    if (!made) throw std::runtime_error(SDL_GetError());
    SDL_SetTextureBlendMode(made, overlay);
    SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
    // The device takes its textures with it when it ends first.
    return {made, [device = std::weak_ptr(device)](SDL_Texture* texture) {
              // SDL_DestroyRenderer frees its textures as well, so destroying one afterwards would
              // free it twice.
              if (device.lock()) SDL_DestroyTexture(texture);
            }};
  }

  SDL_Texture* pictureOf(Texture& texture, int level) {
    if (level > 0) texture.pixels(level);  // brings it up to date
    Texture::OnDevice& kept = texture.onDevice(level);
    if (!kept.handle) {
      const Pixels& pixels = texture.pixels(level);
      // Marks the whole area as stale, so that the update below fills the new texture.
      kept = {make(SDL_TEXTUREACCESS_STATIC, pixels.width, pixels.height), pixels.area()};
    }
    auto* handle = static_cast<SDL_Texture*>(kept.handle.get());
    // Taking the part out also resets it, so the same pixels aren't sent again at the next draw.
    if (const PixelArea part = std::exchange(kept.stale, {}); !part.empty()) {
      const Pixels& pixels = texture.pixels(level);
      const SDL_Rect where{part.x, part.y, part.width, part.height};
      // Points at the part's first pixel while the pitch stays that of a full row: in a picture
      // 100 wide, a part at 10, 5 starts at pixel 510 and the rows are 400 bytes apart.
      SDL_UpdateTexture(handle, &where, &pixels.all[size_t(part.y) * pixels.width + part.x],
                        pixels.width * 4);
    }
    return handle;
  }

  SDL_Texture* targetOf(Texture& texture) {
    Texture::OnDevice& kept = texture.onDevice(0);
    int access = SDL_TEXTUREACCESS_STATIC;
    if (kept.handle)
      SDL_QueryTexture(static_cast<SDL_Texture*>(kept.handle.get()), nullptr, &access, nullptr, nullptr);
    // A texture that was drawn as a picture before is static, and SDL can't draw into it, so
    // another takes its place. Its content needn't be carried over because begin() clears it.
    if (access != SDL_TEXTUREACCESS_TARGET)
      kept.handle = make(SDL_TEXTUREACCESS_TARGET, texture.width(), texture.height());
    // What is drawn on the device now counts, and older pixels must not be sent over it.
    kept.stale = {};
    return static_cast<SDL_Texture*>(kept.handle.get());
  }

  static void fetch(Texture& texture, Pixels& pixels) {
    const Device device = current.lock();
    if (!device) return;
    // Reading needs the texture as the target, so the present one is remembered and put back
    // afterwards. Without a device the pixels stay as they are.
    SDL_Texture* drawing = SDL_GetRenderTarget(device.get());  // another picture may be under way
    SDL_SetRenderTarget(device.get(), static_cast<SDL_Texture*>(texture.onDevice(0).handle.get()));
    SDL_RenderReadPixels(device.get(), nullptr, SDL_PIXELFORMAT_RGBA32, pixels.all.data(), pixels.width * 4);
    SDL_SetRenderTarget(device.get(), drawing);
  }

  inline static std::weak_ptr<SDL_Renderer> current;

  Device device;
  SDL_BlendMode overlay;
  std::shared_ptr<Texture> into;
  bool complained = false;
};

// Whether the graphics driver works on the processor, where our own renderer is faster.
bool isEmulated() {
  // Needs the OpenGL context of a renderer that has been made. Without OpenGL the name stays empty
  // and the answer is false.
  const auto name = reinterpret_cast<decltype(&glGetString)>(SDL_GL_GetProcAddress("glGetString"));
  const auto* told = name ? reinterpret_cast<const char*>(name(GL_RENDERER)) : nullptr;
  const std::string_view driver = told ? told : "";
  for (const char* known : {"llvmpipe", "softpipe", "SwiftShader", "Software"})
    if (driver.find(known) != driver.npos) return true;
  return false;
}

}  // namespace

std::unique_ptr<Renderer> graphicsRenderer(SDL_Window* window, bool evenEmulated) {
  // SDL reads this when it creates the renderer, so it has to be set before.
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  const Device device(SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC),
                      [](SDL_Renderer* renderer) {
                        // A shared_ptr calls its own deleter even for null, which is what a failed
                        // creation gives.
                        if (renderer) SDL_DestroyRenderer(renderer);
                      });
  if (!device || (!evenEmulated && isEmulated())) return nullptr;
  auto renderer = std::make_unique<GraphicsRenderer>(device);
  return renderer->usable() ? std::move(renderer) : nullptr;
}
