#pragma once

#include "ui/BaseWindow.h"

class HeadCell;

// The friends' window. There is none yet.
class Friend : public BaseWindow {
 public:
  static Ref<Friend> instance;
  void select(Ref<HeadCell> /*cell*/) {}  // among the heads that it shows
};
inline Ref<Friend> Friend::instance;
