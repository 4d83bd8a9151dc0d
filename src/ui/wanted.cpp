#include "ui/wanted.h"

#include "building/UBuilding.h"
#include "engine/time.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "ui/WindowManager.h"

namespace {

constexpr int atBuilding = -2;  // what opens there may be no window
int wanted = WindowType::NONE;
int wishes = 0;
double awaited = 0;  // until then

}  // namespace

void want(int window) {
  constexpr float patience = 7;  // seconds
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main) return;
  wanted = window;
  awaited = window == WindowType::NONE ? 0 : Time::now + patience;
  main->later(patience, [main, wish = ++wishes] {
    if (wish != wishes) return;
    wanted = WindowType::NONE;
    if (main->isFree()) main->uiusing = false;
  });
}

bool isWanted(int window) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  return main && wanted == window && main->mainpanel->active() && !main->builds();
}

bool isAwaited() {
  return Time::now < awaited;
}

void answered(int window) {
  if (window == wanted) awaited = 0;
}

void wantAt(const Ref<UBuilding>& building, std::function<void()> open) {
  if (!building) return;
  want(atBuilding);
  const auto arrived = [building, open = std::move(open)] {
    answered(atBuilding);
    if (building && isWanted(atBuilding)) open();
  };
  CameraManager::instance->moveMainCameraToPosition(building, arrived, 0.5f);
}
