#pragma once

#include <vector>

#include "engine/component.h"
#include "map/cell.h"

// The rings that spread where something presses the sea: a small field of water around the last press, in
// which each point follows its neighbours. After a while it lies still again.
class WaterCamera : public Component {
 public:
  // Places are on the ground, where y counts twice as much as in the picture.
  void ForceDrawMesh(Vec2 place, float size);
  bool moves() const { return calmAfter > 0; }
  float lean(Vec2 place) const;  // of the surface, towards the light

  void physics() override;
  static void members(Class&);

 private:
  void moveTo(Vec2 place);
  float heightAt(Vec2 place) const;

  static constexpr int side = 64;          // points
  static constexpr float spacing = 0.16f;  // between them, world units
  Grid<float> now{{side, side}}, before{{side, side}};
  Cell first;         // which point of the world the field begins with
  int calmAfter = 0;  // steps
};
