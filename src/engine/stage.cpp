#include "engine/stage.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "engine/rankList.h"
#include "engine/scene.h"

namespace {

using Seat = uint32_t;  // 0 is none

struct Seated {
  Ref<WorldVisual> visual;
  Rect bounds;        // in the world
  uint64_t rank = 0;  // sorting layer, order and depth
  int order = 0;
  uint8_t layer = 0;
  bool stale = false;
  bool misplaced = true;  // not in `line`, or at a wrong place there
  uint32_t index = 0;     // in `line`
};
std::vector<Seated> seats(1);
RankList treePlaces;

// From back to front. The bounds lie here too, so that one quick walk finds what is on the screen.
struct Placed {
  Rect bounds;
  Seat seat;
};
std::vector<Placed> line, newLine;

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

// Numbers that grow as a visual comes nearer to the eye.
uint64_t rankOf(uint8_t layer, int order, float depth) {
  const uint32_t bits = std::bit_cast<uint32_t>(-depth);
  const uint32_t near = bits >> 31 ? ~bits : bits | 0x80000000u;
  constexpr int most = 1 << 23;
  return uint64_t(layer) << 56 | uint64_t(std::clamp(order, -most, most - 1) + most) << 32 | near;
}

bool drawnSooner(Seat a, Seat b) {
  if (seats[a].rank != seats[b].rank) return seats[a].rank < seats[b].rank;
  return treePlaces.number(a) < treePlaces.number(b);
}

// --- Keeping up with changes ---

void notice(Seat seat) {
  if (!seat || std::exchange(seats[seat].stale, true)) return;
  stale.push_back(seat);
}

void look(Seat seat) {
  Seated& s = seats[seat];
  s.stale = false;
  const WorldVisual* visual = s.visual.get();
  if (!visual) return;
  s.bounds = visual->object().toWorld().bounds(visual->bounds());
  s.order = visual->sortingOrder;
  s.layer = layerOf(visual->sortingLayer);
  const uint64_t rank = rankOf(s.layer, s.order, visual->object().worldDepth());
  if (s.misplaced) {
    s.rank = rank;
  } else if (rank == s.rank) {
    line[s.index].bounds = s.bounds;
  } else {
    s.rank = rank;
    s.misplaced = true;
    joining.push_back(seat);
  }
}

// Takes out of the line what has gone or has another rank, and puts the latter in where it belongs now.
void lineUp() {
  if (joining.empty() && gone.empty()) return;
  std::erase_if(line, [](const Placed& one) { return seats[one.seat].misplaced; });
  std::erase_if(joining, [](Seat seat) { return !seats[seat].visual; });
  std::sort(joining.begin(), joining.end(), drawnSooner);
  newLine.clear();
  auto from = line.begin();
  for (Seat seat : joining) {
    const auto to = std::lower_bound(
        from, line.end(), seat, [](const Placed& one, Seat other) { return drawnSooner(one.seat, other); });
    newLine.insert(newLine.end(), from, to);
    newLine.push_back({seats[seat].bounds, seat});
    seats[seat].misplaced = false;
    from = to;
  }
  newLine.insert(newLine.end(), from, line.end());
  line.swap(newLine);
  for (uint32_t i = 0; i < line.size(); ++i) seats[line[i].seat].index = i;
  joining.clear();
  empty.insert(empty.end(), gone.begin(), gone.end());
  gone.clear();
}

void settle() {
  for (size_t i = 0; i < stale.size(); ++i) guarded([&] { look(stale[i]); });
  stale.clear();
  lineUp();
}

// Some of them in each frame, so that it takes a second or two for all.
void lookInTurn() {
  constexpr size_t each = 500;
  static Seat turn = 0;
  for (size_t i = 0; i < std::min(each, seats.size()); ++i) {
    turn = (turn + 1) % Seat(seats.size());
    if (seats[turn].visual) notice(turn);
  }
}

}  // namespace

// Finds the visual that comes before another one in the tree.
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
    auto root = std::find(roots.rbegin(), roots.rend(), object);
    while (root != roots.rend() && ++root != roots.rend())
      if (Seat seat = lastBelow(**root)) return seat;
    return 0;
  }
};

// --- Coming, going and moving ---

namespace {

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
    empty.push_back(Seat(seats.size()));
    seats.emplace_back();
  }
  own = empty.back();
  empty.pop_back();
  seats[own] = {visual};
  treePlaces.insert(own, before);
  joining.push_back(own);
  notice(own);
}

void Stage::leave(WorldVisual& visual) {
  Seat& own = StageSeats::of(visual);
  if (!own) return;
  treePlaces.remove(own);
  seats[own].visual = nullptr;
  seats[own].misplaced = true;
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
  for (Seat seat = 1; seat < seats.size(); ++seat)
    if (seats[seat].visual) notice(seat);
}

bool Stage::isOver(const WorldVisual& a, const WorldVisual& b) {
  auto rank = [](const WorldVisual& one) {
    return rankOf(layerOf(one.sortingLayer), one.sortingOrder, one.object().worldDepth());
  };
  if (rank(a) != rank(b)) return rank(a) > rank(b);
  return treePlaces.number(StageSeats::of(a)) > treePlaces.number(StageSeats::of(b));
}

void nameSortingLayers(const std::vector<std::string>& backToFront) {
  const std::vector<std::string> old = std::exchange(layers(), {});
  auto add = [](const std::string& name) {
    if (std::find(layers().begin(), layers().end(), name) == layers().end()) layers().push_back(name);
  };
  if (std::find(backToFront.begin(), backToFront.end(), "default") == backToFront.end()) add("default");
  for (const std::string& name : backToFront) add(name);
  for (const std::string& name : old) add(name);
  Stage::lookAtAll();
}

// --- Drawing ---

void Stage::draw(Painter& painter, uint64_t objectLayers) {
  settle();
  const Rect view = painter.visible();
  for (const Placed& placed : line) {
    if (!placed.bounds.overlaps(view)) continue;
    const Seated& seated = seats[placed.seat];
    WorldVisual* visual = seated.visual.get();
    if (!visual || !(objectLayers >> visual->object().layerIndex() & 1)) continue;
    if (visual->sortingOrder != seated.order || visual->sortingLayer != layers()[seated.layer])
      notice(placed.seat);
    guarded([&] { visual->draw(painter); });
  }
  lookInTurn();
}
