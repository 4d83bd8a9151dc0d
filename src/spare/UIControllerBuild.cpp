/*
 * Switches between two pages by activating one and hiding the other.
 */
#include "spare/UIControllerBuild.h"

#include "engine/hotfix.h"

MEMBERS(UIControllerBuild, Component, panelBuildTypes, panelHouse, OnClickBuild, OnClickHouse, OnClickClose)

void UIControllerBuild::OnClickBuild() {
  HOTFIX(this);
  object().setActive(true);
  panelBuildTypes->setActive(true);
  panelHouse->setActive(false);
}

// Leaves the panel's own activity alone, so it shows something only when the panel is already
// open.
void UIControllerBuild::OnClickHouse() {
  HOTFIX(this);
  panelBuildTypes->setActive(false);
  panelHouse->setActive(true);
}

// The pages keep their state; OnClickBuild puts the first one back when it reopens the panel.
void UIControllerBuild::OnClickClose() {
  HOTFIX(this);
  object().setActive(false);
}
