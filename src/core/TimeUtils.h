#pragma once

#include <cstdint>
#include <ctime>

#include "engine/class.h"

// A date and a time of day, in this device's time zone unless it is universal.
struct DateTime : std::tm {
  int millisecond = 0;
  bool universal = false;
};

// Times as the server writes them: seconds or milliseconds since 1970-01-01 UTC.
struct TimeUtils {
  static int64_t DateTimeToTimeStamp();      // now, in seconds
  static int64_t DateTimeToLongTimeStamp();  // now, in milliseconds
  static int64_t DateTimeToTimeStamp(DateTime dateTime);
  static int64_t DateTimeToLongTimeStamp(DateTime dateTime);
  static DateTime TimeStampToDateTime(int64_t timeStamp);
  static DateTime LongTimeStampToDateTime(int64_t longTimeStamp);
  static void members(Class&);
};
