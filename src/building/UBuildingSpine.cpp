#include "building/UBuildingSpine.h"

#include "engine/hotfix.h"

MEMBERS(UBuildingSpine, Component, spineType, Spine, UpdateSpine)

void UBuildingSpine::UpdateSpine() {
  HOTFIX(this);
  static constexpr const char* actions[] = {"animation/idle", "animation/walk", "animation/back walk"};
  for (size_t i = 0; i < std::min(Spine.size(), spineType.size()); ++i)
    Spine[i]->play(actions[size_t(spineType[i])], true);
}

void UBuildingSpine::shown() {
  UpdateSpine();
}
