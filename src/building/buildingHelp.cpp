// Visitors help with what is being built and with what grows.
#include "building/UBuilding.h"
#include "engine/hotfix.h"

void UBuilding::SetBeHelp(int number) {
  HOTFIX(this, number);
  canUseHelpNum = number;
}

bool UBuilding::CheckHelpBuilding() {
  HOTFIX_VALUE(this);
  return false;
}

bool UBuilding::CheckHelpGengDi() {
  HOTFIX_VALUE(this);
  return false;
}

void UBuilding::upDateBeHelp() {
  HOTFIX(this);
}

void UBuilding::RequestHelpBuild() {
  HOTFIX(this);
}
