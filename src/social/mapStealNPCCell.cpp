/*
 * Places the thief's figure, lets him run off and passes clicks on him to StealManager. The object
 * is reused: runAway() ends by deactivating it, and whoever shows him again calls
 * InitStealNpcCell() and activates it.
 */
#include "social/mapStealNPCCell.h"

#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "engine/tween.h"
#include "main/MainButtonUi.h"
#include "social/StealManager.h"
#include "ui/WindowManager.h"

MEMBERS(mapStealNPCCell, Component, InitStealNpcCell, reCalculatePointZ, runAway, figure, sign,
        OnPointerClick)

void mapStealNPCCell::InitStealNpcCell(Vec2 vec2) {
  HOTFIX(this, vec2);
  // A run still under way would go on moving him and deactivate him at its end.
  Tween::stop(object());
  object().setPosition({vec2.x, vec2.y, reCalculatePointZ(vec2)});
  sign->setActive(true);
  figure->play("animation/steal", true);
}

float mapStealNPCCell::reCalculatePointZ(Vec2 vec2) {
  HOTFIX_VALUE(vec2);
  // Depth follows y, and x only separates equal heights: (-31, -50) gives -49.53 * 0.0101 - 10,
  // about -10.50, and (-30, -45.5) about -10.45.
  return (vec2.y + 0.5f + (vec2.x + 1) * 0.001f) * 0.0101f - 10;
}

void mapStealNPCCell::runAway() {
  HOTFIX(this);
  constexpr float way = 6, time = 2;
  sign->setActive(false);
  figure->play("animation/run", true);
  Tween::stop(object());
  Tween::move(object(), object().position() + Vec3{-way, -way / 2, 0}, time)
      .ease(Ease::Linear)
      .then(mine([this] { object().setActive(false); }));
}

void mapStealNPCCell::OnPointerClick(const PointerEvent& eventData) {
  HOTFIX(this, eventData);
  if (!MainButtonUi::townIsFree()) return;
  // Without an instance the steal window is requested first; the instance is then checked again,
  // as it may still not be there.
  if (!StealManager::instance) {
    if (MainButtonUi::_instance) MainButtonUi::_instance->UpdateWindow(WindowType::steal);
    StealManager::initListener();
  }
  if (StealManager::instance) StealManager::instance->RequestFarmDrive();
}
