/*
 * Takes texts apart and reads numbers strictly: the whole trimmed text must be the number. The
 * optional readers answer none on failure, and the `need` functions build on them and throw
 * instead.
 */
#include "core/parse.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "engine/utf.h"

namespace {

template <class Number>
std::optional<Number> number(std::string_view text) {
  text = Utf::trimmed(text);
  // from_chars takes a minus but no plus, so one plus is dropped. "+-5" keeps its plus and thus
  // fails, where dropping it would give -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  Number value{};
  const char* end = text.data() + text.size();
  const auto [stop, problem] = std::from_chars(text.data(), end, value);
  // "12a" stops before the end and gives none, as does "2.5" read as an int.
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
  return std::string(Utf::trimmed(text));
}

std::string lowered(std::string text) {
  for (char& c : text)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return text;
}

std::vector<std::string> split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.emplace_back(text.substr(0, end));
  // What follows the last separator is a piece too, even when empty.
  pieces.emplace_back(text);
  return pieces;
}

std::optional<int> wholeNumber(std::string_view text) {
  return number<int>(text);
}

std::optional<int> wholeNumber(double number) {
  // Clamped first, because casting a double beyond the range of int is undefined. 3000000000
  // becomes 2147483647, differs from the input and gives none; so does 2.5.
  const int whole = int(std::clamp(number, -2147483648.0, 2147483647.0));
  return whole == number ? std::optional(whole) : std::nullopt;
}

std::string digits(double number) {
  // Fixed notation has no exponent: the largest double takes 309 digits.
  char text[400];
  return {text, std::to_chars(text, std::end(text), number, std::chars_format::fixed).ptr};
}

std::optional<double> decimalNumber(std::string_view text) {
  const auto value = number<double>(text);
  // from_chars also reads "inf" and "nan", which are no use as table values.
  return value && std::isfinite(*value) ? value : std::nullopt;
}

int needWholeNumber(std::string_view text) {
  return needed(wholeNumber(text), text);
}
float needDecimalNumber(std::string_view text) {
  return float(needed(decimalNumber(text), text));
}
