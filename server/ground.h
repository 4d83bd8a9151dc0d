#pragma once

#include <map>
#include <string>
#include <utility>

#include "game.h"

// What a player has changed of the ground, beyond the town that everybody begins with: player.of<Ground>().
struct Ground {
  using Cell = std::pair<int, int>;
  std::map<Cell, int> kinds;  // of terrain
  std::map<Cell, int> ways;   // roads and pavement; 0 where there is nothing any more

  // Takes over what is drawn in one of towns/*.town.
  void take(const std::string& drawing);
};

bool isOnMap(int x, int y);

// Two of the answers that a town is built from: 422 and 424.
void tellGround(Player& owner, Reply& reply);
