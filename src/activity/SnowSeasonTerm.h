#pragma once

#include "ui/BaseWindow.h"

// A page of the snow season that explains something.
class SnowSeasonTerm : public BaseWindow {
 public:
  void show();
  void close();
  void hide();  // at once

  static void members(Class&);
};

class SnowSeasonBonusTerm : public SnowSeasonTerm {
 public:
  static void members(Class&);
};

class SnowSeasonRankTerm : public SnowSeasonTerm {
 public:
  static void members(Class&);
};
