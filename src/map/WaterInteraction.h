#pragma once

#include "engine/object.h"

struct TouchPlus;

// What a finger does to the sea: it leaves a trail of rings, and it can take a small boat for a trip.
class WaterInteraction : public Component {
 public:
  Bound<SceneObject> dragTarget;  // the boat
  float swipeSize = 0.35f;        // of what a finger presses, world units

  void started() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  void pressed(const TouchPlus& touch);
  void sail(Vec2 to);

  bool isBeginDrag = false;
  Vec2 Offset;  // from the boat to where it was taken hold of
};
