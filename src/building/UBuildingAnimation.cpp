#include "building/UBuildingAnimation.h"

#include "building/UBuilding.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "map/LoadingData.h"

MEMBERS(UBuildingAnimation, Component, UpEnd, PlayAnimation)

void UBuildingAnimation::PlayAnimation(AnimationType type) {
  HOTFIX(this, type);
  switch (type) {
    case AnimationType::Up:
      return play("Building_up");
    case AnimationType::Down:
      rest();
      MusicManager::play(Sound::buildingDown);
      return play("Building_down");
    case AnimationType::Slect:
      return play("Building_slect");
    case AnimationType::SlectLoop:
      return play("Building_slect_loop");
    case AnimationType::None:
      return rest();
  }
}

void UBuildingAnimation::UpEnd() {
  HOTFIX(this);
  play("Building_slect_loop");
}

// Joined fences stand still, or they would come apart.
void UBuildingAnimation::play(const char* clip) {
  if (get<UBuilding>()->IsFence) return;
  Animator& animator = *get<Animator>();
  animator.setEnabled(true);
  animator.play(clip);
}

void UBuildingAnimation::rest() {
  const UBuilding& building = *get<UBuilding>();
  get<Animator>()->setEnabled(false);
  const float light = building.isPlot() && !LoadingData::snowy() ? 0.9f : 1;
  building.picture().color = {light, light, light, 1};
  if (building.IsFence) return;  // some are mirrored
  building.picture().object().setPosition({});
  building.picture().object().setScale(1);
}
