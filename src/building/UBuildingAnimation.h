#pragma once

#include "engine/object.h"

enum class AnimationType { Up, Down, Slect, SlectLoop, None };

// Lets a building's picture swing when it is tapped, lifted and put down.
class UBuildingAnimation : public Component {
 public:
  void PlayAnimation(AnimationType type);
  void UpEnd();

  static void members(Class&);
};
