#pragma once

#include "engine/component.h"

// Ends the program at the back key, in scenes where nobody else takes it.
class ExitManager : public Component {
 public:
  void frame(float seconds) override;
  static void members(Class&);
};
