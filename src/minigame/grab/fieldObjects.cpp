// The things of the field that do something by themselves.
#include "minigame/grab/fieldObjects.h"

#include <utility>

#include "engine/collider.h"
#include "engine/hotfix.h"
#include "engine/spriteRenderer.h"
#include "minigame/gamePace.h"
#include "minigame/grab/GameManage.h"

MEMBERS(Bomb, Component, explosionRadius, Fx, Explode, IsDescendantOf, DestroyObj)
MEMBERS(Repeatedly, Component, speed, direction, maxX, minX, spriteRenderer)
MEMBERS(FruitEffects, Component, effectPrefab)

// --- Bomb ---

void Bomb::OnTriggerEnter(SceneObject&) {
  Explode();
}

void Bomb::Explode() {
  HOTFIX(this);
  // Several colliders may touch the bomb before it is gone; only the first touch gets past this.
  if (std::exchange(exploded, true)) return;
  Fx->setActive(true);
  object().child(0).setActive(false);
  const Vec2 center = object().worldPosition().xy();
  const float radius = explosionRadius * GameManage::unit;
  // The search covers everything beside and below the GameManage above this bomb, so the bomb must
  // sit under one, and that one needs a parent.
  SceneObject& level = *object().inParents<GameManage>()->object().parent();
  std::vector<Ref<SceneObject>> near;
  for (Collider* collider : level.inChildren<Collider>()) {
    SceneObject& other = collider->object();
    const Rect bounds = other.worldRect();
    // The point of the other's bounds that is closest to the center, so a large object is hit by
    // its edge. With the center at (0, 0) and bounds from (3, 4) to (5, 6) it is (3, 4), at
    // distance 5.
    const Vec2 nearest{std::clamp(center.x, bounds.x, bounds.right()),
                       std::clamp(center.y, bounds.y, bounds.top())};
    const bool reached = collider->active() && Vec2::distance(center, nearest) <= radius;
    if (reached && &other != &object() && !IsDescendantOf(other, "Rope")) near.push_back(other);
  }
  // Destroyed only after the search, so the list of colliders isn't changed while it is walked. An
  // entry can be empty by now, as when its parent went first.
  for (const Ref<SceneObject>& other : near)
    if (other) other->destroy();
  later(0.2f, &Bomb::DestroyObj);
}

bool Bomb::IsDescendantOf(Ref<SceneObject> obj, std::string name) {
  HOTFIX_VALUE(this, obj, name);
  // Starts at the object itself, so one that bears the name counts as well.
  for (const SceneObject* one = &*obj; one; one = one->parent())
    if (one->name == name) return true;
  return false;
}

void Bomb::DestroyObj() {
  HOTFIX(this);
  object().destroy();
}

// --- Mice ---

void Repeatedly::created() {
  spriteRenderer = get<SpriteRenderer>();
}

void Repeatedly::physics() {
  const SceneObject* parent = object().parent();
  // Once it hangs on the claw it is held at position zero in each step and no longer walks.
  if (!parent || parent->name == "RopeCode") return object().setPosition({});
  Vec3 place = object().position();
  // With speed 2 and direction 1 this makes 4 units a second at pace 1, and none at pace 0.
  place.x += 2 * speed * direction * Time::physicsStep * gamePace;
  object().setPosition(place);
  // The direction counts too: just after turning at maxX the place may still be beyond it, and
  // without this test it would turn again at once.
  const bool atEnd = (place.x >= maxX && direction > 0) || (place.x <= minX && direction < 0);
  if (!atEnd) return;
  direction = -direction;
  if (spriteRenderer) spriteRenderer->flipX = !spriteRenderer->flipX;
  const Vec3 scale = object().scale();
  object().setScale({-scale.x, scale.y, scale.z});
}

// --- A sparkle ---

void FruitEffects::OnTriggerEnter(SceneObject& other) {
  if (other.name != "RopeCode" || !effectPrefab) return;
  effectPrefab->setActive(true);
  // The object may be destroyed within the half second, hence the second test.
  later(0.5f, [this] {
    if (effectPrefab) effectPrefab->setActive(false);
  });
}
