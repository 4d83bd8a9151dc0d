#include "core/TimeUtils.h"

#include "engine/time.h"

MEMBERS(TimeUtils, void, (DateTimeToTimeStamp, int64_t()), DateTimeToLongTimeStamp)

int64_t TimeUtils::DateTimeToTimeStamp() {
  return Clock::localMillis() / 1000;
}

int64_t TimeUtils::DateTimeToLongTimeStamp() {
  return Clock::localMillis();
}

int64_t TimeUtils::DateTimeToTimeStamp(std::tm local) {
  local.tm_isdst = -1;
  return std::mktime(&local);
}

std::tm TimeUtils::TimeStampToDateTime(int64_t timeStamp) {
  const std::time_t time = timeStamp;
  std::tm local{};
  localtime_r(&time, &local);
  return local;
}

std::tm TimeUtils::LongTimeStampToDateTime(int64_t longTimeStamp) {
  return TimeStampToDateTime(longTimeStamp / 1000 - (longTimeStamp % 1000 < 0));
}
