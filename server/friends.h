/*
 * Lets other features look someone up in a player's friends.
 */
#pragma once

#include "server.h"

bool areFriends(Player& player, int other);
