#pragma once

#include "game.h"

// The client has all that was said ahead of this probe.
void hasHeard(Player& player, int probe);
// At the login: what was lost with the line before is said again, to each of both.
void repeatTalk(Player& player, Reply& reply);
// Tells somebody who has just come in whether lines wait for him; behind a broken line, also what was said to
// all.
void enterChat(Player& player, bool comesBack, Reply& reply);
// The neighbours take some time to answer. Called again and again while the player is there.
void hearNeighbours(Player& player, Server& server);
// A neighbour has a new friend.
void greet(Player& player, Player& neighbour, Server& server);
