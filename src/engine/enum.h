#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/signature.h"

// The names and values of one enum, taken from the text of its declaration.
struct EnumNames {
  std::vector<std::pair<std::string, long>> all;

  explicit EnumNames(std::string_view list);
  std::string_view name(long value) const;  // empty for a value without a name
  std::optional<long> value(std::string_view name) const;

  // All enums, "nameEdit.State"; scripts look them up. See ByName.
  using Get = const EnumNames& (*)();
  static Get find(std::string_view enumName);
  static bool file(std::string enumName, Get names);
  template <class E>
  static bool file(std::string enumName = typeName<E>());
};

// The names take their values from the text, where `b = a` and `b = 1 << 3` would read as other numbers.
constexpr bool plainNumbers(std::string_view list) {
  bool value = false;
  for (const char sign : list) {
    value = sign == '=' || (value && sign != ',');
    if (value && std::string_view("= -0123456789").find(sign) == std::string_view::npos) return false;
  }
  return true;
}

// Declares an enum class whose names templates, scripts and the log can use:
// ENUM(BoxType, OK, OK_OR_CANCEL = 5). Inside a class: CLASS_ENUM.
#define ENUM(Name, ...)                         \
  enum class Name : int { __VA_ARGS__ };        \
  inline const EnumNames& enumNames(Name) {     \
    static_assert(plainNumbers(#__VA_ARGS__));  \
    static const EnumNames names(#__VA_ARGS__); \
    return names;                               \
  }                                             \
  inline const bool filed##Name = EnumNames::file<Name>();
#define CLASS_ENUM(Name, ...)                      \
  enum class Name : int { __VA_ARGS__ };           \
  friend inline const EnumNames& enumNames(Name) { \
    static_assert(plainNumbers(#__VA_ARGS__));     \
    static const EnumNames names(#__VA_ARGS__);    \
    return names;                                  \
  }                                                \
  inline static const bool filed##Name = EnumNames::file<Name>();

// The same for numbers that read as ints: `Tip::saved` can be handed over as it stands.
#define NUMBERS(Name, ...)                        \
  struct Name {                                   \
    enum : int { __VA_ARGS__ };                   \
    static const EnumNames& names() {             \
      static_assert(plainNumbers(#__VA_ARGS__));  \
      static const EnumNames names(#__VA_ARGS__); \
      return names;                               \
    }                                             \
  };                                              \
  inline const bool filed##Name = EnumNames::file(#Name, &Name::names);

template <class E>
concept NamedEnum = requires(E e) { enumNames(e); };

template <NamedEnum E>
std::string_view enumName(E value) {
  return enumNames(value).name(long(value));
}

template <NamedEnum E>
std::optional<E> enumValue(std::string_view name) {
  auto value = enumNames(E{}).value(name);
  return value ? std::optional<E>(E(*value)) : std::nullopt;
}

template <class E>
bool EnumNames::file(std::string enumName) {
  return file(std::move(enumName), []() -> const EnumNames& { return enumNames(E{}); });
}
