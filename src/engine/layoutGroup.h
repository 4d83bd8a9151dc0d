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

// Arranges its children; those that are hidden or ignored take no place.
class LayoutGroup : public Component {
 public:
  Padding padding;
  Align align = Align::TopLeft;

  void rebuild();  // after a change to the fields here
  virtual Vec2 preferredSize() const = 0;

  void created() override;
  void childrenChanged() override;

  static void members(Class&);

 protected:
  virtual void arrange() = 0;
  std::vector<SceneObject*> arranged() const;
};

// In a line.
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

// In rows of cells of the same size.
class GridLayout : public LayoutGroup {
 public:
  Vec2 cell{100, 100};
  Vec2 spacing;
  int columns = 0;  // 0 for as many as fit

  Vec2 preferredSize() const override;

  static void members(Class&);

 protected:
  void arrange() override;
};

// Makes its object as large as its text or its layout group needs.
class ContentFitter : public Component {
 public:
  bool horizontal = false, vertical = true;
  Vec2 least, most;  // limits; 0 for none

  void created() override;
  void childrenChanged() override;

  static void members(Class&);

 private:
  void fit();
};

// Layout groups leave this object alone.
class IgnoreLayout : public Component {
 public:
  static void members(Class&);
};
