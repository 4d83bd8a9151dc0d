#include "engine/layoutGroup.h"

MEMBERS(LayoutGroup, Component, padding, align, rebuild)
MEMBERS(LineLayout, LayoutGroup, spacing, stretch, share, preferredSize)
MEMBERS(HorizontalLayout, LineLayout)
MEMBERS(VerticalLayout, LineLayout)
MEMBERS(GridLayout, LayoutGroup, cell, spacing, columns, rows, preferredSize)
MEMBERS(IgnoreLayout, Component)

void Read<Padding>::into(Padding& out, const Source& source) {
  const std::string text = source.text();
  double n[4];
  if (readNumbers(text, n, 1))
    n[1] = n[2] = n[3] = n[0];
  else if (readNumbers(text, n, 2))
    n[2] = n[0], n[3] = n[1];
  else if (!readNumbers(text, n, 4))
    source.fail("\"" + text + "\" is not one, two or four numbers");
  out = {float(n[0]), float(n[1]), float(n[2]), float(n[3])};
}

namespace {

// `corner` is the child's lower left one, in the parent.
void put(SceneObject& child, Vec2 corner, Vec2 size) {
  if (child.size() != size) child.setSize(size);
  child.setPosition({corner + child.box()->pivot * size, child.position().z});
}

}  // namespace

void rebuildLayout(SceneObject& object) {
  object.childrenChanged();
  for (int i = 0; i < object.childCount(); ++i) rebuildLayout(object.child(i));
}

void LayoutGroup::rebuild() {
  Layouts::add(*this, [](Component& group) { static_cast<LayoutGroup&>(group).arrange(); });
}

std::vector<SceneObject*> LayoutGroup::arranged() const {
  std::vector<SceneObject*> all;
  for (int i = 0; i < object().childCount(); ++i)
    if (SceneObject& child = object().child(i); child.active() && child.box() && !child.get<IgnoreLayout>())
      all.push_back(&child);
  return all;
}

Rect LayoutGroup::inside() const {
  const Rect box = object().rect();
  const Vec2 size = box.size() - padding.size();
  return {box.x + padding.left, box.y + padding.bottom, size.x, size.y};
}

// --- Lines ---

Vec2 LineLayout::preferredSize() const {
  Vec2 size;
  const auto children = arranged();
  for (const SceneObject* child : children) {
    const Vec2 own = child->size();
    size = across ? Vec2{size.x + own.x, std::max(size.y, own.y)}
                  : Vec2{std::max(size.x, own.x), size.y + own.y};
  }
  const float gaps = spacing * float(std::max<size_t>(children.size(), 1) - 1);
  return size + padding.size() + (across ? Vec2{gaps, 0} : Vec2{0, gaps});
}

Vec2 LineLayout::sizeIn(const Rect& room, const SceneObject& child, size_t count) const {
  Vec2 size = child.size();
  float &along = across ? size.x : size.y, &wide = across ? size.y : size.x;
  if (stretch) wide = across ? room.h : room.w;
  if (share) along = ((across ? room.w : room.h) - spacing * float(count - 1)) / float(count);
  return size;
}

void LineLayout::arrange() {
  const Rect room = inside();
  const auto children = arranged();
  Vec2 free = object().size() - preferredSize();
  if (share) free = {};
  const Vec2 part = fractions(align);
  Vec2 pen{room.x + free.x * part.x, room.top() - free.y * (1 - part.y)};
  for (SceneObject* child : children) {
    const Vec2 size = sizeIn(room, *child, children.size());
    if (across) {
      put(*child, {pen.x, room.y + (room.h - size.y) * part.y}, size);
      pen.x += size.x + spacing;
    } else {
      put(*child, {room.x + (room.w - size.x) * part.x, pen.y - size.y}, size);
      pen.y -= size.y + spacing;
    }
  }
}

// --- Grids ---

GridLayout::Counts GridLayout::counts(int children) const {
  const auto lines = [&](int length) { return (children + length - 1) / length; };
  if (rows > 0) return {lines(rows), std::min(rows, children)};
  const int fitting = int((inside().w + spacing.x + 0.01f) / std::max(1.0f, cell.x + spacing.x));
  const int across = columns > 0 ? columns : std::max(1, fitting);
  return {std::min(across, children), lines(across)};
}

Vec2 GridLayout::sizeOf(Counts counts) const {
  const Vec2 cells{float(counts.across), float(counts.down)};
  const Vec2 gaps{std::max(0.0f, cells.x - 1), std::max(0.0f, cells.y - 1)};
  return cells * cell + gaps * spacing;
}

Vec2 GridLayout::preferredSize() const {
  return sizeOf(counts(int(arranged().size()))) + padding.size();
}

void GridLayout::arrange() {
  const auto children = arranged();
  if (children.empty()) return;
  const Counts grid = counts(int(children.size()));
  const Rect room = inside();
  const Vec2 free = room.size() - sizeOf(grid), part = fractions(align), step = cell + spacing;
  const Vec2 corner{room.x + free.x * part.x, room.top() - free.y * (1 - part.y) - cell.y};
  for (int i = 0; i < int(children.size()); ++i) {
    const int column = rows > 0 ? i / grid.down : i % grid.across;
    const int row = rows > 0 ? i % grid.down : i / grid.across;
    put(*children[size_t(i)], corner + Vec2{float(column), -float(row)} * step, cell);
  }
}
