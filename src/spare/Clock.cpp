/*
 * Turns the three hands to the present time, once at the start and then in every frame.
 */
#include "spare/Clock.h"

#include "core/TimeUtils.h"
#include "engine/hotfix.h"

using WallClock = Tarn::Clock;

MEMBERS(Tarn::Clock, Component, hpointer, mpointer, spointer, started)

void WallClock::started() {
  HOTFIX(this);
  frame(0);
}

// The hands point to the right at 0 degrees.
void WallClock::frame(float) {
  const DateTime now = TimeUtils::LongTimeStampToDateTime(TimeUtils::DateTimeToLongTimeStamp());
  const float second = float(now.tm_sec) / 60, minute = (float(now.tm_min) + second) / 60;
  // The hour takes its share of minutes: 15:30 gives 3.5 / -12 * 360 + 90 = -15, just below the
  // right.
  hpointer->turn((float(now.tm_hour % 12) + minute) / -12 * 360 + 90);
  mpointer->turn(minute * -360 + 90);
  spointer->turn(second * -360 + 90);
}
