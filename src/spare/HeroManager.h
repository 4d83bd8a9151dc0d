#pragma once

#include "engine/class.h"

// The roster and the window of heroes under an older name, by which scripts know them.
struct HeroManager {
  static void backToEdit();  // to the cards
  static void members(Class&);
};
