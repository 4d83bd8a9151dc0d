#include "production/sleepingTip.h"

#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/tween.h"

MEMBERS(sleepingTip, Component, basePosition, init, clear)

void sleepingTip::init(float delay, Vec3 position) {
  HOTFIX(this, delay, position);
  clear();
  basePosition = position;
  object().setPosition(position);
  object().setScale(0);
  Image& mark = *get<Image>();
  mark.color = {1, 1, 1, 1};
  const auto sway = [&](float aside, float seconds) {
    return Tween::moveX(object(), basePosition.x + aside, seconds);
  };
  Sequence(*this)
      .wait(delay)
      .call(mine([this] { rise(); }))
      .append(sway(8, 0.35f))
      .append(sway(0, 0.7f))
      .call(mine([this] { Tween::opacity(*get<Image>(), 0, 1.95f); }))
      .append(sway(32, 0.7f))
      .append(sway(24, 0.5f))
      .append(sway(64, 0.7f))
      .append(sway(48, 0.5f))
      .call(mine([this] { init(1, basePosition); }));
}

void sleepingTip::rise() {
  Tween::moveY(object(), basePosition.y + 128, 4).ease(Ease::Linear);
  Tween::scale(object(), 0.7f, 3);
}

void sleepingTip::clear() {
  HOTFIX(this);
  Tween::stopBy(*this);
  Tween::stop(object());
  if (Image* mark = get<Image>()) Tween::stop(*mark);
}
