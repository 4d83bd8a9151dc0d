#include "ui/Shade.h"

#include "engine/image.h"
#include "main/MainButtonUi.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

MEMBERS(Shade, Component, onWindows)

void Shade::shown() {
  open.push_back(this);
  showLatest();
}

void Shade::hidden() {
  std::erase(open, this);
  showLatest();
}

// What lies below comes and goes without a word.
void Shade::frame(float) {
  if (onWindows) showLatest();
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

void Shade::showLatest() {
  Ref<Shade> latest;
  for (const Ref<Shade>& one : open)
    if (one->isNeeded()) latest = one;
  for (const Ref<Shade>& one : open) one->get<Image>()->setEnabled(one == latest);
}
