#pragma once

#include "engine/object.h"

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
  Vec2 toScreen(Vec3 world) const;
  Vec3 toWorld(Vec2 screen) const;
  Rect visible() const;  // in the world

  static void members(Class&);
};

// The interface: objects below it have a box, and one unit is a pixel of a 1920 x 1080 screen. Drawn over the
// world, after its children of lower `order`. Its own box is the whole screen, its origin the middle.
class Canvas : public Component {
 public:
  int order = 0;
  Vec2 fromScreen(Vec2 screen) const;  // a screen point in this canvas' world
  Vec2 toScreen(Vec2 place) const;
  static float scale();  // screen pixels in one interface unit

  static void members(Class&);
};

// The size of the screen in pixels.
struct Screen {
  static Vec2 size();
  static void resize(Vec2 pixels);  // the window tells; without one it is up to the caller
};
