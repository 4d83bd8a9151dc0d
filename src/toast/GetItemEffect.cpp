#include "toast/GetItemEffect.h"

#include "engine/hotfix.h"
#include "engine/tween.h"
#include "ui/PoolMgr.h"

MEMBERS(GetItemEffect, Component, Push)

void GetItemEffect::burst(const Ref<SceneObject>& sparks, SceneObject& place) {
  // Several may land at once, so each jump is a way to go and back.
  constexpr float jump = 0.25f;
  Sequence(place)
      .append(Tween::scale(place, jump, 0.08f).relative())
      .append(Tween::scale(place, -jump, 0.18f).relative());
  if (!sparks) return;
  SceneObject& made = PoolMgr::GetInstance().GetObj(*sparks);
  made.setParent(place, Keep::Local);
  made.setPosition({});
}

void GetItemEffect::shown() {
  cancel(&GetItemEffect::Push);
  later(1.5f, &GetItemEffect::Push);
}

void GetItemEffect::Push() {
  HOTFIX(this);
  PoolMgr::GetInstance().PushObj(object().name, object());
}
