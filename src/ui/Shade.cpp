#include "ui/Shade.h"

#include "engine/image.h"
#include "engine/treeOrder.h"
#include "main/MainButtonUi.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

MEMBERS(Shade, Component, onWindows)

void Shade::shown() {
  open.push_back(this);
}

void Shade::hidden() {
  std::erase(open, this);
}

// Windows come, go and change their order without a word to those that stay. One of the open shades looks
// after all of them.
void Shade::lateFrame() {
  if (open.front() == this) showUppermost();
}

bool Shade::isNeeded() const {
  if (!onWindows) return true;
  const BaseWindow* own = object().inParents<BaseWindow>();
  return std::ranges::any_of(MainButtonUi::Window, [own](const auto& made) {
    const auto& [type, window] = made;
    const bool below = WindowManager::row(type)->group != WindowManager::Tips;
    return below && window && window != own && window->object().activeInScene();
  });
}

void Shade::showUppermost() {
  Ref<Shade> uppermost;
  for (const Ref<Shade>& one : open)
    if (one->isNeeded() && (!uppermost || comesBefore(uppermost->object(), one->object()))) uppermost = one;
  for (const Ref<Shade>& one : open) one->get<Image>()->setEnabled(one == uppermost);
}
