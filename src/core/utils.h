#pragma once

#include <cstdint>
#include <string>

// Small things that many features need.
struct utils {
  static std::string getSizeDes(int64_t size);  // "1.50K"; empty below one byte
};
