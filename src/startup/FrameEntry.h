#pragma once

#include "engine/component.h"

// The object "LoadGD", which carries the game's services through the whole run.
class FrameEntry : public Component {
 public:
  static Ref<FrameEntry> entry;
  static FrameEntry& Entry();

  void LoadData();  // begins to load the tables, once

  static void members(Class&);
};
