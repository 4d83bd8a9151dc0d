#pragma once

#include <string>

#include "engine/value.h"

// The id of a message. It reads as an int, so that it can be counted with and switched on. Headers make do
// with this file: the ids themselves stand in net/msg.h, and whoever includes that compiles again for each
// new one.
//
// It has a namespace of its own because clang 14 finds the ids beside the class, too, and there stand
// messages of the same names.
namespace ids {

class MSG {
 public:
  enum Id : int;

  constexpr MSG(Id id) : id(id) {}
  constexpr explicit MSG(int id) : id(id) {}
  constexpr operator int() const { return id; }

  std::string name() const;  // "LoginRes", or digits for an id that no message has

 private:
  int id;
};

}  // namespace ids
using ids::MSG;

template <>
struct Convert<MSG> {
  static Value to(MSG id) { return {int64_t(id)}; }
  static MSG from(const Value& value) { return MSG(value.as<int>()); }
};
