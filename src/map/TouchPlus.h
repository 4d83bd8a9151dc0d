#pragma once

#include <array>

#include "engine/pointer.h"

// A touch of the map, with what it has done so far.
struct TouchPlus {
  Touch touchRaw;
  float lifeTime = 0;                      // seconds
  Vec2 initialTouchPos;                    // on the screen
  Vec3 initialPosOnGround;                 // the cell, as (x, 0, y)
  Vec2 touchMoveVelocity;                  // pixels in a second, when a long drag ended
  float touchTravelDist = 0;               // pixels, along the way
  bool isValid = false;                    // still on the screen
  std::array<Vec2, 3> lastTouchMovements;  // newest first

  void ResetTouchInfo();
  void EnqueueNewTouchMovements(Vec2 mov);
  Vec2 CalcMoveVelocity();

  static void members(Class&);
};
