#pragma once

#include <map>
#include <string>

#include "core/ids.h"
#include "game.h"

// What a player holds: player.of<Bag>().
struct Bag {
  struct Held {
    double num = 0;
    int expiry = 0;  // seconds since 1970; 0 for never
  };
  std::map<int, Held> items;
  int capacity = 0, added = 0;

  enum : int {
    Jewel = ItemId::jewel,
    Coin = ItemId::coin,
    Voucher = ItemId::recycling,
    Experience = ItemId::experience,
    CloudCoin = ItemId::cloudCoin
  };

  Bag();
  double count(int id) const;
};

// Items and counts, "1001=2;2003=5".
std::map<int, int> costOf(const std::string& text);
int sellingPrice(int item);  // in coins; 0 for what nobody buys

// Each tells the player the new counts.
void give(Player& player, const std::map<int, int>& items, Reply& reply);
void giveBack(Player& player, const std::map<int, int>& items,
              Reply& reply);  // what was his before: no task counts it
bool charge(Player& player, const std::map<int, int>& items,
            Reply& reply);                         // false, and a tip, when some lack
bool hasRoom(Player& player, int item, int more);  // in the warehouse
void takeExpired(Player& player, Reply& reply);
// The pop-up with what came: 1 gained, 2 taken back, 3 for a new level, 4 a short text.
void show(Reply& reply, int type, const std::map<int, int>& items);
void tip(Reply& reply, int id);
