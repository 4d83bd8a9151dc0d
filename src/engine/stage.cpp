#include "engine/stage.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/scene.h"

namespace {

using Seat = uint32_t;  // 0 is none

struct Sitting {
  Ref<WorldVisual> visual;
  uint64_t rank = 0;           // sorting layer, order and depth
  uint64_t place = 0;          // grows with the place in the tree
  Seat before = 0, after = 0;  // the neighbours in the tree; seat 0 comes before the first and after the last
  int order = 0;
  uint8_t layer = 0;
  bool stale = false;
};

// By seat.
std::vector<Sitting> sitting(1);
std::vector<Rect> bounds(1);
std::vector<uint8_t> misplaced(1);  // has to leave its place in `inOrder`

std::vector<Seat> inOrder, merged;  // from back to front
std::vector<Seat> stale, joining, gone, empty;

std::vector<std::string>& layers() {
  static std::vector<std::string> names{"default"};
  return names;
}

uint8_t layerOf(const std::string& name) {
  auto& all = layers();
  const auto found = std::find(all.begin(), all.end(), name);
  if (found != all.end()) return uint8_t(found - all.begin());
  if (all.size() == 255) throw std::length_error("more than 255 sorting layers");
  all.push_back(name);
  return uint8_t(all.size() - 1);
}

// Numbers that grow as the visual comes nearer to the eye.
uint64_t rankOf(uint8_t layer, int order, float depth) {
  const uint32_t bits = std::bit_cast<uint32_t>(-depth);
  const uint32_t near = bits >> 31 ? ~bits : bits | 0x80000000u;
  constexpr int most = 1 << 23;
  return uint64_t(layer) << 56 | uint64_t(std::clamp(order, -most, most - 1) + most) << 32 | near;
}

bool drawnSooner(Seat a, Seat b) {
  const Sitting &x = sitting[a], &y = sitting[b];
  return x.rank != y.rank ? x.rank < y.rank : x.place < y.place;
}

// --- Places in the tree ---

constexpr uint64_t gap = 1 << 20;

void spreadPlaces() {
  uint64_t place = 0;
  for (Seat seat = sitting[0].after; seat; seat = sitting[seat].after) sitting[seat].place = place += gap;
}

void sitAfter(Seat seat, Seat before) {
  const Seat after = sitting[before].after;
  auto room = [&] { return after ? sitting[after].place - sitting[before].place : 2 * gap; };
  if (room() < 2) spreadPlaces();
  sitting[seat].place = sitting[before].place + room() / 2;
  sitting[seat].before = before;
  sitting[seat].after = after;
  sitting[before].after = sitting[after].before = seat;
}

void standUp(Seat seat) {
  const Sitting& old = sitting[seat];
  sitting[old.before].after = old.after;
  sitting[old.after].before = old.before;
}

}  // namespace

// The seats of a visual's neighbours in the tree.
struct StageSeats {
  static Seat& of(const WorldVisual& visual) { return visual.seat; }

  // Of the last of the object's first `count` components.
  static Seat last(const SceneObject& object, size_t count) {
    if (!object.has(hWorldVisual)) return 0;
    for (size_t i = count; i--;) {
      const Component& component = *object.components()[i];
      if (!(component.type().handles & hWorldVisual)) continue;
      if (Seat seat = of(static_cast<const WorldVisual&>(component))) return seat;
    }
    return 0;
  }

  static Seat lastBelow(const SceneObject& object) {
    if (!object.activeInScene()) return 0;
    if (!object.has(hDrawsTree))
      for (int i = object.childCount(); i--;)
        if (Seat seat = lastBelow(object.child(i))) return seat;
    return last(object, object.components().size());
  }

  static Seat before(const WorldVisual& visual) {
    const SceneObject* object = &visual.object();
    const auto& own = object->components();
    const auto at =
        std::find_if(own.begin(), own.end(), [&](const auto& one) { return one.get() == &visual; });
    if (Seat seat = last(*object, size_t(at - own.begin()))) return seat;
    for (; object->parent(); object = object->parent()) {
      const SceneObject& parent = *object->parent();
      for (int i = object->siblingIndex(); i--;)
        if (Seat seat = lastBelow(parent.child(i))) return seat;
      if (Seat seat = last(parent, parent.components().size())) return seat;
    }
    const auto roots = Scene::roots();
    for (auto root = std::find(roots.rbegin(), roots.rend(), object); root != roots.rend(); ++root)
      if (*root != object)
        if (Seat seat = lastBelow(**root)) return seat;
    return 0;
  }
};

// --- Coming, going and moving ---

