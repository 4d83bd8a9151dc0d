#pragma once

#include "game.h"

namespace protocol {
class PlayerMsg;
}

// How far a player has come: player.of<Profile>().
struct Profile {
  int level = 12;  // in towns without a guide, as tests have them; receive() begins all others
  int experience = 0;
  int head = 1;
};

// What the player's client has said of being there: player.of<Watch>().
struct Watch {
  int heard = 0;                // keep-alives
  int asked = 0, answered = 0;  // probes, since the login
};
// Asks whether the client is there, and gives the question's number. The answer means that the client has all
// that was said ahead of it.
int probe(Player& player, Reply& reply);

// The level that opens a function of the main menu, one of Tarn::Ids::MODEL_ID.
int levelFor(int function);
int experienceFor(int level);  // that leads from there to the next one
// What a player writes for others to read. It takes no more room with them than its characters do.
std::string oneLine(std::string text);
void describe(Player& player, protocol::PlayerMsg& out);
void gainExperience(Player& player, int amount, Reply& reply);
void setLevel(Player& player, int level, Reply& reply);
