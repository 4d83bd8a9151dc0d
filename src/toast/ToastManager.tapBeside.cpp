// Pop-ups that go when the player taps elsewhere.
#include "toast/ToastManager.h"

#include <algorithm>
#include <utility>

#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "toast/BlankOffToast.h"

namespace {

std::vector<Ref<SceneObject>> blankOffToastsList;
bool blankOffTag = false;  // this press has been looked at

}  // namespace

void ToastManager::addBlankOffToast(Ref<SceneObject> toast) {
  HOTFIX(toast);
  removeBlankOffToast(toast);
  blankOffToastsList.push_back(toast);
}

void ToastManager::removeBlankOffToast(Ref<SceneObject> target) {
  HOTFIX(target);
  std::erase(blankOffToastsList, target);
}

void ToastManager::clearBlankOff() {
  HOTFIX();
  blankOffToastsList.clear();
}

void ToastManager::offBlankOffCheck() {
  HOTFIX();
  blankOffTag = false;
}

void ToastManager::checkBlankOffUI(Vec2 touchpos) {
  HOTFIX(touchpos);
  if (std::exchange(blankOffTag, true)) return;
  const auto hit = Input::interfaceUnder(touchpos);
  for (const Ref<SceneObject>& toast : std::vector(blankOffToastsList)) {
    if (!toast || std::find(hit.begin(), hit.end(), toast) != hit.end()) continue;
    guarded([&] { toast->get<BlankOffToast>()->blankOff(); });
  }
}
