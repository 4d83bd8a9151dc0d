#pragma once

#include "engine/object.h"

// The settings window, and the way out of the game.
class Setting : public Component {
 public:
  void onLogout();  // asks first
  void onQuit();    // likewise

  // Takes back what the features keep of the player who leaves: one list, in StaticClear.cpp. It may run
  // twice in a row.
  static void StaticClear();

  static void members(Class&);
};
