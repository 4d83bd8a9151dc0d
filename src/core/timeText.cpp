/*
 * Writes a number of seconds as text for players. partsOf() splits it into units and drops those
 * that are zero; the forms with unit names pick from its result or join it, while the clock form
 * pads plain numbers with zeros.
 */
#include "core/timeText.h"

#include <vector>

#include "engine/log.h"

namespace {

// All parts that are more than nothing, the largest first.
std::vector<std::string> partsOf(int64_t seconds, const TimeUnits& units) {
  // 90000 seconds give 1 day and 1 hour, or 25 hours where units.days is null.
  const int64_t hours = seconds / 3600;
  const struct {
    int64_t count;
    const char* name;
  } parts[] = {{units.days ? hours / 24 : 0, units.days},
               {units.days ? hours % 24 : hours, units.hours},
               {seconds / 60 % 60, units.minutes},
               {seconds % 60, units.seconds}};
  std::vector<std::string> texts;
  for (const auto& [count, name] : parts)
    if (count > 0) texts.push_back(str(count, name));
  return texts;
}

}  // namespace

std::string largestPart(int64_t seconds, const TimeUnits& units) {
  // Below one second partsOf() returns nothing, and front() needs at least one part.
  return seconds < 1 ? str(0, units.seconds) : partsOf(seconds, units).front();
}

std::string countdown(int64_t seconds, const TimeUnits& units) {
  // Only whole minutes go in: 3725 gives an hour and 2 minutes, 3600 an hour alone, so "0秒"
  // follows, and 45 no part at all.
  const auto parts = partsOf(seconds - seconds % 60, units);
  const std::string rest = str(seconds % 60, units.seconds);
  return parts.empty() ? rest : parts[0] + (parts.size() > 1 ? parts[1] : rest);
}

std::string wholeTime(int64_t seconds) {
  std::string text;
  for (const std::string& part : partsOf(seconds, {})) text += part;
  return text.empty() ? "0秒" : text;
}

std::string clockText(int64_t seconds) {
  return twoDigits(seconds / 3600) + ":" + twoDigits(seconds / 60 % 60) + ":" + twoDigits(seconds % 60);
}

std::string twoDigits(int64_t number) {
  return str(number < 10 ? "0" : "", number);
}
