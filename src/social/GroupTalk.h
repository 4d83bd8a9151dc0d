#pragma once

#include <vector>

#include "engine/object.h"
#include "game/Info.names.h"
#include "net/msgId.h"
#include "social/TalkChatInfo.h"

namespace Message {
class MessageEvent;
}

// What all players say to each other: the chat's second tab.
class GroupTalk : public Component {
 public:
  struct Line {
    Shared<const PlayerMsg> writer;  // none for the player's own
    TalkChatInfo info;
  };
  inline static std::vector<Line> lines;  // the last ones, oldest first

  void showLines();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  void add(Line line);
};
