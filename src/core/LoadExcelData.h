#pragma once

#include "engine/component.h"

// Starts the load of the tables, once per run, and refuses requests that come too soon after each other.
class LoadExcelData : public Component {
 public:
  inline static bool finished = false;

  static void LoadGameData();

  void started() override;
  static void members(Class&);
};
