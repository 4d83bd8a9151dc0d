#pragma once

#include <cstdint>
#include <ctime>

#include "engine/class.h"

// Times as the server writes them: seconds or milliseconds since 1970-01-01 UTC.
struct TimeUtils {
  static int64_t DateTimeToTimeStamp();      // now, in seconds
  static int64_t DateTimeToLongTimeStamp();  // now, in milliseconds
  // A date and time of this device's time zone.
  static int64_t DateTimeToTimeStamp(std::tm local);
  static std::tm TimeStampToDateTime(int64_t timeStamp);
  static std::tm LongTimeStampToDateTime(int64_t longTimeStamp);
  static void members(Class&);
};
