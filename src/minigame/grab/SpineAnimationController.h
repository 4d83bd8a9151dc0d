#pragma once

#include "engine/object.h"

class Figure;

// The character beside the winch.
class SpineAnimationController : public Component {
 public:
  Ref<Figure> skeletonAnimation;  // the one on the same object unless set
  std::string born, idle;         // while the claw is out, and while it swings
  bool loop = true;

  void ChangeAnimation(std::string animationName, bool loop);

  void frame(float) override;
  static void members(Class&);
};
