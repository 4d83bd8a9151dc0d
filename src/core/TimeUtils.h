#pragma once

#include <cstdint>
#include <ctime>
#include <string>

#include "engine/class.h"

// A date and a time of day, in this device's time zone unless it is universal.
struct DateTime : std::tm {
  int millisecond = 0;
  bool universal = false;

  // "yyyy-MM-dd HH:mm:ss": each letter stands for a digit of the year, the month, ...; f for fractions.
  std::string written(std::string_view format = "yyyy-MM-dd HH:mm:ss") const;
};

// A date that a script hands on as it got it; else none.
const DateTime* dateIn(const Value& value);

// Scripts read day.year, day.month, day.day, day.hour, day.min and day.sec, and give a date as such a table.
template <>
struct Convert<DateTime> {
  static Value to(const DateTime& date);
  static DateTime from(const Value& value);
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
