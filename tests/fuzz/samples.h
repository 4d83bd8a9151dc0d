#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t most);

// Chance alone hardly ever makes a file that is worth reading, so that it begins with a whole one and harms
// it.
inline size_t harm(const std::string& sample, uint8_t* data, size_t size, size_t most) {
  constexpr size_t tooSmall = 16;
  if (size < tooSmall) size = sample.copy(reinterpret_cast<char*>(data), std::min(sample.size(), most));
  return LLVMFuzzerMutate(data, size, most);
}
