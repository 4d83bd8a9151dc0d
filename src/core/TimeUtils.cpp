#include "core/TimeUtils.h"

#include "engine/hotfix.h"
#include "engine/time.h"

MEMBERS(TimeUtils, void, (DateTimeToTimeStamp, int64_t(), int64_t(DateTime)),
        (DateTimeToLongTimeStamp, int64_t(), int64_t(DateTime)), TimeStampToDateTime, LongTimeStampToDateTime)

int64_t TimeUtils::DateTimeToTimeStamp() {
  HOTFIX_VALUE();
  return Clock::localMillis() / 1000;
}

int64_t TimeUtils::DateTimeToLongTimeStamp() {
  HOTFIX_VALUE();
  return Clock::localMillis();
}

int64_t TimeUtils::DateTimeToTimeStamp(DateTime dateTime) {
  HOTFIX_VALUE(dateTime);
  return DateTimeToLongTimeStamp(dateTime) / 1000;
}

int64_t TimeUtils::DateTimeToLongTimeStamp(DateTime dateTime) {
  HOTFIX_VALUE(dateTime);
  dateTime.tm_isdst = -1;  // the time zone's rules say it
  const int64_t second = dateTime.universal ? timegm(&dateTime) : std::mktime(&dateTime);
  return second * 1000 + dateTime.millisecond;
}

DateTime TimeUtils::TimeStampToDateTime(int64_t timeStamp) {
  HOTFIX_VALUE(timeStamp);
  return LongTimeStampToDateTime(timeStamp * 1000);
}

DateTime TimeUtils::LongTimeStampToDateTime(int64_t longTimeStamp) {
  HOTFIX_VALUE(longTimeStamp);
  DateTime local{};
  local.millisecond = int((longTimeStamp % 1000 + 1000) % 1000);
  const std::time_t second = (longTimeStamp - local.millisecond) / 1000;
  localtime_r(&second, &local);
  return local;
}
