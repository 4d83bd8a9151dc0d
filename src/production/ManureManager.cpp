#include "production/ManureManager.h"

#include "engine/hotfix.h"
#include "main/MainButtonUi.h"

MEMBERS(ManureManager, BaseWindow, instance, Close, Explain)

Ref<ManureManager> ManureManager::instance;

void ManureManager::Close() {
  HOTFIX(this);
  close();
}

void ManureManager::Explain() {
  HOTFIX(this);
  constexpr int helpManure = 10009026;
  if (MainButtonUi::_instance) MainButtonUi::_instance->showHelp(helpManure);
}
