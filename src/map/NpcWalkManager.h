#pragma once

#include "engine/enum.h"
#include "engine/figure.h"

ENUM(FSMType, idle, UpRight, UpLeft, DownRight, DownLeft)

// A walker on the map who goes where the keys W, A, S and D send him.
class NpcWalkManager : public Component {
 public:
  float speed = 1.5f;  // world units a second

  void blink();

  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Ref<Figure> walker;
  FSMType type = FSMType::idle;
};
