#pragma once

#include <cstdint>
#include <string>

// How long something takes, or how long is left, as players read it. Windows differ in the units that they
// write, and choose one of the forms below.
struct TimeUnits {
  const char* days = "天";  // without it the hours go on
  const char* hours = "小时";
  const char* minutes = "分钟";
  const char* seconds = "秒";
};

// In its largest part alone: "59分钟".
std::string largestPart(int64_t seconds, const TimeUnits& units = {});
// In its two largest parts, with the seconds where there is only one: "1小时5分", "1小时0秒".
std::string countdown(int64_t seconds, const TimeUnits& units = {" 天", "小时", "分", "秒"});
// In all its parts: "1小时1分钟40秒".
std::string wholeTime(int64_t seconds);
// As on a clock: "01:02:05".
std::string clockText(int64_t seconds);
std::string twoDigits(int64_t number);  // at least: "05"
