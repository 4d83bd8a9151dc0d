#pragma once

#include <functional>

#include "engine/object.h"

// A pop-up that goes when the player taps elsewhere.
class BlankOffToast : public Component {
 public:
  std::function<void()> OffCallback;  // instead of hiding it

  void blankOff();

  void destroyed() override;
  static void members(Class&);
};
