#pragma once

#include "engine/image.h"

// A picture that is touched only within the polygon that lies on it.
class CustomImage : public Image {
 public:
  bool IsRaycastLocationValid(Vec2 place) override;
  static void members(Class&);
};
