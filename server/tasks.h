#pragma once

#include "engine/enum.h"
#include "game.h"

namespace protocol {
class TaskListRes;
}

// What tasks count: F_type in t_task_comp. The things behind them are those that a goal may name, in
// f_Jump_comparisonvalue; else any will do. What opens later than the tasks stands in levelOf(), too.
NUMBERS(Counted, Level = 1, Login = 11,
        Gained = 101,        // an item
        GainedOfType = 102,  // F_type of items
        Sold = 103,          // an item
        Bought = 104,        // goods of a shop
        Made = 107,          // a product, each time it is fetched
        Owned = 121,         // a building
        OwnedOfKind = 122,   // all buildings like the one that is named
        Room = 123,          // in the warehouse
        Delivered = 131,     // an express order
        Loaded = 132,        // a train's carriage
        Shipped = 133,       // an order of the port
        Fished = 141,
        Caught = 142,     // a fish
        FishKnown = 143,  // a kind that is new to the player
        Hired = 151,      // a hero
        SentToWork = 152,
        Planted = 161,  // a crop
        Shared = 171,   // a photo of the town
        Cooked = 411,   // a dish of a mini game
        Linked = 412)   // food on the board of a mini game

// Features call it where the player has done something: so many of a thing.
void progress(Player& player, int kind, int id, int count, Reply& reply);

// A list of tasks that its feature shows and rewards itself.
void listTasks(Player& player, int list, protocol::TaskListRes& out, Reply& reply);
bool allDone(Player& player, int list);
