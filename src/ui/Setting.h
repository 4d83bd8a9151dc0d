#pragma once

#include "ui/BaseWindow.h"

class Text;

// The settings window: who plays here, and the way out of the game.
class Setting : public PlainWindow {
 public:
  void updateUserInfo();
  void onLogout();  // asks first
  void onQuit();    // likewise

  // Takes back what the features keep of the player who leaves: one list, in StaticClear.cpp. It may run
  // twice in a row.
  static void StaticClear();

  void started() override { updateUserInfo(); }
  static void members(Class&);

 private:
  Bound<Text> townName, level, idCode;
};
