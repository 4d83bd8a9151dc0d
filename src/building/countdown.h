#pragma once

#include <cstdint>
#include <string>

// A time that is left, in its two largest parts: "1小时5分".
std::string countdown(int64_t seconds, const char* days = " 天", const char* hours = "小时");

// The same in its largest part only: "59 分钟".
std::string largestPart(int64_t seconds);

// As on a clock: "01:02:05".
std::string clockText(int64_t seconds);
std::string twoDigits(int64_t number);  // at least: "05"

// How long something will take, in all its parts: "1小时1分钟40秒".
std::string buildTimeText(int64_t seconds);

// So many items for each started stretch of `rate` seconds.
int priceOfTime(int64_t seconds, int items, int rate);
// A price as players see it: red when they have less of the item.
std::string priceText(int price, int item);
