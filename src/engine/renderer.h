#pragma once

#include <memory>
#include <span>

#include "engine/vec.h"

class Texture;
struct SDL_Window;

// A corner of a triangle in pixels of the target from the top left, laid out as SDL_Vertex.
struct Corner {
  Vec2 at;
  uint32_t color = 0;  // as in Pixels
  Vec2 uv;
};

// Fills triangles: on the graphics side, or by itself.
class Renderer {
 public:
  virtual ~Renderer() = default;
  // Starts a picture: in a texture, which is transparent then, or on the screen, which is black.
  virtual void begin(const std::shared_ptr<Texture>& target) = 0;
  virtual void draw(const std::shared_ptr<Texture>& texture, int level, std::span<const Corner> corners,
                    std::span<const int> indices) = 0;
  virtual void end() = 0;  // shows the screen
  // Brings a picture to where it is drawn, which takes as long as drawing many; false where it is there.
  virtual bool prepare(const std::shared_ptr<Texture>&, int) { return false; }
};

// None where the machine has no graphics chip for the window, unless one that is emulated will do.
std::unique_ptr<Renderer> graphicsRenderer(SDL_Window* window, bool evenEmulated = false);
// On the processor; without a window it can draw into textures only.
std::unique_ptr<Renderer> softwareRenderer(SDL_Window* window = nullptr);
