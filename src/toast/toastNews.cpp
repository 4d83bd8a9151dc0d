// The toasts tell what becomes of the connection.
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/time.h"
#include "net/NetManager.h"
#include "net/news.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

using namespace Net;

namespace {

double touched = -1;  // when the screen was touched last, in seconds

void noteTouch() {
  if (!Input::touches().empty()) touched = Clock::seconds();
}

// In every frame, since the sign of a lost connection stays for a second at least.
void showState() {
  noteTouch();
  const Ref<NetManager>& net = NetManager::instance;
  if (ToastManager::Instance && net && net->inGame)
    ToastManager::Instance->updateNetState(!net->struggles(), false);
}

void showTip(int id, std::string text) {
  if (ToastManager::Instance) ToastManager::Instance->CreatToast(text, nullptr, id, true);
}

// Where the player has just tapped. What the game asks for by itself meanwhile is no news to him.
void showUnsent() {
  constexpr double soon = 0.5, pause = 1.5;  // seconds
  static double told = -pause;
  noteTouch();
  const Ref<ToastManager>& toasts = ToastManager::Instance;
  if (!toasts || Clock::seconds() - touched > soon || Clock::seconds() - told < pause) return;
  told = Clock::seconds();
  constexpr float aboveTheFinger = 60;
  const Vec2 place = Input::placeFor(toasts->object(), Input::pointer());
  toasts->createTextTip({place.x, place.y + aboveTheFinger}, "网络中断，请稍后再试", false);
}

void showLoss(std::string text, News::Action then) {
  if (!ToastManager::Instance) return;
  ToastManager::Instance->updateNetState(false, true);
  ToastManager::Instance->CreatToast(text, std::move(then), 1, true);
}

void showFarewell(std::string text, News::Action then) {
  tellPlayer(text, std::move(then));
}

const bool listening = [] {
  News::tip.add(Delegate<int, std::string>(&showTip));
  News::unsent.add(Delegate<>(&showUnsent));
  News::lost.add(Delegate<std::string, News::Action>(&showLoss));
  News::farewell.add(Delegate<std::string, News::Action>(&showFarewell));
  return Loop::at(Phase::Frame, &showState);
}();

}  // namespace
