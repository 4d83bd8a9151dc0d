#pragma once

#include "engine/align.h"
#include "engine/layout.h"

// Distances to the edges. Templates write one number for all, two for the sides and for top and bottom, or
// left, top, right and bottom.
struct Padding {
  float left = 0, top = 0, right = 0, bottom = 0;
  Vec2 size() const { return {left + right, top + bottom}; }
};
template <>
struct Read<Padding, void> {
  static void into(Padding& out, const Source& source);
};

// Arranges an object and everything in it anew: after a change to fields, such as the size of a font. Texts
// and children that change do this by themselves.
void rebuildLayout(SceneObject& object);

// Arranges its children; those that are hidden or ignored take no place.
class LayoutGroup : public Component {
 public:
  Padding padding;
  Align align = Align::TopLeft;  // of the children, where there is room left

  virtual Vec2 preferredSize() const = 0;  // around all children
  void rebuild();                          // after a change to the fields

  void created() override { rebuild(); }
  void childrenChanged() override { rebuild(); }

  static void members(Class&);

 protected:
  virtual void arrange() = 0;
  std::vector<SceneObject*> arranged() const;
  Rect inside() const;  // the padding
};

// One after the other.
class LineLayout : public LayoutGroup {
 public:
  float spacing = 0;
  bool stretch = false;  // children are as high as the row, or as wide as the column
  bool share = false;    // children share the whole length

  Vec2 preferredSize() const override;

  static void members(Class&);

 protected:
  explicit LineLayout(bool across) : across(across) {}
  void arrange() override;

 private:
  Vec2 sizeIn(const Rect& room, const SceneObject& child, size_t count) const;

  const bool across;
};

class HorizontalLayout : public LineLayout {
 public:
  HorizontalLayout() : LineLayout(true) {}
  static void members(Class&);
};

class VerticalLayout : public LineLayout {
 public:
  VerticalLayout() : LineLayout(false) {}
  static void members(Class&);
};

// In cells of the same size, row by row.
class GridLayout : public LayoutGroup {
 public:
  Vec2 cell{100, 100};
  Vec2 spacing;
  int columns = 0;  // 0 for as many as fit
  int rows = 0;     // fills columns of so many cells instead

  Vec2 preferredSize() const override;

  static void members(Class&);

 protected:
  void arrange() override;

 private:
  struct Counts {
    int across, down;
  };
  Counts counts(int children) const;
  Vec2 sizeOf(Counts counts) const;
};

// Layout groups leave this object alone.
class IgnoreLayout : public Component {
 public:
  static void members(Class&);
};
