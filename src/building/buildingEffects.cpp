// What is seen of a building beside its picture: effects, the outline of the chosen one, what covers what.
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "building/objtext.h"
#include "engine/hotfix.h"
#include "net/NetManager.h"
#include "production/PlantManager.h"

void UBuilding::ShowEffects(EffectState state, bool active) {
  HOTFIX(this, int(state), active);
  effectState = state;
}

void UBuilding::animate(AnimationType type) {
  aniType = type;
  if (buildAnimation) buildAnimation->PlayAnimation(type);
}

void UBuilding::UpEnd() {
  HOTFIX(this);
}

// One building at a time stands out.
void UBuilding::setSelectState(bool selected) {
  HOTFIX(this, selected);
  for (const Ref<UBuilding>& outlined : std::exchange(UBuildingManager::listOutlineBuilding, {}))
    if (outlined) outlined->picture().tint = Tint::Plain;
  if (timerText) {
    const bool over = state == Working && Net::Connection::now() >= endTime;
    const bool grows = isField() && isGrowed && crop && !crop->canHarvest;
    if (over || (selected && (state != Idle || grows)))
      timerText->show();
    else
      timerText->hide();
  }
  if (!selected) return;
  picture().tint = Tint::Outline;
  UBuildingManager::listOutlineBuilding.push_back(this);
  UBuildingManager::currentBuilding = object();
}

void UBuilding::setSortOrder(bool isEdit) {
  HOTFIX(this, isEdit);
  picture().sortingOrder = isEdit ? 3 : isField() ? 1 : 2;
}
