#pragma once

#include <functional>

#include "game.h"

namespace protocol {
class SmallgameBaseRes;
}

// The rules of one mini game. Vitality, tickets, stages and points are the same for all, in minigames.cpp.
struct MiniGame {
  std::map<int, int> fee = {};  // items for a play; a game without a fee takes vitality
  int stages = 0;               // the last one is played again and again; 0 when there is no last one
  // Points to what they bring, every day anew. The rewards come by themselves.
  std::map<int, std::map<int, int>> rewards = {};
  // What a play starts with: the text of a JSON object.
  std::function<std::string(int stage)> data = {};
  // The points of a play, from what the client says of its end; nothing for what cannot be.
  std::function<int(int stage, bool won, const std::string& result)> points = {};
};

// Files a game under its activity, from a static initialiser beside its rules.
bool addMiniGame(int activity, MiniGame game);
void comeBackToMiniGames(Player& player, int login);  // its number; before anything else is asked
void tellMiniGame(Player& player, int activity, protocol::SmallgameBaseRes& out, const Reply& reply);
