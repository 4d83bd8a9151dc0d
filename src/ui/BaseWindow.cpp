#include "ui/BaseWindow.h"

#include "building/UBuilding.h"
#include "core/LoadExcelData.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "map/CameraManager.h"
#include "social/ShareManager.h"
#include "ui/EffectsManager.h"
#include "ui/MainButtonUi.h"

MEMBERS(BaseWindow, Component, type, ShowWindow, HideWindow, GetEffmang, setOpen)
MEMBERS(PlainWindow, BaseWindow, title, show, onClickClose)

void BaseWindow::ShowWindow(int window, bool needEffect, Ref<UBuilding> manager, Action callback,
                            bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, window, needEffect, manager, callback, FromMainUI, RequestCallback);
  if (!LoadExcelData::AddLockMessageDic(int(uint32_t(pointerupID) * 10000u + uint32_t(window)))) return;
  if (ShareManager::instance && ShareManager::instance->Shareing) return;
  auto open = mine([=, this] { setOpen(needEffect, callback, FromMainUI, RequestCallback); });
  if (!manager || !CameraManager::instance) return open();
  CameraManager::instance->moveMainCameraToPosition(manager, open, 0.5f);
}

void BaseWindow::setOpen(bool needEffect, Action callback, bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, needEffect, callback, FromMainUI, RequestCallback);
  if (needEffect && GetEffmang())
    return GetEffmang()->Open(std::move(callback), FromMainUI, std::move(RequestCallback));
  object().setActive(true);
  if (callback) callback();
}

void BaseWindow::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  if (needEffect && GetEffmang()) return GetEffmang()->Close(std::move(callback), ControlBtn);
  object().setActive(false);
  if (callback) callback();
}

Ref<EffectsManager> BaseWindow::GetEffmang() {
  HOTFIX_VALUE(this);
  if (!effMang && object().childCount()) effMang = object().child(0).get<EffectsManager>();
  return effMang;
}

void BaseWindow::freeMain() {
  if (MainButtonUi::_instance) MainButtonUi::_instance->uiusing = false;
}

void PlainWindow::show() {
  HOTFIX(this);
  setOpen(true, nullptr, true, nullptr);
}

void PlainWindow::onClickClose() {
  HOTFIX(this);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (type == WindowType::NONE || !main) return HideWindow(true, &freeMain, true);
  main->CloseWindow(type, &freeMain);
}
