#pragma once

#include "engine/visual.h"

// The sea lives: waves glitter here and there, and rings spread where it is touched. Only what is on the
// screen is drawn, and nothing is kept for it.
class Water : public WorldVisual {
 public:
  static Ref<Water> sInstance;

  Sprite wave, ring;
  Rect area;  // of the world, in which there may be water

  void ripple(Vec2 place);
  static bool wet(Vec2 place);  // whether there is water at a place in the world

  void draw(Painter& painter) override;
  Rect bounds() const override { return area; }
  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  struct Ripple {
    Vec2 place;
    float age = 0;
  };
  std::vector<Ripple> ripples;
};
