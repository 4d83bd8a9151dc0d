#pragma once

#include <cstdint>
#include <string>

// A time that is left, in its two largest parts: "1小时5分".
std::string countdown(int64_t seconds);

// So many items for each started stretch of `rate` seconds.
int priceOfTime(int64_t seconds, int items, int rate);
