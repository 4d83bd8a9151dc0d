/*
 * Opens a window in a fixed order: mayOpen can refuse before anything happens, then the window
 * comes to the front, the callback runs, and the showing comes last.
 */
#include "ui/PopUpWindow.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"

MEMBERS(PopUpWindow, BaseWindow, ShowWindow)

void PopUpWindow::ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback,
                             bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, manager, callback, FromMainUI, RequestCallback);
  if (!mayOpen(type, manager)) return;
  object().toFront();
  if (callback) callback();
  show(needEffect, nullptr, FromMainUI, nullptr);
}
