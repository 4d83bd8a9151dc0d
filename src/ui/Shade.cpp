#include "ui/Shade.h"

#include "engine/image.h"

MEMBERS(Shade, Component)

void Shade::shown() {
  open.push_back(this);
  showLatest();
}

void Shade::hidden() {
  std::erase(open, this);
  showLatest();
}

void Shade::showLatest() {
  for (const Ref<Shade>& one : open) one->get<Image>()->setEnabled(one == open.back());
}
