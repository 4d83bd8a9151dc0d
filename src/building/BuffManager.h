#pragma once

#include <memory>
#include <vector>

// What speeds up the buildings for a time. Nothing does yet.
struct BuffManager {
  struct Buff {
    int id = 0;
  };
  using Buffs = std::vector<std::shared_ptr<Buff>>;

  inline static Buffs buffList;                   // in force
  static bool updateBuffTime() { return false; }  // true when one has just ended
};
