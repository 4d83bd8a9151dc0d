#pragma once

// The pass for a year. There is none yet.
struct AnnualPassManager {
  inline static bool canBuy = false;
};
