#pragma once

#include "game.h"

// Tells somebody who has just come in whether lines wait for him.
void enterChat(Player& player, Reply& reply);
// The neighbours take some time to answer. Called again and again while the player is there.
void hearNeighbours(Player& player, Server& server);
// A neighbour has a new friend.
void greet(Player& player, Player& neighbour, Server& server);
