// What lies under a point of the screen, from the eye into the depth.
#include <algorithm>

#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/pointer.h"

namespace {

using Hits = std::vector<Ref<SceneObject>>;

// The point is brought into the object's own units, and one active visual that it hits is enough.
// The flag must be tested before the static_cast, which checks nothing itself.
bool isHit(const SceneObject& object, Vec2 place) {
  const Vec2 own = object.fromWorld(place);
  for (const auto& component : object.components()) {
    if (!(component->type().handles & hVisual) || !component->active()) continue;
    bool hit = false;
    guarded([&] { hit = static_cast<const Visual&>(*component).hits(own); });
    if (hit) return true;
  }
  return false;
}

// One active component that refuses the place is enough to let the touch through.
bool letsThrough(const SceneObject& object, Vec2 place) {
  bool through = false;
  for (const auto& component : object.components())
    if (component->type().handles & hLocation && component->active())
      guarded([&] { through |= !component->IsRaycastLocationValid(place); });
  return through;
}

// Against the order of drawing. What lets a touch through does so for everything below it; it is asked only
// when something there is hit.
void collect(const SceneObject& object, Vec2 place, Hits& hits) {
  if (!object.activeInScene()) return;
  const size_t before = hits.size();
  // The last child is drawn on top, so it comes first, and the object itself follows its children.
  for (int i = object.childCount(); i--;) {
    const SceneObject& child = object.child(i);
    // A canvas further down is left out, because interfaceUnder starts from each canvas itself and
    // would collect it twice.
    if (!child.has(hDrawsTree) || !child.get<Canvas>()) collect(child, place, hits);
  }
  if (object.has(hVisual) && isHit(object, place)) hits.push_back(const_cast<SceneObject*>(&object));
  // Drops only what this object and those below it added: with 2 hits before and 3 new ones, the
  // first 2 stay.
  if (hits.size() > before && object.has(hLocation) && letsThrough(object, place)) hits.resize(before);
}

// Cameras that draw later are nearer to the eye.
template <class F>
void eachCamera(Vec2 screen, F visit) {
  const auto cameras = Camera::all();
  for (size_t i = cameras.size(); i--;)
    if (!cameras[i]->target && cameras[i]->view().contains(screen)) visit(*cameras[i]);
}

bool sees(const Camera& camera, const SceneObject& object) {
  // The shift comes before the &: for layer 3 this reads bit 3 of the camera's layers.
  return camera.layerBits() >> object.layerIndex() & 1;
}

}  // namespace

// The nearest comes first: canvases on the screen from the last to the first, then those in the
// world, camera by camera.
std::vector<Ref<SceneObject>> Input::interfaceUnder(Vec2 screen) {
  Hits hits;
  const auto canvases = Canvas::all();
  for (size_t i = canvases.size(); i--;)
    if (canvases[i]) collect(canvases[i]->object(), canvases[i]->fromScreen(screen), hits);
  eachCamera(screen, [&](const Camera& camera) {
    const auto inWorld = WorldCanvas::all();
    for (size_t i = inWorld.size(); i--;)
      if (sees(camera, inWorld[i]->object()))
        collect(inWorld[i]->object(), camera.toWorld(screen).xy(), hits);
  });
  return hits;
}

std::vector<Ref<SceneObject>> Input::under(Vec2 screen) {
  Hits hits = interfaceUnder(screen);
  eachCamera(screen, [&](const Camera& camera) {
    const Vec2 place = camera.toWorld(screen).xy();
    // Added behind the interface, so the first hit is still the nearest. An object that lets the
    // touch through is passed over, and the ones after it still count.
    for (SceneObject* object : Collider::topmostAt(place))
      if (sees(camera, *object) && !letsThrough(*object, place)) hits.push_back(object);
  });
  return hits;
}

// The interface covers the world, which takes longer to search.
Ref<SceneObject> Input::topmost(Vec2 screen) {
  auto hits = interfaceUnder(screen);
  // Searches the colliders only when no interface was hit; under then asks the interface once
  // more.
  if (hits.empty()) hits = under(screen);
  return hits.empty() ? nullptr : hits.front();
}

// On a canvas the result is in that canvas's units, elsewhere in the world's as the main camera
// sees it. Without a camera the screen point comes back unchanged.
Vec2 Input::placeFor(const SceneObject& object, Vec2 screen) {
  if (const Canvas* canvas = object.inParents<Canvas>()) return canvas->fromScreen(screen);
  const Ref<Camera> camera = Camera::main();
  return camera ? camera->toWorld(screen).xy() : screen;
}
