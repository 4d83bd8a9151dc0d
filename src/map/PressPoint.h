#pragma once

#include "engine/object.h"
#include "map/TouchPlus.h"

class UBuilding;

// Helps fingers that land beside a small building: it is pressed all the same.
class PressPoint : public Component {
 public:
  float radius = 0.4f;  // world units

  void show(Vec3 pos);
  void checkEvent();
  void onPointerDown(const TouchPlus& touch);
  void onPointerUp(const TouchPlus& touch);

  void started() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  void release();

  Ref<UBuilding> target;  // pressed now
  bool touched = false;
};
