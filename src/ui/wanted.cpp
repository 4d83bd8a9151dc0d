#include "ui/wanted.h"

#include "main/MainButtonUi.h"
#include "ui/WindowManager.h"

namespace {

int wanted = WindowType::NONE;
int wishes = 0;

}  // namespace

void want(int window) {
  constexpr float patience = 7;  // seconds
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main) return;
  wanted = window;
  main->later(patience, [main, wish = ++wishes] {
    if (wish != wishes) return;
    wanted = WindowType::NONE;
    if (main->isFree()) main->uiusing = false;
  });
}

bool isWanted(int window) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main || wanted != window) return false;
  const bool builds = main->genrepanel && main->genrepanel->active();
  return main->mainpanel->active() && !builds;
}
