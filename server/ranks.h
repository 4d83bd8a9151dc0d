#pragma once

#include "game.h"

namespace protocol {
class ScoreRankRes;
}

// Points for an activity's ranking. It begins anew with each opening.
void addToRanking(Player& player, int activity, int points, Server& server);
void tellRanking(Player& player, int activity, protocol::ScoreRankRes& out, Server& server);
// A letter with what the player's place in a ranking that is over has brought.
void rewardRanks(Player& player, Reply& reply);