namespace {

void notice(Seat seat) {
  if (!seat || sitting[seat].stale) return;
  sitting[seat].stale = true;
  stale.push_back(seat);
}

void look(Seat seat) {
  Sitting& s = sitting[seat];
  const WorldVisual* visual = s.visual.get();
  if (!visual) return;
  guarded([&] { bounds[seat] = visual->object().toWorld().bounds(visual->bounds()); });
  s.order = visual->sortingOrder;
  s.layer = layerOf(visual->sortingLayer);
  const uint64_t rank = rankOf(s.layer, s.order, visual->object().worldDepth());
  if (rank == s.rank) return;
  s.rank = rank;
  if (misplaced[seat]) return;
  misplaced[seat] = true;
  joining.push_back(seat);
}

// Takes out what has gone or changed its rank, and puts the latter in again.
void sortChanges() {
  if (joining.empty() && gone.empty()) return;
  std::erase_if(inOrder, [](Seat seat) { return misplaced[seat]; });
  std::erase_if(joining, [](Seat seat) { return !sitting[seat].visual; });
  std::sort(joining.begin(), joining.end(), drawnSooner);
  merged.clear();
  auto from = inOrder.begin();
  for (Seat seat : joining) {
    const auto to = std::lower_bound(from, inOrder.end(), seat, drawnSooner);
    merged.insert(merged.end(), from, to);
    merged.push_back(seat);
    misplaced[seat] = false;
    from = to;
  }
  merged.insert(merged.end(), from, inOrder.end());
  inOrder.swap(merged);
  joining.clear();
  for (Seat seat : gone) misplaced[seat] = false;
  empty.insert(empty.end(), gone.begin(), gone.end());
  gone.clear();
}

void settle() {
  for (size_t i = 0; i < stale.size(); ++i) {
    sitting[stale[i]].stale = false;
    look(stale[i]);
  }
  stale.clear();
  sortChanges();
}

// Below a canvas, or beside it on the same object.
bool drawnByTree(const WorldVisual& visual) {
  const SceneObject& own = visual.object();
  for (auto* above = visual.type().handles & hDrawsTree ? own.parent() : &own; above; above = above->parent())
    if (above->has(hDrawsTree)) return true;
  return false;
}

}  // namespace

void Stage::enter(WorldVisual& visual) {
  Seat& own = StageSeats::of(visual);
  if (own || drawnByTree(visual)) return;
  const Seat before = StageSeats::before(visual);
  if (empty.empty()) {
    empty.push_back(Seat(sitting.size()));
    sitting.emplace_back();
    bounds.emplace_back();
    misplaced.push_back(false);
  }
  own = empty.back();
  empty.pop_back();
  sitting[own] = {visual};
  sitAfter(own, before);
  notice(own);
}

void Stage::leave(WorldVisual& visual) {
  Seat& own = StageSeats::of(visual);
  if (!own) return;
  standUp(own);
  sitting[own].visual = nullptr;
  misplaced[own] = true;
  gone.push_back(own);
  own = 0;
}

void Stage::moved(const SceneObject& object) {
  for (const auto& component : object.components())
    if (component->type().handles & hWorldVisual)
      notice(StageSeats::of(static_cast<const WorldVisual&>(*component)));
}

void Stage::replanted(const SceneObject& object) {
  if (!object.activeInScene()) return;
  if (object.has(hWorldVisual))
    for (const auto& component : object.components())
      if (component->type().handles & hWorldVisual && component->active()) {
        leave(static_cast<WorldVisual&>(*component));
        enter(static_cast<WorldVisual&>(*component));
      }
  for (int i = 0; i < object.childCount(); ++i) replanted(object.child(i));
}

void Stage::lookAtAll() {
  for (Seat seat = sitting[0].after; seat; seat = sitting[seat].after) notice(seat);
}

void nameSortingLayers(const std::vector<std::string>& backToFront) {
  std::vector<std::string> old = std::exchange(layers(), {});
  auto add = [](const std::string& name) {
    if (std::find(layers().begin(), layers().end(), name) == layers().end()) layers().push_back(name);
  };
  if (std::find(backToFront.begin(), backToFront.end(), "default") == backToFront.end()) add("default");
  for (const std::string& name : backToFront) add(name);
  for (const std::string& name : old) add(name);
  Stage::lookAtAll();
}

// --- Drawing ---

void Stage::draw(Painter& painter, uint64_t layersShown) {
  settle();
  const Rect view = painter.visible();
  for (Seat seat : inOrder) {
    if (!bounds[seat].overlaps(view)) continue;
    const Sitting& s = sitting[seat];
    WorldVisual* visual = s.visual.get();
    if (!visual || !(layersShown >> visual->object().layerIndex() & 1)) continue;
    guarded([&] { visual->draw(painter); });
    if (visual->sortingOrder != s.order || visual->sortingLayer != layers()[s.layer]) notice(seat);
  }
  constexpr Seat inTurn = 32;
  static Seat turn = 0;
  turn = (turn + 1) % inTurn;
  for (Seat seat = turn; seat < sitting.size(); seat += inTurn)
    if (sitting[seat].visual) notice(seat);
}
