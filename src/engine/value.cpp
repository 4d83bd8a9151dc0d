/*
 * Reads a value of changing type as the number, truth or text that is asked for, and throws
 * WrongValue where its type doesn't allow that. Each reader tries the types that it can answer
 * directly; whole() and truth() leave the rest to number(). Show describes the refused value for
 * the message.
 */
#include "engine/value.h"

#include <cmath>
#include <sstream>

#include "engine/object.h"
#include "engine/scripts.h"

namespace {

// For messages.
struct Show {
  std::string operator()(std::monostate) const { return "nil"; }
  // Cut short, so that a long text doesn't flood the message.
  std::string operator()(const std::string& text) const { return "\"" + text.substr(0, 40) + "\""; }
  std::string operator()(const AnyRef& ref) const {
    const auto* component = dynamic_cast<const Component*>(ref.get());
    return component ? component->type().path : ref ? "an object" : "nil";
  }
  std::string operator()(const std::shared_ptr<Value::Function>&) const { return "a function"; }
  std::string operator()(const std::shared_ptr<Look>&) const { return "an object"; }
  std::string operator()(const std::shared_ptr<Values>&) const { return "a table"; }
  std::string operator()(const std::shared_ptr<Value::Pairs>&) const { return "a table"; }
  template <class T>
  std::string operator()(const T& plain) const {
    return Value{plain}.text();
  }
};

}  // namespace

WrongValue::WrongValue(std::string_view needed, const Value& given)
    : std::invalid_argument(str(needed, " is needed, not ", std::visit(Show(), given.held))) {}

bool isTable(const Value& value) {
  return std::holds_alternative<std::shared_ptr<Values>>(value.held) ||
         std::holds_alternative<std::shared_ptr<Value::Pairs>>(value.held);
}

bool isEmpty(const Value& value) {
  // A reference whose object has gone counts as empty, and so does a table without entries, in
  // whichever of its two forms it is held.
  if (const auto* object = std::get_if<AnyRef>(&value.held)) return !*object;
  if (const auto* list = std::get_if<std::shared_ptr<Values>>(&value.held)) return (*list)->empty();
  if (const auto* pairs = std::get_if<std::shared_ptr<Value::Pairs>>(&value.held)) return (*pairs)->empty();
  return value.none();
}

bool mayBeNil(const Value& value) {
  return !isTable(value) && !std::holds_alternative<int64_t>(value.held) &&
         !std::holds_alternative<double>(value.held) && !std::holds_alternative<std::string>(value.held);
}

void refuse(std::string_view needed, const Value& given) {
  throw WrongValue(needed, given);
}

// What is missing reads as 0, false and "", since arguments may be left out.
double Value::number() const {
  if (auto whole = std::get_if<int64_t>(&held)) return double(*whole);
  if (auto number = std::get_if<double>(&held)) return *number;
  double number = 0;
  const auto* text = std::get_if<std::string>(&held);
  // A text must hold a number that can be read. A truth value is refused, too: true does not pass
  // for 1.
  if (!none() && (!text || !readNumbers(*text, &number, 1))) throw WrongValue("a number", *this);
  return number;
}

int64_t Value::whole() const {
  // Not by way of a double, which has 53 bits for the digits and would round large whole numbers.
  if (auto whole = std::get_if<int64_t>(&held)) return *whole;
  const double value = number();
  if (std::isnan(value)) return 0;
  // 2^63, the first double too large for int64_t. A cast from beyond the range is undefined, so
  // both ends are held: 1e19 gives INT64_MAX. Fractions are cut off towards zero, so -2.7 gives
  // -2.
  constexpr double end = 9223372036854775808.0;
  return value >= end ? INT64_MAX : value < -end ? INT64_MIN : int64_t(value);
}

bool Value::truth() const {
  if (auto truth = std::get_if<bool>(&held)) return *truth;
  if (auto ref = std::get_if<AnyRef>(&held)) return bool(*ref);
  if (std::holds_alternative<std::shared_ptr<Look>>(held)) return true;
  const auto* text = std::get_if<std::string>(&held);
  if (text && (*text == "true" || *text == "false")) return *text == "true";
  // Depends on the order of the types in the variant: whatever stands behind the first four is
  // refused. A type put in before them shifts this limit.
  if (held.index() > 3) throw WrongValue("true or false", *this);
  return number() != 0;
}

std::string Value::text() const {
  if (auto text = std::get_if<std::string>(&held)) return *text;
  if (auto truth = std::get_if<bool>(&held)) return *truth ? "true" : "false";
  if (auto whole = std::get_if<int64_t>(&held)) return std::to_string(*whole);
  if (auto look = std::get_if<std::shared_ptr<Look>>(&held)) return (*look)->text();
  if (auto number = std::get_if<double>(&held)) {
    std::ostringstream out;
    // A double keeps 15 decimal digits reliably. With more, 0.1 + 0.2 would show its rounding
    // error; so it reads 0.3, and 3.0 reads 3.
    out.precision(15);
    out << *number;
    return out.str();
  }
  if (!none()) throw WrongValue("a text", *this);
  return {};
}
