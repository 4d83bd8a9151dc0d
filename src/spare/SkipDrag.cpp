/*
 * Keeps what Init was told about a needed item and hands it to the main screen when the window is
 * asked for.
 */
#include "spare/SkipDrag.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"
#include "main/MainButtonUi.h"
#include "task/Guide.h"

MEMBERS(SkipDrag, Component, triggerFlag, id, num, windowType, curryBuilding, Init, OpenSkipUI)

void SkipDrag::Init(int itemId, int num, Ref<UBuilding> building, int windowType) {
  HOTFIX(this, itemId, num, building, windowType);
  id = itemId;
  // The parameter hides the field of the same name, hence this.
  this->num = num;
  curryBuilding = building;
  this->windowType = windowType;
}

// Stays silent during a guide, without the main screen, or while triggerFlag is off.
void SkipDrag::OpenSkipUI() {
  HOTFIX(this);
  if (triggerFlag && !Guide::guiding && MainButtonUi::_instance)
    MainButtonUi::_instance->openType2SkipUI(id, num, curryBuilding, windowType);
}
