#pragma once

#include "engine/object.h"

// The part of the map that the player gets to see.
class CameraBoundScript : public Component {
 public:
  static Ref<CameraBoundScript> instance;

  Rect Bound;  // from the object, in its own units; x and y move its middle

  Vec2 CameraClampTopLeftPosition() const;  // in the world
  Vec2 CameraClampBottomRightPosition() const;
  // The nearest place to this one from which a camera sees nothing beyond. What is too large for the bounds
  // keeps to the bottom right.
  Vec2 clamp(Vec2 place, Vec2 halfView) const;

  void created() override;
  static void members(Class&);

 private:
  Vec2 corner(float side) const;
};
