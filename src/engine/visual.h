#pragma once

#include "engine/object.h"
#include "engine/painter.h"

// A component that can be seen.
class Visual : public Component {
 public:
  static constexpr unsigned marks = hVisual;

  // In the object's own units. Children are drawn after their parent, in their order.
  virtual void draw(Painter& painter) = 0;
  virtual void drawAfterChildren(Painter&) {}  // takes back a clip or an opacity
  // True when draw() changes how the children look. Others are skipped when their bounds() are off the
  // screen.
  virtual bool wrapsChildren() const { return false; }
  virtual Rect bounds() const {
    return object().rect();
  }  // of what draw() touches, in the object's own units
  // Whether a touch at this place, in the object's own units, hits what is drawn.
  virtual bool hits(Vec2 place) const { return touchable && bounds().contains(place); }

  bool touchable = true;  // false lets every touch through

  static void members(Class&);
};

// A visual in the world: sorted by layer, then order, then depth (z, far to near), then place in the tree.
class WorldVisual : public Visual {
 public:
  static constexpr unsigned marks = hVisual | hWorldVisual;

  std::string sortingLayer = "default";  // layers are drawn in the order in which they were named first
  int sortingOrder = 0;

  static void members(Class&);

 private:
  friend struct StageSeats;
  mutable uint32_t seat = 0;  // on the stage; 0 for none
};

// Orders world layers once for the whole game, from back to front.
void nameSortingLayers(const std::vector<std::string>& backToFront);
