/*
 * Turns colliders into outlines in world units and answers which of them lie at a place. A
 * collider has a seat in one shared list while it is shown; a search of the map first settles the
 * shapes of all seats, then compares them. The subclasses only give an outline in the object's own
 * units, and worldShape adds offset and transform. contains and touches work from fresh shapes
 * instead and need no seat.
 */
#include "engine/collider.h"

#include "engine/camera.h"
#include "engine/colliders.h"
#include "engine/meshRenderer.h"
#include "engine/spriteRenderer.h"
#include "engine/stage.h"

MEMBERS(Collider, Component, offset)
MEMBERS(BoxCollider, Collider, size)
MEMBERS(CircleCollider, Collider, radius)
MEMBERS(PolygonCollider, Collider, points)

// --- Who is there ---

void Colliders::enter(Collider& collider) {
  // The index is kept so that leave() finds the seat without a search. Shape and bounds stay empty
  // until the next settle(), while onMap is decided here, by whether the object has a box.
  collider.seat = seats.size();
  seats.push_back({collider, {}, {}, !collider.object().box()});
}

void Colliders::leave(Collider& collider) {
  // The last seat fills the gap, so its collider must learn its new index: with five seats,
  // leaving seat 1 moves the collider of seat 4 there and sets its number to 1. The order of the
  // seats therefore means nothing.
  const size_t seat = collider.seat;
  std::swap(seats[seat], seats.back());
  seats[seat].collider->seat = seat;
  seats.pop_back();
}

void Colliders::settle() {
  for (Seated& seated : seats) {
    seated.collider->worldShape(seated.shape);
    seated.bounds = seated.shape.bounds();
  }
}

void Collider::shown() {
  Colliders::enter(*this);
}

void Collider::hidden() {
  Colliders::leave(*this);
  // Contacts belong to objects, not to single colliders, so they end only with the last active
  // collider. This one no longer counts as active here, since hide() clears shown_ before it calls
  // hidden().
  for (const auto& other : object().components())
    if (other->active() && other->type().is(Class::of<Collider>())) return;
  partFromAll(object());
}

// --- Shapes ---

void Collider::worldShape(Shape& shape) const {
  // Seats reuse their shapes, so what the last call left must go before outline() fills in the new
  // one.
  shape.points.clear();
  shape.radius = 0;
  outline(shape);
  const Affine& place = object().toWorld();
  // The offset is added before the transform, so it turns and scales with the object.
  for (Vec2& point : shape.points) point = place(point + offset);
  // A circle stays a circle under uneven scaling and takes the larger factor: radius 0.5 on an
  // object scaled by 2 and 3 becomes 1.5.
  if (shape.radius > 0) shape.radius *= std::max(std::hypot(place.a, place.b), std::hypot(place.c, place.d));
}

void BoxCollider::outline(Shape& shape) const {
  Rect box{-size.x / 2, -size.y / 2, size.x, size.y};
  // Only when both sides are zero is the size taken from elsewhere: from the object's rect in the
  // interface or without a picture, else from the picture's bounds.
  if (size == Vec2{}) {
    const Visual* visual = get<Visual>();
    box = object().box() || !visual ? object().rect() : visual->bounds();
  }
  shape.points.assign({{box.x, box.y}, {box.right(), box.y}, {box.right(), box.top()}, {box.x, box.top()}});
}

void CircleCollider::outline(Shape& shape) const {
  // A circle is a single point with a radius around it.
  shape.points.assign(1, {});
  shape.radius = radius;
}

void PolygonCollider::outline(Shape& shape) const {
  // Points of its own come first. With neither points nor a sprite the shape stays empty, as
  // worldShape left it.
  if (!points.empty()) return void(shape.points = points);
  const SpriteRenderer* picture = get<SpriteRenderer>();
  if (!picture || !picture->sprite) return;
  // The outline is worked out again only when the sprite has changed, because this runs at every
  // settle().
  if (picture->sprite != known) {
    known = picture->sprite;
    spriteOutline = outlineOf(*known);
  }
  // Outline units are hundredths of the object's: a point at x 250 lands at 2.5, or at -2.5 when
  // flipped.
  const Vec2 scale{picture->flipX ? -0.01f : 0.01f, picture->flipY ? -0.01f : 0.01f};
  for (Vec2 point : spriteOutline) shape.points.push_back(point * scale);
}

