/*
 * Writes milliseconds since 1970 as Chinese dates through strftime, where the "-" in "%-m", "%-d"
 * and "%-H" drops the leading zero; minutes and seconds keep two digits.
 */
#include "social/longDate.h"

#include "core/TimeUtils.h"
#include "engine/time.h"

namespace {

std::string written(int64_t millis, const char* form) {
  const DateTime time = TimeUtils::LongTimeStampToDateTime(millis);
  char text[64];
  std::strftime(text, sizeof text, form, &time);
  return text;
}

}  // namespace

std::string longDate(int64_t millis) {
  return written(millis, "%Y年%-m月%-d日");
}

std::string longDateTime(int64_t millis) {
  return written(millis, "%Y年%-m月%-d日%-H:%M:%S");
}

std::string today() {
  return longDate(Clock::localMillis());
}
