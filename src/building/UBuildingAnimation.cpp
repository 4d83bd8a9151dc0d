#include "building/UBuildingAnimation.h"

#include "engine/hotfix.h"

MEMBERS(UBuildingAnimation, Component, UpEnd)

void UBuildingAnimation::PlayAnimation(AnimationType type) {
  HOTFIX(this, int(type));
}

void UBuildingAnimation::UpEnd() {
  HOTFIX(this);
}
