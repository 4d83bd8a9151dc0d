#include "engine/tappedPlaces.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/scene.h"

namespace {

// What the player takes for one thing: the whole map, a playground, a button. None where the interface does
// nothing.
Ref<SceneObject> thingAt(const Ref<SceneObject>& hit) {
  if (!hit || !hit->inParents<Canvas>()) return Scene::root();
  if (const Playground* ground = hit->inParents<Playground>()) return ground->object();
  return pressTaker(hit);
}

// What of the map lies there is all the same, and takes long to find.
Ref<SceneObject> thingAt(Vec2 place) {
  const auto hits = Input::interfaceUnder(place);
  return thingAt(hits.empty() ? nullptr : hits.front());
}

// Who plays taps all over his playground, and now and then waits for long.
bool isPlayground(const Ref<SceneObject>& thing) {
  return thing && thing->get<Playground>();
}

}  // namespace

void TappedPlaces::watch() {
  constexpr double late = 3;     // an answer for which the player taps again
  constexpr double onWay = 0.2;  // a finger that can't be drawn back any more
  std::erase_if(changes, [](const Change& one) { return watched() - one.at > onWay; });
  std::erase_if(places, [](const Place& place) {
    return watched() - place.tapped > late && !isPlayground(place.meant);
  });
  for (Place& place : places) {
    const Ref<SceneObject> thing = thingAt(place.at);
    if (thing == place.there) continue;
    place.there = thing;
    place.change();
  }
}

bool TappedPlaces::takes(Vec2 at, const Ref<SceneObject>& hit) {
  Place* before = near(at);
  const Ref<SceneObject> thing = thingAt(hit);
  if (before && thing != before->meant && before->isNew(at, thing)) {
    before->miss(at, thing);
    return false;
  }
  if (hasJustChanged(hit)) return false;
  const bool isCovered = before && isPlayground(before->meant) && before->there != before->meant;
  if (isCovered && !thing && before->tapsOn())
    before->miss(at, thing);  // beside what has come over it
  else
    learn(at, hit);
  return true;
}

void TappedPlaces::learn(Vec2 at, const Ref<SceneObject>& hit) {
  constexpr size_t most = 4;  // each costs a look in every frame
  if (const Place* before = near(at)) places.erase(places.begin() + (before - places.data()));
  if (places.size() == most) places.erase(places.begin());
  const Ref<SceneObject> thing = thingAt(hit);
  places.push_back({.at = at, .meant = thing, .there = thing});
}

void TappedPlaces::outdate(SceneObject& changed) {
  constexpr double answer = 1;  // seconds; what follows his tap so soon, the player expects
  const auto justTapped = [](const Place& place) { return watched() - place.tapped < answer; };
  if (std::ranges::none_of(places, justTapped)) changes.push_back({changed, watched()});
  for (Place& place : places) {
    const auto concerns = [&](const Ref<SceneObject>& thing) { return thing && thing->isInside(changed); };
    if (!concerns(place.there) && !concerns(place.meant)) continue;
    place.meant = nullptr;
    place.change();
  }
}

void TappedPlaces::forget() {
  std::erase_if(places, [](const Place& place) { return !isPlayground(place.meant); });
}

TappedPlaces::Place* TappedPlaces::near(Vec2 at) {
  const auto found = std::find_if(places.rbegin(), places.rend(), [&](const Place& place) {
    return isPlayground(place.meant) || place.isAt(at);
  });
  return found == places.rend() ? nullptr : &*found;
}

bool TappedPlaces::hasJustChanged(const Ref<SceneObject>& hit) const {
  return hit && std::ranges::any_of(
                    changes, [&](const Change& one) { return one.thing && hit->isInside(*one.thing); });
}

bool TappedPlaces::Place::isAt(Vec2 place) const {
  return Vec2::distance(at, place) < trembling * Canvas::scale();
}

bool TappedPlaces::Place::tapsOn() const {
  constexpr double rhythm = 0.6;  // seconds
  return watched() - tapped <= rhythm;
}

bool TappedPlaces::Place::isNew(Vec2 place, const Ref<SceneObject>& hit) const {
  constexpr double look = 0.5, reaction = 0.3, price = 1;  // seconds
  constexpr int enough = 2;
  if (there == meant) return false;  // or there again, when a note has passed over it
  const double shown = watched() - changed;
  if (!tapsOn()) return shown <= reaction;
  const bool isMeant = isPlayground(meant) && isAt(place) && watched() - aimed > price;
  return shown <= look || swallowed < enough || (hit && hit->inParents<Priced>() && !isMeant);
}

void TappedPlaces::Place::miss(Vec2 place, const Ref<SceneObject>& thing) {
  if (!isAt(place) || !tapsOn()) aimed = watched();
  ++swallowed;
  at = place;
  there = thing;
  tapped = watched();
}

void TappedPlaces::Place::change() {
  changed = watched();
  swallowed = 0;
  aimed = never;
}
