#pragma once

#include "engine/object.h"

// A short text that appears at a place, rises and fades away.
class TextTip : public Component {
 public:
  void init(std::string content, Vec3 position, float yOffset, float delay, std::function<void()> callback);
  void toDestory();

  static void members(Class&);
};
