#include "social/longDate.h"

#include "core/TimeUtils.h"
#include "engine/time.h"

std::string longDate(int64_t millis) {
  const DateTime day = TimeUtils::LongTimeStampToDateTime(millis);
  char text[64];
  std::strftime(text, sizeof text, "%Y年%-m月%-d日", &day);
  return text;
}

std::string today() {
  return longDate(Clock::localMillis());
}
