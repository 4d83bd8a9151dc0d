#pragma once

#include "engine/object.h"

class UBuilding;

// Points at a building that has nothing to do, until the player taps it.
class RedDotTip : public Component {
 public:
  Ref<UBuilding> baseBuilding;
  Vec2 offset;  // in the world

  void init(Ref<UBuilding> building);
  void Onclick();

  void lateFrame() override;
  static void members(Class&);
};
