#pragma once

#include "game.h"

// How the server receives those whom it meets for the first time: server.of<Newcomers>().
struct Newcomers {
  bool guided = true;    // else they have lived here for a while and know their way about
  bool settled = false;  // and have all that belongs to a grown town
};

struct Standing;

// A town as it was before anybody built in it: six fields, a warehouse without upgrades, and all that opens
// later in ruins.
void beginAnew(Standing& town);

// Whether somebody has ever come into his town.
bool hasBegun(Player& player);
// At the login: a newcomer gets a small town, and the guide beside him.
void receive(Player& player, Reply& reply);
// Whether a newcomer has this lesson still before him, or is at it.
bool learns(Player& player, int group);
// How far the player has come with the guide.
void tellGuides(Player& player, Reply& reply);
