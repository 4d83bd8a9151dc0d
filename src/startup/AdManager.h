#pragma once

#include <string>

// Rewarded videos.
struct AdManager {
  static void onAdCallback(std::string resp);
};
