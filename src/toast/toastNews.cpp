// The toasts tell what becomes of the connection.
#include "engine/loop.h"
#include "net/NetManager.h"
#include "net/news.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

using namespace Net;

namespace {

// In every frame, since the sign of a lost connection stays for a second at least.
void showState() {
  const Ref<NetManager>& net = NetManager::instance;
  if (ToastManager::Instance && net && net->inGame)
    ToastManager::Instance->updateNetState(!net->struggles(), false);
}

void showTip(int id, std::string text) {
  if (ToastManager::Instance) ToastManager::Instance->CreatToast(text, nullptr, id, true);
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
  News::lost.add(Delegate<std::string, News::Action>(&showLoss));
  News::farewell.add(Delegate<std::string, News::Action>(&showFarewell));
  return Loop::at(Phase::Frame, &showState);
}();

}  // namespace
