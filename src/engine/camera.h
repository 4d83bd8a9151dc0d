#pragma once

#include "engine/visual.h"

class Texture;

// Looks at the world straight along the z axis. Screen points are pixels from the bottom left.
class Camera : public Component {
 public:
  float halfHeight = 5.4f;  // of the visible part, in world units
  Color background{0.48f, 0.8f, 0.91f, 1};
  int order = 0;                    // cameras draw from low to high
  std::vector<std::string> layers;  // object layers that it shows; empty shows all
  std::shared_ptr<Texture> target;  // draws into a texture instead of the screen
  Vec2 viewMin, viewMax{1, 1};      // the part of the screen or texture that it fills

  static Ref<Camera> main();  // the active camera with the lowest order that draws to the screen
  static const std::vector<Ref<Camera>>& all();  // the active ones, in drawing order
  // For a camera with a target, screen points are pixels of the target.
  Vec2 toScreen(Vec3 world) const;
  Vec3 toWorld(Vec2 screen) const;
  Rect visible() const;     // in the world
  Affine toPixels() const;  // from the world to screen points
  Rect view() const;        // the part that it fills, in pixels from the bottom left
  uint64_t layerBits() const;

  void shown() override;
  void hidden() override;

  static void members(Class&);
};

// The interface: objects below it have a box, and one unit is a pixel of a 1920 x 1080 screen. Drawn over the
// world, after canvases of lower `order`. Its own box is the whole screen, its origin the middle.
class Canvas : public Component {
 public:
  static constexpr unsigned marks = hDrawsTree;

  int order = 0;
  Vec2 fromScreen(Vec2 screen) const;  // a screen point in this canvas' world
  Vec2 toScreen(Vec2 place) const;
  static float scale();                          // screen pixels in one interface unit
  static const std::vector<Ref<Canvas>>& all();  // the active ones, in drawing order
  Affine toPixels() const;                       // from the canvas' world to screen points

  void created() override { fit(); }
  void shown() override;
  void hidden() override;
  void fit();  // to the size of the screen

  static void members(Class&);
};

// Interface objects at a place in the world, such as a name over a building. One unit is a world unit, so the
// object is mostly scaled to 0.01.
class WorldCanvas : public WorldVisual {
 public:
  static constexpr unsigned marks = WorldVisual::marks | hDrawsTree;

  static const std::vector<Ref<WorldCanvas>>& all();  // the active ones, in tree order

  void draw(Painter& painter) override;
  Rect bounds() const override;
  void shown() override;
  void hidden() override;

  static void members(Class&);
};

// The size of the screen in pixels.
struct Screen {
  static Vec2 size();
  static void resize(Vec2 pixels);  // the window tells; without one it is up to the caller
};
