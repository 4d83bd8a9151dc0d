#pragma once

#include "game.h"

// Which sign-in groups there are; a player who has arrived hears it unasked.
void tellSignGroups(Player& player, Reply& reply);
// From now on the player also hears what today brings, and the client shows it by itself. Not beside notices:
// theirs is the window that stays.
void greetWithPresents(Server& server);
// The client has been heard: the player is online.
void stayOnline(Player& player, int64_t now);
