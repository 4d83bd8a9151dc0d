/*
 * Plays the animations of one figure according to its type. TicketBoard and Clock repeat a
 * movement by themselves once shown; Exp and Level are born, idle until hide and then play their
 * end; Lock goes to its end without hide. onAnimation links these steps and finishes with the
 * callback.
 */
#include "activity/TicketEffectManager.h"

#include <utility>

#include "core/OrlDebug.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/object.h"

MEMBERS(TicketEffectManager, Component, type, show, hide, onAnimation, ske)

void TicketEffectManager::shown() {
  if (type == EffectType::TicketBoard || type == EffectType::Clock) moveAgainAndAgain();
}

Routine TicketEffectManager::moveAgainAndAgain() {
  for (;;) {
    ske->play("animation/idle");
    ske->setTrackSpeed(1.75f);
    co_await seconds(5);
  }
}

void TicketEffectManager::show(Action callback, float delayTime) {
  HOTFIX(this, callback, delayTime);
  object().setActive(true);
  this->callback = std::move(callback);
  OrlDebug::Log(str("========> show type ", enumName(type)));
  if (type == EffectType::Exp) ske->play("animation/green_born");
  if (type == EffectType::Level) ske->play("animation/yellow_born");
  // Only a lock uses the delay: 0 or less opens it at once, while 2 lets it idle for two seconds
  // first.
  if (type != EffectType::Lock) return;
  if (delayTime <= 0) return ske->play("animation/end");
  ske->play("animation/idle");
  ske->playLater(delayTime, "animation/end");
}

void TicketEffectManager::hide() {
  HOTFIX(this);
  if (type == EffectType::Exp) ske->queue("animation/green_end");
  if (type == EffectType::Level) ske->queue("animation/yellow_end");
}

void TicketEffectManager::onAnimation(std::string name) {
  HOTFIX(this, name);
  if (name == "animation/green_born") ske->play("animation/green_idle", true);
  if (name == "animation/yellow_born") ske->play("animation/yellow_idle", true);
  // Matches the green, the yellow and the lock's end alike; births and idles stop here.
  if (!name.ends_with("end")) return;
  object().setActive(false);
  // The member is emptied before the call, so the callback runs once and may itself call show with
  // a new one.
  if (const Action done = std::exchange(callback, nullptr)) done();
}
