#include "production/ManureManager.h"

#include "engine/hotfix.h"
#include "ui/MainButtonUi.h"

MEMBERS(ManureManager, BaseWindow, Close, Explain)

void ManureManager::HideWindow(bool needEffect, Action, bool ControlBtn) {
  HOTFIX(this, needEffect, ControlBtn);
  BaseWindow::HideWindow(needEffect, &freeMain, ControlBtn);
}

void ManureManager::Close() {
  HOTFIX(this);
  MainButtonUi::_instance->CloseWindow(WindowType::Manure, nullptr);
}

void ManureManager::Explain() {
  HOTFIX(this);
  MainButtonUi::_instance->showHelp(10009019);
}
