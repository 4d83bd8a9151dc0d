#include "engine/value.h"

#include <charconv>
#include <cmath>
#include <sstream>

double Value::number() const {
  if (auto whole = std::get_if<int64_t>(&held)) return double(*whole);
  if (auto number = std::get_if<double>(&held)) return *number;
  if (auto truth = std::get_if<bool>(&held)) return *truth;
  if (auto text = std::get_if<std::string>(&held)) {
    double number = 0;
    std::from_chars(text->data(), text->data() + text->size(), number);
    return number;
  }
  return 0;
}

int64_t Value::whole() const {
  if (auto whole = std::get_if<int64_t>(&held)) return *whole;
  const double value = number();
  if (std::isnan(value)) return 0;
  constexpr double end = 9223372036854775808.0;
  return value >= end ? INT64_MAX : value < -end ? INT64_MIN : int64_t(value);
}

bool Value::truth() const {
  if (auto truth = std::get_if<bool>(&held)) return *truth;
  if (auto ref = std::get_if<AnyRef>(&held)) return bool(*ref);
  if (auto text = std::get_if<std::string>(&held)) return *text == "true";
  return held.index() > 3 || number() != 0;
}

std::string Value::text() const {
  if (auto text = std::get_if<std::string>(&held)) return *text;
  if (auto truth = std::get_if<bool>(&held)) return *truth ? "true" : "false";
  if (auto whole = std::get_if<int64_t>(&held)) return std::to_string(*whole);
  if (auto look = std::get_if<std::shared_ptr<Look>>(&held)) return (*look)->text();
  if (auto number = std::get_if<double>(&held)) {
    std::ostringstream out;
    out.precision(15);
    out << *number;
    return out.str();
  }
  return {};
}
