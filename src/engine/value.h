/*
 * Carries data between C++ code and scripts in one type, Value, and holds the rules for turning
 * C++ types into it and back. toValue() and Value::as() both hand over to Convert<T>, and the
 * compiler picks the specialization by the type. Lists, maps, optionals and functions convert
 * their parts through the same two calls, so nested types work by recursion. A type without a
 * specialization of its own travels as a copy inside a Parcel. Tables, functions and looks sit
 * behind shared pointers, so copies of a Value share them. A value that doesn't fit ends in an
 * exception.
 */
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/enum.h"
#include "engine/ref.h"
#include "engine/shared.h"
#include "engine/signature.h"
#include "engine/vec.h"

class Value;
using Values = std::vector<Value>;

// Something that scripts may look into by name: a message, a record, a plain object.
class Look {
 public:
  virtual ~Look() = default;
  virtual Value get(std::string_view name) = 0;
  virtual void set(std::string_view name, const Value& value) = 0;
  virtual std::string text() const = 0;
};

// A value on its way between code, templates and scripts.
class Value {
 public:
  using Pairs = std::vector<std::pair<Value, Value>>;  // in their order
  using Function = std::function<Values(const Values&)>;
  // The empty alternative has to stay first: none() tests for index 0, and a Value made without
  // arguments starts as the first alternative.
  std::variant<std::monostate, bool, int64_t, double, std::string, AnyRef, std::shared_ptr<Values>,
               std::shared_ptr<Pairs>, std::shared_ptr<Function>, std::shared_ptr<Look>>
      held;

  bool none() const { return held.index() == 0; }
  double number() const;  // 0 for none
  int64_t whole() const;  // clamped, cut towards zero
  bool truth() const;
  std::string text() const;
  template <class T>
  T as() const;
};

template <class T>
Value toValue(const T& value);

bool isTable(const Value& value);   // a list or a map
bool isEmpty(const Value& value);   // none, an object that has gone, or a table with nothing in it
bool mayBeNil(const Value& value);  // in its place; numbers, texts and tables always have a value

// Throws that a script gave something else than is needed. What is missing reads as 0, "" or none instead,
// since arguments may be left out.
[[noreturn]] void refuse(std::string_view needed, const Value& given);
template <class T>
[[noreturn]] void refuse(const Value& given) {
  refuse(shortName(typeName<T>()), given);
}

// Carries what scripts can hand on but not look into.
template <class T>
struct Parcel : Look {
  // A copy of the original, so later changes to that one don't show here. If T is a shared_ptr,
  // both still lead to the same object.
  T held;
  explicit Parcel(T value) : held(std::move(value)) {}
  Value get(std::string_view) override { return {}; }
  void set(std::string_view, const Value&) override {}
  std::string text() const override { return "a value"; }
};

// A conversion must be the same in every source: what a pointer points to has to be known there, and for a
// message of the server, which brings its own, net/messageValue.h has to be included.
template <class T>
inline constexpr bool sameEverywhere = !requires(const T& message) { message.GetReflection(); };
// Asks for sizeof first: a type that is only declared would pass the test for GetReflection()
// unseen, and sizeof turns that into a compile error.
template <class T>
inline constexpr bool sameEverywhere<std::shared_ptr<T>> = sizeof(T) > 0 && sameEverywhere<T>;

// How a type becomes a Value and back. Types of the game may add their own.
template <class T, class = void>
struct Convert {
  // Checked only where this general version is used; a type with its own specialization doesn't
  // come here.
  static_assert(sameEverywhere<T>);
  static Value to(const T& value) {
    // What can't be copied becomes none, because a Parcel has to own its copy.
    if constexpr (std::is_copy_constructible_v<T>)
      return {std::make_shared<Parcel<T>>(value)};
    else
      return {};
  }
  // Tries the parcel first, then reads none as a default T, and refuses the rest. The cast wants
  // exactly Parcel<T>: a parcel with a shared_ptr to a derived class can't be read as a shared_ptr
  // to its base.
  static T from(const Value& value) {
    if constexpr (std::is_copy_constructible_v<T>)
      if (auto look = std::get_if<std::shared_ptr<Look>>(&value.held))
        if (auto parcel = dynamic_cast<Parcel<T>*>(look->get())) return parcel->held;
    if constexpr (std::is_default_constructible_v<T>)
      if (value.none()) return T{};
    refuse<T>(value);
  }
};

