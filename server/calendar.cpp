#include "calendar.h"

#include <ctime>
#include <utility>

int64_t dayOf(int64_t time) {
  const std::time_t seconds = time / 1000;
  std::tm date{};
  localtime_r(&seconds, &date);
  return timegm(&date) / 86400;
}

int64_t endOfDay(int64_t time) {
  const std::time_t seconds = time / 1000;
  std::tm date{};
  localtime_r(&seconds, &date);
  std::tm midnight{
      .tm_mday = date.tm_mday + 1, .tm_mon = date.tm_mon, .tm_year = date.tm_year, .tm_isdst = -1};
  return int64_t(mktime(&midnight)) * 1000;
}

bool newDay(int64_t& remembered, int64_t time) {
  const int64_t day = dayOf(time);
  return std::exchange(remembered, day) != day;
}
