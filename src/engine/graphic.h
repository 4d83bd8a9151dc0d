#pragma once

#include "engine/visual.h"

// What the interface is drawn with: pictures and texts in a colour.
class Graphic : public Visual {
 public:
  Color color;

  static void members(Class&);
};
