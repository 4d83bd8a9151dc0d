/*
 * Takes sparks from the pool, puts them on the place where something landed and makes that place
 * jump, unless it is already jumping. Being shown starts a timer that sends the sparks back.
 */
#include "toast/GetItemEffect.h"

#include <algorithm>

#include "engine/hotfix.h"
#include "ui/PoolMgr.h"

MEMBERS(GetItemEffect, Component, flash, Push)

void GetItemEffect::burst(const Ref<SceneObject>& sparks, SceneObject& place) {
  // Searched before the new sparks are attached, so that it covers the earlier ones. A running
  // jump among them means that this landing shows sparks without flash or jump.
  const auto earlier = place.inChildren<GetItemEffect>();
  const bool jumps = std::ranges::any_of(earlier, [](auto* one) { return one->jump.running(); });
  SceneObject& made = PoolMgr::GetInstance().GetObj(*sparks);
  made.setParent(place, Keep::Local);
  made.setPosition({});
  made.get<GetItemEffect>()->flash->setActive(!jumps);
  if (jumps) return;

  // The place may be moving, so the jump is a way to go and back.
  constexpr float high = 0.25f;
  // The two steps are relative and cancel out, +0.25 and -0.25, so the place returns to whatever
  // scale it had.
  Sequence jump(place);
  jump.append(Tween::scale(place, high, 0.08f).relative());
  jump.append(Tween::scale(place, -high, 0.18f).relative());
  made.get<GetItemEffect>()->jump = jump;
}

void GetItemEffect::shown() {
  // Drops a timer left from an earlier showing, which could return the sparks too soon.
  cancel(&GetItemEffect::Push);
  later(1.5f, &GetItemEffect::Push);
}

void GetItemEffect::Push() {
  HOTFIX(this);
  PoolMgr::GetInstance().PushObj(object().name, object());
}
