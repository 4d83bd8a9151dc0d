#pragma once

#include "engine/component.h"

// Testers hear the game's sounds with it: eight buttons in the corner of whatever object carries it. No
// screen of the game does.
class TextMusic : public Component {
 public:
  void created() override;
  static void members(Class&);
};
