// One more place in the queue: a claw carries its crate along the ceiling and lets it down onto the belt.
#include "production/FactoryManager.h"

#include "core/tip.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/tween.h"
#include "production/FactoryItemManagerPlus.h"
#include "production/FactoryPaw.h"
#include "production/FactorySwitch.h"
#include "toast/ToastManager.h"
#include "ui/PoolMgr.h"

using Slot = FactoryItemManagerPlus;

namespace {

const Vec3 hookStarPos{-586, 26}, itemCellSkew{0, -82};
constexpr float travelTime = 1;

void putInto(SceneObject& holder, SceneObject& crate) {
  crate.setParent(holder, Keep::Local);
  crate.setPosition({});
}

}  // namespace

// Tells the player why and returns true, so a caller only has to stop. As it counts claws, two at
// once keep refusing until both are back.
bool FactoryManager::refusesNow() {
  if (UnlockAnimationNum > 0) ToastManager::tip(Tip::unlocking);
  return UnlockAnimationNum > 0;
}

void FactoryManager::onBuildingUpgrade(bool islevelUp) {
  HOTFIX(this, islevelUp);
  // Must be read before checkLevelInfo, so that the two counts can be compared.
  const int before = nowcount;
  checkLevelInfo();
  if (!islevelUp || nowcount <= before) return;
  // The new place has to be drawn before the claw can take its crate. With nowcount now 4, that is
  // place 3.
  draw();
  bring(nowcount - 1);
}

Routine FactoryManager::bring(int index) {
  HOTFIX_ROUTINE(this, index);
  Slot& place = slot(index);
  // Holders are numbered one lower than places: place 3 goes into holder 2.
  SceneObject &crate = place.object(), &holder = makingContent->child(index - 1);
  SceneObject& claw = PoolMgr::GetInstance().GetObj(*factorySwitch->hookPerfab);
  Figure& figure = *claw.inChildren<Figure>().at(0);
  // Raised before the first wait, so touches are refused from the start, and lowered once the claw
  // is back where it began.
  ++UnlockAnimationNum;
  claw.setParent(*pawNode, Keep::Local);
  claw.setPosition(hookStarPos);
  figure.play("animation/close");
  // From here on the crate belongs to the claw. dropClaws recognises this by a parent that is not
  // its holder.
  crate.setParent(*claw.get<FactoryPaw>()->itemNode, Keep::Local);
  crate.setPosition(itemCellSkew);
  holder.child(0).setScale(0);

  co_await Tween::moveWorldX(claw, holder.worldPosition().x, travelTime);
  figure.play("animation/move");
  // Not awaited: it grows alongside the animation, and the wait below lasts just as long.
  Tween::scale(holder.child(0), 1, figure.length("animation/move"));
  co_await seconds(figure.length("animation/move"));
  figure.play("animation/open");
  co_await seconds(figure.length("animation/open"));
  // The crate changes hands only after the claw has opened fully.
  putInto(holder, crate);
  figure.play("animation/close");
  co_await seconds(figure.length("animation/close"));
  figure.play("animation/up");
  co_await seconds(figure.length("animation/up"));
  co_await Tween::moveX(claw, hookStarPos.x, travelTime);
  --UnlockAnimationNum;
  PoolMgr::GetInstance().PushObj(claw.name, claw);
}

// The window closes in the middle of it.
void FactoryManager::dropClaws() {
  for (size_t i = 0; i < slots.size(); ++i) {
    SceneObject& holder = makingContent->child(int(i));
    // Crates must leave the claws before these go back to the pool, or they would go with them.
    if (slots[i]->object().parent() != &holder) putInto(holder, slots[i]->object());
    // Stopped first, so that the tween cannot overwrite the full size set next.
    Tween::stop(holder.child(0));
    holder.child(0).setScale(1);
  }
  for (const Ref<SceneObject>& claw : pawNode->children()) {
    Tween::stop(claw);
    PoolMgr::GetInstance().PushObj(claw->name, claw);
  }
  stopRoutines();
  // The stopped routines never reach their own decrement, and without this reset the factory would
  // go on refusing touches.
  UnlockAnimationNum = 0;
}
