#include "ui/CustomButton.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"

MEMBERS(CustomButton, Component, holdTime, onLongPress, OnLongPress)

void CustomButton::OnPointerDown(const PointerEvent&) {
  HOTFIX(this);
  every(holdTime, 0.1f, &CustomButton::OnLongPress);
}

void CustomButton::OnPointerUp(const PointerEvent&) {
  HOTFIX(this);
  cancel(&CustomButton::OnLongPress);
}

void CustomButton::OnPointerExit(const PointerEvent&) {
  HOTFIX(this);
  cancel(&CustomButton::OnLongPress);
}

void CustomButton::OnPointerClick(const PointerEvent&) {
  HOTFIX(this);
  OrlDebug::Log("===============> check point er wond");
  onLongPress();
}

void CustomButton::OnLongPress() {
  HOTFIX(this);
  onLongPress();
}
