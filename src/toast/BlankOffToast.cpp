/*
 * On a tap, runs OffCallback if there is one, else hides the object unless the guide is running.
 */
#include "toast/BlankOffToast.h"

#include "engine/hotfix.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

MEMBERS(BlankOffToast, Component, OffCallback, blankOff)

void BlankOffToast::blankOff() {
  HOTFIX(this);
  // Calls a copy, since the callback may replace OffCallback or destroy this component.
  if (OffCallback) return std::function(OffCallback)();
  if (!Guide::guiding) object().setActive(false);
}

void BlankOffToast::destroyed() {
  ToastManager::removeBlankOffToast(object());
}
