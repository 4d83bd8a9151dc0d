#pragma once

#include <deque>
#include <map>
#include <string>

#include "game.h"

// What everybody should know: server.of<Notices>().
struct Notices {
  struct Notice {
    int id = 0;
    std::string title, picture;  // of server/notices/
    std::map<int, int> rewards;
    int activity = 0;  // one with a panel of its own in the window, or 0
  };
  std::deque<Notice> all;                 // the window shows the first, and the others when they are chosen
  std::deque<std::string> announcements;  // cross the main screen when a player has arrived
  int64_t season = -1;                    // after which there will be others
};

// What goes on in these weeks.
void announceEvents(Server& server);
// Whether one of them still has a present.
void tellNoticeBadge(Player& player, Reply& reply);
