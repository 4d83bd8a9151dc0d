#pragma once

#include "engine/visual.h"

// A line through points, in the world or in the interface.
class LineRenderer : public WorldVisual {
 public:
  std::vector<Vec2> points;  // in the object's units
  float width = 0.1f;
  Color color;
  bool closed = false;

  void draw(Painter& painter) override;
  Rect bounds() const override;

  static void members(Class&);

 private:
  std::vector<Vertex> corners;  // kept for their memory
  std::vector<uint16_t> indices;
};
