#pragma once

#include <cstdint>
#include <string>

#include "engine/enum.h"

class Class;

// The chat's tabs, which are its channels, too: between two players, and among all.
ENUM(TalkState, Private = 1, Words = 2)

// A line as the chat keeps it.
struct TalkChatInfo {
  int fromPlayerId = -1;
  std::string chat;
  int64_t sendTime = -1;  // milliseconds since 1970

  bool operator==(const TalkChatInfo&) const = default;
  static void members(Class&);
};
