#pragma once

#include "game.h"

// Which sign-in groups there are; a player who has arrived hears it unasked.
void tellSignGroups(Player& player, Reply& reply);
// From now on players who arrive also hear, once a day, what the day brings, and the client shows it by
// itself.
void greetWithPresents(Server& server);
void tellPresents(Player& player, Reply& reply);
// The client has been heard: the player is online.
void stayOnline(Player& player, int64_t now);
