#include "ui/BaseWindow.h"

#include "building/UBuilding.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "engine/time.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "social/ShareManager.h"
#include "task/Guide.h"
#include "ui/EffectsManager.h"
#include "ui/WindowManager.h"
#include "ui/wanted.h"

MEMBERS(BaseWindow, ServerView, type, ShowWindow, HideWindow, GetEffmang, setOpen, close, effMang,
        pointerupID)

void BaseWindow::ShowWindow(int window, bool needEffect, Ref<UBuilding> manager, Action callback,
                            bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, window, needEffect, manager, callback, FromMainUI, RequestCallback);
  if (!mayOpen(window, manager)) return;
  const Action open = mine([=, this, before = recalls] {
    if (before == recalls) show(needEffect, callback, FromMainUI, RequestCallback);
  });
  if (!manager || !CameraManager::instance) return open();
  CameraManager::instance->moveMainCameraToPosition(manager, open, 0.5f);
}

// One that has just been asked for is on its way already.
bool BaseWindow::mayOpen(int window, Ref<UBuilding> building) {
  if (!mayAsk(int(uint32_t(pointerupID) * 10000u + uint32_t(window)))) return false;
  const bool takesPhoto = ShareManager::instance && ShareManager::instance->Shareing;
  if (takesPhoto || !opens(building)) return freeMain(), false;
  const WindowManager::Row* row = WindowManager::row(window);
  if (!row || row->group == WindowManager::Tips) return true;  // in front of the others, and soon away
  want(window);
  coming = this;
  comingSince = Time::now;
  return true;
}

// The camera may be called elsewhere on its way.
bool BaseWindow::isComing() {
  constexpr double atMost = 2;  // seconds
  return coming && Time::now - comingSince < atMost;
}

void BaseWindow::recall() {
  ++recalls;
  if (const Ref<BaseWindow> late = coming) late->hidden();
}

void BaseWindow::arrived() {
  if (coming == this) coming = nullptr;
  answered(type);
}

void BaseWindow::show(bool needEffect, Action callback, bool FromMainUI, Action RequestCallback) {
  // A visitor has no menu. He has asked for it at home, and the server's answer or the camera comes too late.
  if (needEffect && FromMainUI && Tarn::UserData::IsVisitor) return hidden();
  meansAnew(object());  // it may just have closed, and have something else to say
  const bool moves = needEffect && GetEffmang();
  const auto isSeen = [this] {
    appears();
    if (asks == Asks::WhenSeen) askAgain();
  };
  const Action begins = mine([=] {
    isSeen();
    if (RequestCallback) RequestCallback();
  });
  const Action rests = mine([=, this] {
    if (!moves) isSeen();
    arrived();
    if (!object().active()) return;  // a new level has closed it on its way
    stands();
    if (asks == Asks::AtRest) askAgain();
    if (callback) callback();
    Guide::did(Act::Opened, type);
  });
  setOpen(needEffect, rests, FromMainUI, begins);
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
  if (object().active() && !closes()) return;
  // A level that the player has reached meanwhile may bring a lesson, or the one that ends with this window
  // makes room for the next.
  const Action gone = [callback, window = type] {
    const Ref<MainButtonUi> main = MainButtonUi::_instance;
    if (callback) callback();
    const bool taught = Guide::guiding;
    Guide::did(Act::Closed, window);
    if (main && !Guide::guiding) main->checkCloseGuide(taught);
  };
  if (needEffect && GetEffmang()) return GetEffmang()->Close(gone, ControlBtn);
  object().setActive(false);
  gone();
}

void BaseWindow::close() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(type, nullptr);
}

void BaseWindow::hidden() {
  arrived();
  closed();
  freeMain();
}

Ref<EffectsManager> BaseWindow::GetEffmang() {
  HOTFIX_VALUE(this);
  if (!effMang && object().childCount()) effMang = object().child(0).get<EffectsManager>();
  return effMang;
}

void BaseWindow::freeMain() {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main || !main->checkNoneWindow()) return;
  for (const Ref<SceneObject>& hall : main->marketSceneGroup->children())
    if (hall->active()) return;
  main->uiusing = false;
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
}
