#pragma once

#include <span>
#include <string>

#include "core/cost.h"
#include "game/BuildingMsg.names.h"
#include "net/awaited.h"

class UBuilding;

// What the windows of factories and farms do alike for the building that they show.

// The places where it produces: now, at its top level, and what one more costs.
struct Places {
  int now = 0, most = 0;
  int unit = 0, price = 0;  // an item and how many of it
};
Places placesOf(const UBuilding& building);

// Buys time for one of its places, counted from 1: with the currency, with vouchers, or for a video. False
// when it didn't go out.
bool speedUp(Net::Awaited& asked, int building, int place, bool video, bool vouchers, int item);

// What a video was watched for, whatever the windows show by now.
void speedUpForVideo(int building, int place);

int productOf(int recipe);  // -1 for an unknown one

// Something that the player has begun to make.
struct Order {
  int recipe;
  int64_t since;  // server seconds
};
ItemCounts materialsOf(std::span<const Order> orders);
void takeMaterials(const ItemCounts& cost);  // off the store that is shown; the server tells it later

// Buffs and helpers may have made it shorter than the recipe says: "生产时间减少3秒". Else empty.
std::string savedTimeText(const SynthesisData& job);
