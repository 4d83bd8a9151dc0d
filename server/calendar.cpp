#include "calendar.h"

#include <ctime>
#include <utility>

namespace {

std::tm dateOf(int64_t time) {
  const std::time_t seconds = time / 1000;
  std::tm date{};
  localtime_r(&seconds, &date);
  return date;
}

}  // namespace

int64_t dayOf(int64_t time) {
  std::tm date = dateOf(time);
  return timegm(&date) / 86400;
}

int seasonOf(int64_t time) {
  return (dateOf(time).tm_mon + 1) % 12 / 3;
}

int64_t weekOf(int64_t time) {
  return (dayOf(time) + 3) / 7;  // 1970 began on a Thursday
}

int64_t beginOf(int64_t day) {
  std::tm midnight{.tm_mday = int(day) + 1, .tm_year = 70, .tm_isdst = -1};
  return int64_t(mktime(&midnight)) * 1000;
}

int64_t endOfDay(int64_t time) {
  return beginOf(dayOf(time) + 1);
}

int64_t endOfWeek(int64_t time) {
  return beginOf((weekOf(time) + 1) * 7 - 3);
}

bool newDay(int64_t& remembered, int64_t time) {
  const int64_t day = dayOf(time);
  return std::exchange(remembered, day) != day;
}
