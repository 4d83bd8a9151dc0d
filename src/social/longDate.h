#pragma once

#include <cstdint>
#include <string>

// A day as it is written here, "2026年12月23日". Milliseconds since 1970.
std::string longDate(int64_t millis);
std::string today();
std::string longDateTime(int64_t millis);  // "2026年12月23日9:05:00"
