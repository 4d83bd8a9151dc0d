/*
 * Sends onLongPress repeatedly while the button is held. Pressing starts a timer that waits
 * holdTime and then repeats every 0.1 seconds; letting go or leaving the button cancels it.
 */
#include "spare/CustomButton.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"

MEMBERS(CustomButton, Component, holdTime, onLongPress, OnLongPress, OnPointerDown, OnPointerUp,
        OnPointerExit, OnPointerClick)

void CustomButton::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  every(holdTime, 0.1f, &CustomButton::OnLongPress);
}

void CustomButton::OnPointerUp(const PointerEvent& event) {
  HOTFIX(this, event);
  cancel(&CustomButton::OnLongPress);
}

void CustomButton::OnPointerExit(const PointerEvent& event) {
  HOTFIX(this, event);
  cancel(&CustomButton::OnLongPress);
}

// Sends a step whatever the timer has done, so a hold that ends in a click gives one more.
void CustomButton::OnPointerClick(const PointerEvent& event) {
  HOTFIX(this, event);
  OrlDebug::Log("===============> check point er wond");
  onLongPress();
}

void CustomButton::OnLongPress() {
  HOTFIX(this);
  onLongPress();
}