void PolygonCollider::surround(const MeshRenderer& mesh) {
  std::vector<Vec2> sorted = mesh.vertices;
  // Both passes below rely on this order, by x and then by y.
  std::sort(sorted.begin(), sorted.end(), [](Vec2 a, Vec2 b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
  points.clear();
  // Along the lower side to the right and back along the upper one, leaving out what lies inside.
  auto follow = [this](auto from, auto to) {
    // Marks where this side begins, so that the second pass can't take away points of the first.
    const size_t start = points.size();
    for (; from != to; ++from) {
      // Drops the last point while the way over it turns right or goes straight on. From (0,0)
      // over (1,1) to (2,0) the cross product is -2, so (1,1) goes from the lower side.
      while (points.size() >= start + 2 &&
             Vec2::cross(points.back() - points[points.size() - 2], *from - points.back()) <= 0)
        points.pop_back();
      points.push_back(*from);
    }
    if (!points.empty()) points.pop_back();  // the other side begins with it
  };
  follow(sorted.begin(), sorted.end());
  follow(sorted.rbegin(), sorted.rend());
}

bool Collider::contains(Vec2 place) const {
  Shape shape;
  worldShape(shape);
  return shape.contains(place);
}

bool Collider::touches(const Collider& other) const {
  Shape own, others;
  worldShape(own);
  other.worldShape(others);
  return own.touches(others);
}

// --- Searching ---

namespace {

template <class F>
void eachOnMap(const std::string& layer, F visit) {
  // The number is looked up once, before the loop; -1 stands for all layers.
  const int wanted = layer.empty() ? -1 : layerNumber(layer);
  // visit runs while the seats are being walked through, so it must not show or hide a collider.
  Colliders::settle();
  for (const Colliders::Seated& seated : Colliders::all())
    if (seated.onMap && (wanted < 0 || seated.collider->object().layerIndex() == wanted)) visit(seated);
}

// What the player sees of the object: its own picture, else one below it, else the one it belongs to.
const WorldVisual* pictureOf(const SceneObject& object) {
  for (const WorldVisual* visual : object.inChildren<WorldVisual>())
    if (visual->active()) return visual;
  return object.inParents<WorldVisual>();
}

struct Seen {
  SceneObject* object;
  const WorldVisual* picture;
};

// Tells whether a comes before b: by the stage when both have a picture, otherwise the one with a
// picture, and without any the one with the smaller depth.
bool isOver(const Seen& a, const Seen& b) {
  if (a.picture && b.picture) return Stage::isOver(*a.picture, *b.picture);
  if (a.picture || b.picture) return a.picture;
  return a.object->worldDepth() < b.object->worldDepth();
}

}  // namespace

std::vector<Ref<Collider>> Collider::at(Vec2 place, const std::string& layer) {
  return within(place, 0, layer);
}

std::vector<Ref<Collider>> Collider::within(Vec2 center, float radius, const std::string& layer) {
  const Shape circle{{center}, radius};
  const Rect bounds = circle.bounds();
  std::vector<Ref<Collider>> found;
  eachOnMap(layer, [&](const Colliders::Seated& seated) {
    // The bounds are compared first, as the cheaper test.
    if (seated.bounds.overlaps(bounds) && seated.shape.touches(circle)) found.push_back(seated.collider);
  });
  return found;
}

std::vector<SceneObject*> Collider::topmostAt(Vec2 place) {
  std::vector<Seen> seen;
  for (const Ref<Collider>& collider : at(place)) {
    SceneObject* object = &collider->object();
    // An object with several colliders at the place is listed once.
    if (std::none_of(seen.begin(), seen.end(), [&](const Seen& one) { return one.object == object; }))
      seen.push_back({object, pictureOf(*object)});
  }
  // Objects that rank equally keep the order in which they were found.
  std::stable_sort(seen.begin(), seen.end(), &isOver);
  std::vector<SceneObject*> objects;
  for (const Seen& one : seen) objects.push_back(one.object);
  return objects;
}
