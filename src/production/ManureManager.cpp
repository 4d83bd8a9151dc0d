/*
 * Closes the window, or opens the help page with a fixed number over it.
 */
#include "production/ManureManager.h"

#include "engine/hotfix.h"
#include "ui/Help.h"

MEMBERS(ManureManager, BaseWindow, instance, Close, Explain)

Ref<ManureManager> ManureManager::instance;

void ManureManager::Close() {
  HOTFIX(this);
  close();
}

void ManureManager::Explain() {
  HOTFIX(this);
  constexpr int helpManure = 10009026;
  showHelp(helpManure);
}
