#pragma once

#include "engine/object.h"

// The dark around a window. Where one lies over another, only the upper one's is seen: two would hide the
// town.
class Shade : public Component {
 public:
  // The window is opened from the town and from other windows, and darkens only these.
  bool onWindows = false;

  void shown() override;
  void hidden() override;
  void lateFrame() override;
  static void members(Class&);

 private:
  bool isNeeded() const;
  static void showUppermost();

  inline static std::vector<Ref<Shade>> open;
};
