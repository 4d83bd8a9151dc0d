/*
 * Turns milliseconds into numbers of local days, weeks, months and seasons, and such a day back
 * into the instant of its local midnight. Who remembers a day's number can let newDay compare it,
 * so that a limit renews at midnight and not 24 hours after its use.
 */
#include "calendar.h"

#include <ctime>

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
  // The local date is read as if it were UTC, so each day counts 86400 seconds even when the
  // clocks change.
  return timegm(&date) / 86400;
}

int64_t weekOf(int64_t time) {
  return (dayOf(time) + 3) / 7;  // 1970 began on a Thursday
}

int64_t monthOf(int64_t time) {
  const std::tm date = dateOf(time);
  return date.tm_year * 12 + date.tm_mon;
}

int64_t seasonsOf(int64_t time) {
  return (monthOf(time) + 1) / 3;
}

int seasonOf(int64_t time) {
  return int(seasonsOf(time) % 4);
}

int64_t beginOf(int64_t day) {
  std::tm midnight{.tm_mday = int(day) + 1, .tm_year = 70, .tm_isdst = -1};
  return int64_t(mktime(&midnight)) * 1000;
}

int64_t endOfDay(int64_t time) {
  return beginOf(dayOf(time) + 1);
}

int64_t endOfWeek(int64_t time) {
  // In week 0 this gives 1 * 7 - 3 = 4, the Monday 5 January 1970.
  return beginOf((weekOf(time) + 1) * 7 - 3);
}

bool isAnother(int64_t present, int64_t remembered) {
  return present != remembered && present != remembered - 1;
}

bool turnsTo(int64_t present, int64_t& remembered) {
  const bool turns = isAnother(present, remembered);
  if (turns) remembered = present;
  return turns;
}

bool newDay(int64_t& remembered, int64_t time) {
  return turnsTo(dayOf(time), remembered);
}
