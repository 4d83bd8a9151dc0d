#include "core/parse.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace {

std::string_view withoutBlanks(std::string_view text) {
  const char* blanks = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

template <class Number>
std::optional<Number> number(std::string_view text) {
  text = withoutBlanks(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number value{};
  const char* end = text.data() + text.size();
  const auto [stop, problem] = std::from_chars(text.data(), end, value);
  if (problem != std::errc() || stop != end) return {};
  return value;
}

template <class Number>
Number needed(std::optional<Number> number, std::string_view text) {
  if (!number) throw std::invalid_argument("\"" + std::string(text) + "\" is no number");
  return *number;
}

}  // namespace

std::string trimmed(std::string_view text) {
  return std::string(withoutBlanks(text));
}

std::vector<std::string> split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.emplace_back(text.substr(0, end));
  pieces.emplace_back(text);
  return pieces;
}

std::optional<int> wholeNumber(std::string_view text) {
  return number<int>(text);
}

std::optional<int> wholeNumber(double number) {
  const int whole = int(std::clamp(number, -2147483648.0, 2147483647.0));
  return whole == number ? std::optional(whole) : std::nullopt;
}

std::string digits(double number) {
  char text[400];
  return {text, std::to_chars(text, std::end(text), number, std::chars_format::fixed).ptr};
}

std::optional<float> decimalNumber(std::string_view text) {
  const auto value = number<float>(text);
  return value && std::isfinite(*value) ? value : std::nullopt;
}

int needWholeNumber(std::string_view text) {
  return needed(wholeNumber(text), text);
}
float needDecimalNumber(std::string_view text) {
  return needed(decimalNumber(text), text);
}
