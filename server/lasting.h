#pragma once

#include <google/protobuf/message_lite.h>

#include <nlohmann/json.hpp>
#include <string>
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
// taken away at any time; one that had another name before brings it along: (refreshes, refreshed).
#define LASTS(Type, ...)                         \
  template <class Visit>                         \
  void lasting(Type& part, const Visit& visit) { \
    FOR_EACH(LASTS_ONE, __VA_ARGS__)             \
  }                                              \
  [[maybe_unused]] static const bool LASTS_FILED(__COUNTER__) = Lasting::file<Type>(#Type, #__VA_ARGS__);
#define LASTS_FILED(n) LASTS_FILED_(n)
#define LASTS_FILED_(n) lasts_##n
#define LASTS_ONE(x) IF_PAREN(x, LASTS_RENAMED, LASTS_PLAIN)
#define LASTS_PLAIN(x) visit(part.x, #x, #x);
#define LASTS_RENAMED(x, before) visit(part.x, #x, #before);

// How values are written: as CBOR, which the JSON library reads.
namespace Lasting {

template <class T>
concept Record = requires(T& part) {
  lasting(part, [](auto&, const char*, const char*) {});
};
template <class T>
concept Message = std::is_base_of_v<google::protobuf::MessageLite, T>;
template <class T>
concept Pair = requires(T& pair) {
  pair.first, pair.second;
};

enum Kind { Number = 0, Negative = 1, Bytes = 2, Text = 3, List = 4, Members = 5, Simple = 7 };
void begin(std::string& out, Kind kind, uint64_t number);  // of a value, or the size of what follows
void write(std::string& out, bool value);
void write(std::string& out, double value);
void write(std::string& out, const std::string& value);

template <class T>
void write(std::string& out, const T& value) {
  if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    const int64_t number = int64_t(value);
    begin(out, number < 0 ? Negative : Number, uint64_t(number < 0 ? -1 - number : number));
  } else if constexpr (Record<T>) {
    uint64_t count = 0;
    lasting(const_cast<T&>(value), [&](auto&, const char*, const char*) { ++count; });
    begin(out, Members, count);
    lasting(const_cast<T&>(value), [&](auto& member, const char* name, const char*) {
      write(out, std::string(name));
      write(out, std::as_const(member));
    });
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
requires requires {
  typename T::mapped_type;
}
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
    // What older files don't know, or know as something else, stays as it begins.
    lasting(value, [&](auto& member, const char* name, const char* before) {
      const auto found = from.contains(name) ? from.find(name) : from.find(before);
      if (found == from.end()) return;
      guarded([&] {
        auto known = member;
        read(*found, known);
        member = std::move(known);
      });
    });
  } else if constexpr (Message<T>) {
    const auto& bytes = from.get_binary();
    value.ParseFromArray(bytes.data(), int(bytes.size()));
  } else if constexpr (Pair<T>) {
    read(from.at(0), value.first);
    read(from.at(1), value.second);
  } else {
    value.clear();
    for (const nlohmann::json& one : from) {
      typename ElementOf<T>::Type element{};
      read(one, element);
      value.insert(value.end(), std::move(element));
    }
  }
}

template <class T>
bool file(const char* name, const char* members) {
  return Archive::file(&Parts::place<T>, {.name = name,
                                          .members = members,
                                          .write =
                                              [](const void* part) {
                                                std::string out;
                                                write(out, *static_cast<const T*>(part));
                                                return out;
                                              },
                                          .read =
                                              [](const std::string& bytes, void* part) {
                                                T known;
                                                if (!bytes.empty())
                                                  read(nlohmann::json::from_cbor(bytes), known);
                                                *static_cast<T*>(part) = std::move(known);
                                              }});
}

}  // namespace Lasting
