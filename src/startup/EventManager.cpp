/*
 * Receives what the phone and the engine report and passes it to login, advertisements, screen
 * capture or waiting callbacks. Focus and payment events just set flags; frame() acts on them in
 * the next frame, payment callbacks before focus callbacks. The queues and the share state are
 * static, so others can register without holding the instance.
 */
#include "startup/EventManager.h"

#include "core/CommonVariable.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/hotfix.h"
#include "engine/keyboard.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "main/Setting.h"
#include "net/NetManager.h"
#include "startup/AdManager.h"
#include "startup/Login.h"
#include "startup/ScreenCapture.h"
#include "startup/channel.h"
#include "startup/serviceReply.h"

MEMBERS(EventManager, Component, instance, ToShareCheck, tolvanReady, addFocusCallback, addPayCallback,
        SetShareBack, ShareOver, callExit, backToLogin, onInitBack, onLogin, onResp, onPayBack, onExit,
        onStartNGAd, OnRewardVideoComplete, moveTaskToBack, onPermission)

Ref<EventManager> EventManager::instance;

namespace {

// The last one first; what a callback adds runs, too.
void runAll(std::vector<std::function<void()>>& callbacks) {
  while (!callbacks.empty()) {
    // Taken out of the list before it runs: a callback may add others, which can move the list's
    // storage.
    const auto callback = std::move(callbacks.back());
    callbacks.pop_back();
    guarded(callback);
  }
}

}  // namespace

void EventManager::created() {
  // A scene that brings a second one loses it here; the first stays for the whole run.
  if (instance) return object().destroy();
  instance = this;
  Scene::keep(object());
  Device::focusChanged.add({this, &EventManager::focusChanged});
  Device::quitting.add([] { callExit(); });
}

void EventManager::started() {
  App::framesPerSecond = 60;
}

// --- Coming back to the game ---

void EventManager::addFocusCallback(std::function<void()> callback) {
  HOTFIX(callback);
  onFocusCallbacks.push_back(std::move(callback));
}

void EventManager::addPayCallback(std::function<void()> callback) {
  HOTFIX(callback);
  onPayCallbacks.push_back(std::move(callback));
}

void EventManager::SetShareBack(std::function<void()> callback) {
  HOTFIX(callback);
  shareBack = std::move(callback);
}

void EventManager::ShareOver() {
  HOTFIX();
  shareBack = nullptr;
}

void EventManager::focusChanged(bool focused) {
  if (focused)
    needtocheckPayState = needCheckFocus = true;
  else
    ToShareCheck = true;
}

void EventManager::frame(float) {
  if (needtocheckPayState) runAll(onPayCallbacks);
  needtocheckPayState = false;
  // Cleared before comeBack() runs, so a focus change reported meanwhile is kept for the next
  // frame.
  if (std::exchange(needCheckFocus, false)) comeBack();
  // A text field takes the key to leave it, and has done so by now.
  static bool typing = false;
  // Looks at the state of the frame before. If Escape closes a text field in this frame, typed is
  // still true and nothing exits; pressed again a frame later, it does.
  const bool typed = std::exchange(typing, bool(Keyboard::owner()));
  if (Input::keyDown("Escape") && !typed) callExit();
}

void EventManager::comeBack() {
  guarded(&Net::NetManager::tryCheckNetState);
  runAll(onFocusCallbacks);
  // Needs a loss of focus before the return, and empties shareBack before the call, so it runs
  // once and may set a successor.
  if (shareBack && ToShareCheck) guarded(std::exchange(shareBack, nullptr));
  ToShareCheck = false;
}

// --- The phone's answers ---

void EventManager::onInitBack(std::string resp) {
  HOTFIX(this, resp);
  // Set before the waiting function runs, so that it already finds the channel ready.
  tolvanReady = true;
  if (const auto waiting = std::exchange(tolvanBack, nullptr)) waiting();
}

void EventManager::onLogin(std::string resp) {
  HOTFIX(this, resp);
  // Without a login screen the answer is dropped.
  if (Login::instance) Login::instance->onLogin(resp);
}

void EventManager::onResp(std::string resp) {
  HOTFIX(this, resp);
  if (Login::instance) Login::instance->onWXResp(resp);
}

void EventManager::onPayBack(std::string resp) {
  HOTFIX(this, resp);
  needtocheckPayState = true;
}

void EventManager::onExit(std::string resp) {
  HOTFIX(this, resp);
  if (ServiceReply(resp).number("code") == 0) App::quit();
}

void EventManager::onStartNGAd() {
  HOTFIX(this);
  callChannel("initRewardVideo");
}

void EventManager::OnRewardVideoComplete(std::string resp) {
  HOTFIX(this, resp);
  AdManager::onAdCallback(resp);
}

void EventManager::onPermission(std::string resp) {
  HOTFIX(this, resp);
  // Here the answer is compared as plain text, not read as JSON.
  ScreenCapture::onPermission(resp == "true");
}

void EventManager::moveTaskToBack() {
  HOTFIX(this);
}

// --- Leaving ---

void EventManager::callExit() {
  HOTFIX();
  callChannel("exitTolvan");
}

void EventManager::backToLogin() {
  HOTFIX();
  Tarn::CommonVariable::resetOver();
  Setting::StaticClear();
  Scene::load("LaunchScene");
  // Callbacks registered before the return to login are dropped, so they don't run on the next
  // focus or payment.
  onFocusCallbacks.clear();
  onPayCallbacks.clear();
  Login::clearToken();
}
