#pragma once

#include <cstdint>

#include "engine/visual.h"

// Everything that is shown in the world, in the order in which it is drawn, and where it is. What lies off
// the screen costs no more than a look at its bounds.
class Stage {
 public:
  // Draws what the painter can see of these object layers, one bit each.
  static void draw(Painter& painter, uint64_t layers);
  // Fields of visuals change without a word. What is on the screen is looked at as it is drawn, and the rest
  // in turn over the next frames; this looks at everything now.
  static void lookAtAll();
  static bool isOver(const WorldVisual& a, const WorldVisual& b);  // nearer to the eye

  // --- Told by the scene objects ---
  static void enter(WorldVisual& visual);
  static void leave(WorldVisual& visual);
  static void moved(const SceneObject& object);
  static void replanted(const SceneObject& object);  // to another place in the tree, with all below it
};
