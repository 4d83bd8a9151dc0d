#pragma once

#include "engine/object.h"

class Figure;

// The thief in the town. A tap drives him away.
class mapStealNPCCell : public Component {
 public:
  void InitStealNpcCell(Vec2 vec2);
  static float reCalculatePointZ(Vec2 vec2);  // among the buildings
  void runAway();

  void OnPointerClick(const PointerEvent& eventData) override;
  static void members(Class&);

 private:
  Bound<Figure> figure;
  Bound<SceneObject> sign;  // that he can be tapped
};
