#pragma once

#include "engine/object.h"

// On the button that leads out of a panel which offers something: to use, to buy, to claim. When the line
// breaks before the server has answered, that may be done already. So the button presses itself then, before
// the player takes the offer a second time.
class BackOut : public Component {
 public:
  static void all(const SceneObject& screen);  // that can be seen there
  static void members(Class&);
};
