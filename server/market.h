#pragma once

#include <map>

#include "game.h"

namespace protocol {
class MallScoreBaseShowRes;
}

// A counter of the player's market, and what is on sale there.
struct Counter {
  int item = 0, num = 0, max = 0;  // all 0 while nothing is on sale
  int64_t next = 0;                // when a customer comes, in ms of the server's time; 0 while none does
};

// Lets everybody buy who wanted to since the last time. The counters that stand there, by row of
// t_market_container; one that is built is added to them.
std::map<int, Counter>& serveCustomers(Player& player, Reply& reply);

// The market earns jade, which buys points of the makers' shop: item 10001 in the player's bag. So much jade
// may be earned a day; a score card allows more today.
void allowMoreJade(Player& player, int more, Reply& reply);
void describePoints(Player& player, protocol::MallScoreBaseShowRes& state, int64_t now);
