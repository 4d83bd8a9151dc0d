#pragma once

#include "game.h"

// Which sign-in groups there are; a player who has arrived hears it unasked.
void tellSignGroups(Reply& reply);
// The client has been heard: the player is online.
void stayOnline(Player& player, int64_t now);
