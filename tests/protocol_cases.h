#pragma once

#include <initializer_list>
#include <string_view>
#include <vector>

// A message and its bytes on the wire.
struct ProtocolCase {
  std::string_view message;  // "protocol.LoginRes"
  std::string_view bytes;    // "08 01 1A 02 E4 BA 91", blanks anywhere
  std::string_view json;     // the same message, with the field names of its .proto file
  // False where we would write other bytes: unpacked numbers, another order, unknown fields.
  bool reproduced = true;
};

// Adds the cases of one file to the table:
// static const ProtocolCases weather{{"protocol.WeatherReq", "", "{}"},
//                                    {"protocol.WeatherRes", "08 64", R"({"id": 100})"}};
struct ProtocolCases {
  ProtocolCases(std::initializer_list<ProtocolCase> cases) { all().insert(all().end(), cases); }

  static std::vector<ProtocolCase>& all() {
    static std::vector<ProtocolCase> cases;
    return cases;
  }
};
