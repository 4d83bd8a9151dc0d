#include "core/TimeUtils.h"

#include <algorithm>

#include "engine/hotfix.h"
#include "engine/time.h"

MEMBERS(TimeUtils, void, (DateTimeToTimeStamp, int64_t(), int64_t(DateTime)),
        (DateTimeToLongTimeStamp, int64_t(), int64_t(DateTime)), TimeStampToDateTime, LongTimeStampToDateTime)

namespace {

int partOf(const DateTime& date, char letter) {
  switch (letter) {
    case 'y':
      return date.tm_year + 1900;
    case 'M':
      return date.tm_mon + 1;
    case 'd':
      return date.tm_mday;
    case 'H':
      return date.tm_hour;
    case 'm':
      return date.tm_min;
    case 's':
      return date.tm_sec;
    default:
      return date.millisecond;
  }
}

constexpr std::pair<std::string_view, char> parts[] = {{"year", 'y'}, {"month", 'M'}, {"day", 'd'},
                                                       {"hour", 'H'}, {"min", 'm'},   {"sec", 's'}};

struct DateLook : Look {
  const DateTime date;
  explicit DateLook(const DateTime& date) : date(date) {}
  Value get(std::string_view name) override {
    for (const auto& [part, letter] : parts)
      if (part == name) return {int64_t(partOf(date, letter))};
    return {};
  }
  void set(std::string_view, const Value&) override { throw std::logic_error("a date can't be changed"); }
  std::string text() const override { return date.written(); }
};

}  // namespace

std::string DateTime::written(std::string_view format) const {
  std::string text;
  for (size_t i = 0; i < format.size();) {
    const size_t end = std::min(format.find_first_not_of(format[i], i), format.size());
    if (std::string_view("yMdHmsf").find(format[i]) == std::string_view::npos) {
      text += format.substr(i, end - i);
    } else {
      const std::string number = std::to_string(partOf(*this, format[i]));
      if (number.size() < end - i) text.append(end - i - number.size(), '0');
      text += number;
    }
    i = end;
  }
  return text;
}

Value Convert<DateTime>::to(const DateTime& date) {
  return {std::make_shared<DateLook>(date)};
}

const DateTime* dateIn(const Value& value) {
  const auto* look = std::get_if<std::shared_ptr<Look>>(&value.held);
  const auto* date = look ? dynamic_cast<const DateLook*>(look->get()) : nullptr;
  return date ? &date->date : nullptr;
}

DateTime Convert<DateTime>::from(const Value& value) {
  if (const DateTime* date = dateIn(value)) return *date;
  auto given = value.as<std::map<std::string, int>>();
  DateTime date{};
  date.tm_year = given["year"] - 1900;
  date.tm_mon = given["month"] - 1;
  date.tm_mday = given["day"];
  date.tm_hour = given["hour"];
  date.tm_min = given["min"];
  date.tm_sec = given["sec"];
  return date;
}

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
