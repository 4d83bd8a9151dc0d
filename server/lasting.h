#pragma once

#include <google/protobuf/message_lite.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "archive.h"
#include "engine/foreach.h"
#include "engine/log.h"
#include "server.h"

// Says what of a feature's part is still there when the server is started again: the members that it names.
//
//   LASTS(Port, orders, refreshes, day)
//
// It stands behind the type, or in the source of a type that has a header, in the same namespace. The records
// inside have such a line ahead of it. What isn't named begins anew with each start. Members may be added and
// taken away at any time; only the name of what is gone isn't free for something else.
//
// The towns that players have know types and members by these names. What is renamed keeps its old name
// there:
//
//   LASTS((Harbour, Port), (ships, orders), refreshes, day)
//
// What becomes another kind of value, such as a map that was a list, is a new member with a new name. The old
// one stays beside it for as long as its values are needed. A test says what would be lost of
// tests/kept/town.json; KEEP=1 ./test Kept adds to that town what is new.
#define LASTS(Type, ...)                                                                                     \
  static_assert(Lasting::differ({FOR_EACH(LASTS_NAME, __VA_ARGS__)}), "two members have one name in towns"); \
  template <class Visit>                                                                                     \
  void lasting(LASTS_HERE(Type) & part, const Visit& visit) {                                                \
    FOR_EACH(LASTS_ONE, __VA_ARGS__)                                                                         \
  }                                                                                                          \
  [[maybe_unused]] static const bool LASTS_FILED(__COUNTER__) =                                              \
      Lasting::file<LASTS_HERE(Type)>(LASTS_KEPT(Type));
#define LASTS_FILED(n) LASTS_FILED_(n)
#define LASTS_FILED_(n) lasts_##n
#define LASTS_NAME(x) LASTS_KEPT(x),
#define LASTS_ONE(x) visit(part.LASTS_HERE(x), LASTS_KEPT(x));
#define LASTS_HERE(x) IF_PAREN(x, LASTS_FIRST, LASTS_SAME)
#define LASTS_FIRST(here, kept) here
#define LASTS_SAME(name) name
#define LASTS_KEPT(x) IF_PAREN(x, LASTS_SECOND, LASTS_TEXT)
#define LASTS_SECOND(here, kept) #kept
#define LASTS_TEXT(name) #name

// How values are written: as CBOR, which the JSON library reads.
namespace Lasting {

constexpr bool differ(std::initializer_list<std::string_view> names) {
  for (auto one = names.begin(); one != names.end(); ++one)
    if (std::find(names.begin(), one, *one) != one) return false;
  return true;
}

template <class T>
concept Record = requires(T& part) { lasting(part, [](auto&, const char*) {}); };
template <class T>
concept Message = std::is_base_of_v<google::protobuf::MessageLite, T>;
template <class T>
concept Pair = requires(T& pair) { pair.first, pair.second; };

enum Kind { Number = 0, Negative = 1, Bytes = 2, Text = 3, List = 4, Simple = 7 };
void begin(std::string& out, Kind kind, uint64_t number);  // of a value, or the size of what follows
void write(std::string& out, bool value);
void write(std::string& out, double value);
void write(std::string& out, const std::string& value);
// A record's members stand between these two.
constexpr char opening = '\xBF', closing = '\xFF';
std::string written(const nlohmann::json& members);

template <class T>
void write(std::string& out, const T& value) {
  if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    const int64_t number = int64_t(value);
    begin(out, number < 0 ? Negative : Number, uint64_t(number < 0 ? -1 - number : number));
  } else if constexpr (Record<T>) {
    out += opening;
    lasting(const_cast<T&>(value), [&](auto& member, const char* name) {
      write(out, std::string(name));
      write(out, std::as_const(member));
    });
    out += closing;
  } else if constexpr (Message<T>) {
    const std::string bytes = value.SerializeAsString();
    begin(out, Bytes, bytes.size());
    out += bytes;
  } else if constexpr (Pair<T>) {
    begin(out, List, 2);
    write(out, value.first);
    write(out, value.second);
  } else {
    begin(out, List, value.size());
    for (const typename T::value_type& one : value) write(out, one);
  }
}

template <class T>
struct ElementOf {
  using Type = typename T::value_type;
};
template <class T>
  requires requires { typename T::mapped_type; }
struct ElementOf<T> {
  using Type = std::pair<typename T::key_type, typename T::mapped_type>;
};

template <class T>
void read(const nlohmann::json& from, T& value) {
  if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
    from.get_to(value);
  } else if constexpr (std::is_enum_v<T>) {
    value = T(from.get<int64_t>());
  } else if constexpr (Record<T>) {
    // What older files don't know, or know as something else, stays as it begins. The archive says so.
    const auto& members = from.get_ref<const nlohmann::json::object_t&>();
    lasting(value, [&](auto& member, const char* name) {
      const auto found = members.find(name);
      if (found == members.end()) return;
      auto known = member;
      try {
        read(found->second, known);
        member = std::move(known);
      } catch (const std::exception&) {
      }
    });
  } else if constexpr (Message<T>) {
    const auto& bytes = from.get_binary();
    value.ParseFromArray(bytes.data(), int(bytes.size()));
  } else if constexpr (Pair<T>) {
    read(from.at(0), value.first);
    read(from.at(1), value.second);
  } else {
    value.clear();
    for (const nlohmann::json& one : from.get_ref<const nlohmann::json::array_t&>()) {
      typename ElementOf<T>::Type element{};
      read(one, element);
      value.insert(value.end(), std::move(element));
    }
  }
}

// Puts something into each member, and into those of the records inside.
template <class T>
void fill(T& value) {
  constexpr int64_t number = 7, time = 1'790'000'000'000;
  if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
    value = T(sizeof(T) < sizeof time ? number : time);
  } else if constexpr (std::is_same_v<T, std::string>) {
    value = "雾岭";
  } else if constexpr (Record<T>) {
    lasting(value, [](auto& member, const char*) { fill(member); });
  } else if constexpr (Message<T>) {
    value.ParseFromString("\x08\x07");
  } else if constexpr (Pair<T>) {
    fill(value.first);
    fill(value.second);
  } else {
    typename ElementOf<T>::Type element{};
    fill(element);
    value.clear();
    value.insert(value.end(), std::move(element));
  }
}

template <class T>
bool file(const char* name) {
  return Archive::file(&Parts::place<T>,
                       {.name = name,
                        .make = []() -> std::shared_ptr<void> { return std::make_shared<T>(); },
                        .fill = [](void* part) { fill(*static_cast<T*>(part)); },
                        .write =
                            [](const void* part, const std::string& unknown) {
                              std::string out;
                              write(out, *static_cast<const T*>(part));
                              return out.insert(out.size() - 1, unknown);  // ahead of what closes it
                            },
                        .read =
                            [](const std::string& bytes, void* part) {
                              nlohmann::json from = nlohmann::json::object();
                              if (!bytes.empty()) from = nlohmann::json::from_cbor(bytes);
                              T known;
                              read(from, known);
                              lasting(known, [&](auto&, const char* member) { from.erase(member); });
                              *static_cast<T*>(part) = std::move(known);
                              return written(from);
                            }});
}

}  // namespace Lasting
