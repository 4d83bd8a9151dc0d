#pragma once

#include "engine/object.h"

// The dark around a window. Where one lies over another, only the upper one's is seen: two would hide the
// town.
class Shade : public Component {
 public:
  void shown() override;
  void hidden() override;
  static void members(Class&);

 private:
  static void showLatest();

  inline static std::vector<Ref<Shade>> open;  // in the order in which they have appeared
};
