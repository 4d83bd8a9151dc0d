#pragma once

#include "engine/animation.h"
#include "engine/object.h"

enum class AnimationType { Up, Down, Slect, SlectLoop, None };

// Lets a building's picture swing when it is tapped, lifted and put down.
class UBuildingAnimation : public Component {
 public:
  void PlayAnimation(AnimationType type);
  void UpEnd();  // the lift is over

  static void members(Class&);

 private:
  void play(const char* clip);
  void rest();
};