template <class T>
Value toValue(const T& value) {
  return Convert<T>::to(value);
}
// String literals land here rather than in the template, which would take them as arrays of char.
inline Value toValue(const char* text) {
  return {std::string(text)};
}

template <class T>
T Value::as() const {
  return Convert<T>::from(*this);
}

template <>
struct Convert<Value> {
  static Value to(const Value& value) { return value; }
  static Value from(const Value& value) { return value; }
};

template <>
struct Convert<bool> {
  static Value to(bool value) { return {value}; }
  static bool from(const Value& value) { return value.truth(); }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>> {
  // An unsigned 64-bit number above the signed range turns negative here, and the plain cast in
  // from() restores it: 2^64 - 1 travels as -1.
  static Value to(T value) { return {int64_t(value)}; }
  static T from(const Value& value) {
    using Limits = std::numeric_limits<T>;
    // Smaller types are clamped instead of wrapping round: for a uint8_t, 300 becomes 255 and -5
    // becomes 0.
    const int64_t whole = value.whole();
    if constexpr (sizeof(T) == sizeof(int64_t))
      return T(whole);
    else
      return T(std::clamp<int64_t>(whole, Limits::min(), Limits::max()));
  }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_floating_point_v<T>>> {
  static Value to(T value) { return {double(value)}; }
  static T from(const Value& value) { return T(value.number()); }
};

// An enum is a number to scripts; the names that ENUM declares are understood as well.
template <class T>
struct Convert<T, std::enable_if_t<std::is_enum_v<T>>> {
  static Value to(T value) { return {int64_t(value)}; }
  static T from(const Value& value) {
    // Only an enum with declared names looks at texts itself; for others a text goes to whole()
    // like any other value.
    if constexpr (NamedEnum<T>)
      if (auto text = std::get_if<std::string>(&value.held)) {
        const auto named = enumValue<T>(*text);
        // refuse() throws, so the T{} behind it is never returned. It only gives both branches of
        // the conditional the same type.
        return named ? *named : (refuse<T>(value), T{});
      }
    return T(value.whole());
  }
};

template <class T>
struct Convert<std::atomic<T>> {
  // The script gets the number of this moment, not a link to the atomic.
  static Value to(const std::atomic<T>& value) { return toValue(value.load()); }
};

template <>
struct Convert<std::string> {
  static Value to(const std::string& value) { return {value}; }
  static std::string from(const Value& value) { return value.text(); }
};

// Objects and arrays are tables to scripts; what is no plain value is written as its text.
template <>
struct Convert<nlohmann::json> {
  static Value to(const nlohmann::json& json);
  static nlohmann::json from(const Value& value);
};
template <>
struct Convert<nlohmann::ordered_json> {
  static Value to(const nlohmann::ordered_json& json);
  static nlohmann::ordered_json from(const Value& value);
};

template <>
struct Convert<std::string_view> {
  // One way only: text() returns a new string, and a view of it would outlive what it points to.
  static Value to(std::string_view value) { return {std::string(value)}; }
};

template <>
struct Convert<const char*> {  // a constant of the program
  static Value to(const char* value) { return {std::string(value)}; }
  // Has to exist although it only throws, so that a function with such a parameter can still be
  // wrapped by the Convert for std::function.
  static const char* from(const Value&) { throw std::invalid_argument("a script can't give this text"); }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_base_of_v<Ref<typename T::TargetType>, T>>> {
  using To = typename T::TargetType;
  static Value to(const T& value) { return {AnyRef(value)}; }
  // None and a reference that tests false both give an empty T. A live object of another class is
  // refused, and so is any value that is neither none nor a reference.
  static T from(const Value& value) {
    const auto* ref = std::get_if<AnyRef>(&value.held);
    To* const object = ref ? dynamic_cast<To*>(ref->get()) : nullptr;
    if (!object && (ref ? bool(*ref) : !value.none())) refuse<To>(value);
    return T(object);
  }
};

template <class T>
struct Convert<T, std::enable_if_t<std::is_base_of_v<Target, T>>> {
  // Refers to the object itself instead of copying it. The const has to be cast away for that, so
  // a script can reach the object as a changeable one.
  static Value to(const T& value) { return {AnyRef(const_cast<T*>(&value))}; }
};

template <class T>
struct Convert<T*, std::enable_if_t<std::is_base_of_v<Target, T>>> {
  static Value to(T* value) { return {AnyRef(const_cast<std::remove_const_t<T>*>(value))}; }
  // Takes the rules of Ref<T>: null for none or for an object that has gone, an exception for one
  // of another class.
  static T* from(const Value& value) { return value.as<Ref<T>>().get(); }
};
template <class T>
struct Convert<Found<T>> : Convert<T*> {};

template <class T>
struct Convert<Shared<T>> {
  using Plain = std::shared_ptr<T>;
  // Goes through the conversion of std::shared_ptr, so what was handed over as one of the two can
  // be read back as the other.
  static Value to(const Shared<T>& value) { return toValue<Plain>(value); }
  static Shared<T> from(const Value& value) { return value.as<Plain>(); }
};

template <class T>
struct Convert<std::optional<T>> {
  static Value to(const std::optional<T>& value) { return value ? toValue(*value) : Value{}; }
  static std::optional<T> from(const Value& value) {
    // Keeps "left out" apart from zero: none read as an int gives 0, but read as an optional int
    // it gives nullopt.
    return value.none() ? std::nullopt : std::optional<T>(value.as<T>());
  }
};

template <class T>
struct Convert<std::vector<T>> {
  // Builds a new table, so what a script changes in it doesn't reach the vector.
  static Value to(const std::vector<T>& values) {
    auto list = std::make_shared<Values>();
    for (const T& value : values) list->push_back(toValue(value));
    return {list};
  }
  // A table of pairs is accepted only while it is empty, since an empty table doesn't show whether
  // a list or a map was meant.
  static std::vector<T> from(const Value& value) {
    std::vector<T> values;
    if (auto list = std::get_if<std::shared_ptr<Values>>(&value.held))
      for (const Value& one : **list) values.push_back(one.as<T>());
    else if (!isEmpty(value))
      refuse("a list", value);
    return values;
  }
};

// A map whose order counts.
template <class K, class V>
struct Convert<std::vector<std::pair<K, V>>> {
  using Pairs = std::vector<std::pair<K, V>>;
  static Value to(const Pairs& all) {
    auto pairs = std::make_shared<Value::Pairs>();
    for (const auto& [key, value] : all) pairs->emplace_back(toValue(key), toValue(value));
    return {pairs};
  }
  // Keeps the order and also repeated keys, both of which a std::map would lose. A list with
  // something in it is refused here, unlike in the maps below.
  static Pairs from(const Value& value) {
    Pairs all;
    if (auto pairs = std::get_if<std::shared_ptr<Value::Pairs>>(&value.held))
      for (const auto& [key, one] : **pairs) all.emplace_back(key.template as<K>(), one.template as<V>());
    else if (!isEmpty(value))
      refuse("a table", value);
    return all;
  }
};

// Maps of every kind: whatever has a key type and a mapped type.
template <class T>
struct Convert<T, std::void_t<typename T::key_type, typename T::mapped_type>> {
  static Value to(const T& map) {
    auto pairs = std::make_shared<Value::Pairs>();
    for (const auto& [key, value] : map) pairs->emplace_back(toValue(key), toValue(value));
    return {pairs};
  }
  // A list gets its positions as keys, counted from 1, and its gaps are left out: {a, none, c}
  // becomes 1: a and 3: c. The position is wrapped in a Value first so that it converts to
  // whatever the key type is. In a map with unique keys, insert() keeps the first of two keys that
  // convert to the same one.
  static T from(const Value& value) {
    if (!value.none() && !isTable(value)) refuse("a table", value);
    T map;
    if (auto pairs = std::get_if<std::shared_ptr<Value::Pairs>>(&value.held))
      for (const auto& [key, one] : **pairs)
        map.insert({key.template as<typename T::key_type>(), one.template as<typename T::mapped_type>()});
    // A script's table with the keys 1, 2, 3 looks like a list.
    if (auto list = std::get_if<std::shared_ptr<Values>>(&value.held))
      for (size_t i = 0; i < (*list)->size(); ++i)
        if (const Value& one = (**list)[i]; !one.none())
          map.insert({Value{int64_t(i + 1)}.template as<typename T::key_type>(),
                      one.template as<typename T::mapped_type>()});
    return map;
  }
};

template <class R, class... A>
struct Convert<std::function<R(A...)>> {
  using Function = std::function<R(A...)>;
  static Value to(const Function& function) {
    if (!function) return {};
    // The wrapper holds its own copy of the function, so it doesn't depend on the original living
    // on.
    return {std::make_shared<Value::Function>([function](const Values& given) -> Values {
      return call(function, given, std::index_sequence_for<A...>());
    })};
  }
  // The result shares ownership of the script's function and keeps it alive as long as the
  // std::function exists. None gives an empty function, which callers have to test before they
  // call it.
  static Function from(const Value& value) {
    auto script = std::get_if<std::shared_ptr<Value::Function>>(&value.held);
    if (!script && !value.none()) refuse("a function", value);
    if (!script) return nullptr;
    return [script = *script](A... args) -> R {
      // Only the first result counts. No result at all is read as none, so an int becomes 0.
      Values results = (*script)(Values{toValue<std::decay_t<A>>(args)...});
      if constexpr (!std::is_void_v<R>) return results.empty() ? Value{}.as<R>() : results[0].as<R>();
    };
  }

 private:
  // The index sequence pairs each parameter type with its place in the list that was given.
  template <size_t... I>
  static Values call(const Function& function, const Values& given, std::index_sequence<I...>) {
    // Missing arguments read as none and surplus ones are ignored: a function of two ints called
    // with (5) gets 5 and 0.
    auto at = [&](size_t i) { return i < given.size() ? given[i] : Value{}; };
    if constexpr (std::is_void_v<R>)
      return function(at(I).template as<std::decay_t<A>>()...), Values{};
    else
      return {toValue<std::decay_t<R>>(function(at(I).template as<std::decay_t<A>>()...))};
  }
};

template <>
struct Convert<Vec2> {
  static Value to(Vec2 v) { return toValue(std::map<std::string, double>{{"x", v.x}, {"y", v.y}}); }
  static Vec2 from(const Value& value) {
    // The map is a local copy, so operator[] may add what is missing as 0: {x = 5} becomes (5, 0),
    // and none becomes (0, 0).
    auto v = value.as<std::map<std::string, float>>();
    return {v["x"], v["y"]};
  }
};

template <>
struct Convert<Vec3> {
  static Value to(Vec3 v) {
    return toValue(std::map<std::string, double>{{"x", v.x}, {"y", v.y}, {"z", v.z}});
  }
  // Missing parts read as 0 here too, so the table of a Vec2 works and gets z = 0.
  static Vec3 from(const Value& value) {
    auto v = value.as<std::map<std::string, float>>();
    return {v["x"], v["y"], v["z"]};
  }
};

template <>
struct Convert<Color> {
  static Value to(Color c) {
    return toValue(std::map<std::string, double>{{"r", c.r}, {"g", c.g}, {"b", c.b}, {"a", c.a}});
  }
  static Color from(const Value& value) {
    if (auto text = std::get_if<std::string>(&value.held)) {
      Color color;
      // refuse() throws, so a text that can't be parsed never comes back as the default white.
      if (!Color::parse(*text, color)) refuse("a colour", value);
      return color;
    }
    auto c = value.as<std::map<std::string, float>>();
    return {c["r"], c["g"], c["b"], c["a"]};
  }
};
