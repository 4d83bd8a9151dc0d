#pragma once

#include "game.h"

namespace protocol {
class HeroInfo;
}

// What heroes at work do for a building, in parts of 10000.
struct Skills {
  int speed = 0, experience = 0;
};
Skills skillsFor(Player& player, int building);

// What they add when a product is fetched there: more of it, and what they have found meanwhile.
std::map<int, int> workersBring(Player& player, int building, int product, int64_t now);

// To a building, or home with 0.
void sendTo(Player& player, protocol::HeroInfo& hero, int building, Reply& reply);
void sendAllHome(Player& player, int building, Reply& reply);
