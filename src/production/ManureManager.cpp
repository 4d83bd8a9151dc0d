#include "production/ManureManager.h"

#include "engine/hotfix.h"
#include "main/MainButtonUi.h"

MEMBERS(ManureManager, BaseWindow, Close, Explain, HideWindow)

void ManureManager::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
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
