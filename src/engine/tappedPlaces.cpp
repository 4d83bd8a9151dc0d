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

}  // namespace

void TappedPlaces::watch() {
  constexpr double late = 3;  // an answer for which the player taps again
  std::erase_if(places, [](const Place& place) { return watched() - place.tapped > late; });
  for (Place& place : places) {
    const Ref<SceneObject> thing = thingAt(place.at);
    if (thing == place.there) continue;
    place.there = thing;
    place.change();
  }
}

bool TappedPlaces::takes(Vec2 at, const Ref<SceneObject>& hit) {
  Place* before = near(at);
  if (!before || thingAt(hit) == before->meant || !before->isNew()) return learn(at, hit), true;
  before->tapped = watched();
  ++before->swallowed;
  return false;
}

void TappedPlaces::learn(Vec2 at, const Ref<SceneObject>& hit) {
  constexpr size_t most = 4;  // each costs a look in every frame
  if (const Place* before = near(at)) places.erase(places.begin() + (before - places.data()));
  if (places.size() == most) places.erase(places.begin());
  const Ref<SceneObject> thing = thingAt(hit);
  places.push_back({.at = at, .meant = thing, .there = thing});
}

void TappedPlaces::outdate(const SceneObject& changed) {
  for (Place& place : places) {
    const auto concerns = [&](const Ref<SceneObject>& thing) { return thing && thing->isInside(changed); };
    if (!concerns(place.there) && !concerns(place.meant)) continue;
    place.meant = nullptr;
    place.change();
  }
}

TappedPlaces::Place* TappedPlaces::near(Vec2 at) {
  const auto found = std::find_if(places.rbegin(), places.rend(), [&](const Place& place) {
    return Vec2::distance(place.at, at) < trembling * Canvas::scale();
  });
  return found == places.rend() ? nullptr : &*found;
}

bool TappedPlaces::Place::isNew() const {
  constexpr double rhythm = 0.6, look = 0.5, reaction = 0.3;  // seconds
  constexpr int enough = 2;
  if (there == meant) return false;  // or there again, when a note has passed over it
  const double shown = watched() - changed;
  const bool tapsOn = watched() - tapped <= rhythm;
  const bool priced = there && there->inParents<Priced>();
  return tapsOn ? shown <= look || swallowed < enough || priced : shown <= reaction;
}

void TappedPlaces::Place::change() {
  changed = watched();
  swallowed = 0;
}
