#pragma once

#include <map>
#include <string>
#include <vector>

#include "game.h"

// The letters that a player has got: player.of<MailBag>().
struct MailBag {
  enum State : int { Unread = 1, Read, Taken, Deleted };
  struct Letter {
    int id = 0, state = Unread;
    std::string title, text, code;  // a code comes as a JSON object
    std::map<int, int> rewards;
    int64_t sent = 0, expires = 0;
  };
  std::vector<Letter> letters;
  bool opened = false;  // the first letters have come
};

// A letter that the server writes while the player is there.
void sendLetter(Player& player, MailBag::Letter letter, Reply& reply);
// What the player has earned in an activity and not fetched before its end. A letter brings it when he is
// heard next.
void keepForLetter(Player& player, int activity, const std::map<int, int>& rewards);
void bringKept(Player& player, Reply& reply);
// Whether something waits in the mail box.
void tellMailBadge(Player& player, Reply& reply);
