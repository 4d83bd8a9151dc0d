#pragma once

#include <string>

// How much the player has of something, beside what is needed: "9999", "12K".
inline std::string heldText(int held) {
  return held < 10000 ? std::to_string(held) : std::to_string(held / 1000) + "K";
}
