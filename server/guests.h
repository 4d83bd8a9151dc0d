#pragma once

#include "game.h"

// Somebody goes from one player's town to another's; 0 stands for his own.
void moveGuest(Player& guest, int from, int to, Server& server);
// Whoever visits the player sees what he does.
void tellGuests(Player& host, const google::protobuf::Message& news, Server& server);
