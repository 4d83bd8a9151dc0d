#pragma once

#include <cstdint>
#include <string>

// Activities open month by month; this is the present month, or one ahead. Milliseconds since 1970.
struct Opening {
  int64_t from, to;
};
Opening openingOf(int64_t now, int ahead = 0);
std::string nameOfActivity(int id);
