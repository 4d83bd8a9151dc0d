#pragma once

#include <optional>

#include "engine/ref.h"
#include "map/cell.h"

class UBuilding;

// Looks for a place where a new building can stand.
class FreePlace {
 public:
  // Fields lie side by side, beginning with the last one. Others come near the middle of the screen or, where
  // that is full, beside a factory or a farm.
  std::optional<Cell> find(int type, Cell middle, const Ref<UBuilding>& lastField);

 private:
  struct Wanted;
  std::optional<Cell> beside(const UBuilding& other, const Wanted& wanted);

  Cell direction{0, 1};  // in which there was room the last time
};
