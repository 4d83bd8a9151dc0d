#include "map/TouchPlus.h"

#include "engine/hotfix.h"

MEMBERS(TouchPlus, void, touchRaw, lifeTime, initialTouchPos, initialPosOnGround, touchMoveVelocity,
        touchTravelDist, isValid, ResetTouchInfo, EnqueueNewTouchMovements, CalcMoveVelocity)

void TouchPlus::ResetTouchInfo() {
  HOTFIX(this);
  lastTouchMovements = {};
  touchTravelDist = 0;
  lifeTime = 0;
  isValid = true;
}

void TouchPlus::EnqueueNewTouchMovements(Vec2 mov) {
  HOTFIX(this, mov);
  lastTouchMovements = {mov, lastTouchMovements[0], lastTouchMovements[1]};
}

Vec2 TouchPlus::CalcMoveVelocity() {
  HOTFIX_VALUE(this);
  const Vec2 way = lastTouchMovements[0] + lastTouchMovements[1] + lastTouchMovements[2];
  touchMoveVelocity = Time::delta > 0 ? way / (3 * Time::delta) : Vec2{};
  return touchMoveVelocity;
}
