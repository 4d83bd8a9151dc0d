// The market's hall: which furniture stands in it, and where.
#include <algorithm>

#include "game/Market.pb.h"
#include "items.h"
#include "lasting.h"
#include "market.h"
#include "player.h"
#include "tables.h"

using namespace protocol;
using nlohmann::json;

namespace {

constexpr int sells = 2, lies = 4;  // container_group_type
constexpr int floorLevel = 1;

const json& piece(int id) {
  return Tables::row("t_market_container", id);
}

struct Place {
  int x = 0, y = 0;
};
LASTS(Place, x, y)

struct Hall {
  std::map<int, Place> furniture;  // by row of t_market_container

  Hall() {
    for (const json& row : Tables::rows("t_market_container"))
      if (row.value("initial", 0)) furniture[row["id"]] = {row["coordinate_x"], row["coordinate_y"]};
  }

  // On the floor, and on nothing else but a rug.
  bool fits(int id, Place at) const {
    const json &floor = Tables::row("t_market_scene", floorLevel), &row = piece(id);
    const int width = row["container_size_x"], height = row["container_size_y"];
    if (at.x < floor["scene_originate_x"] || at.y < floor["scene_originate_y"]) return false;
    if (at.x > int(floor["scene_end_x"]) - width + 1 || at.y > int(floor["scene_end_y"]) - height + 1)
      return false;
    return row["container_group_type"] == lies || std::ranges::none_of(furniture, [&](const auto& other) {
             const auto& [otherId, place] = other;
             const json& there = piece(otherId);
             return otherId != id && there["container_group_type"] != lies && place.x < at.x + width &&
                    at.x < place.x + int(there["container_size_x"]) && place.y < at.y + height &&
                    at.y < place.y + int(there["container_size_y"]);
           });
  }

  // The place that the table names, or the nearest one that is free.
  std::optional<Place> placeFor(int id) const {
    const Place wanted{piece(id)["coordinate_x"], piece(id)["coordinate_y"]};
    const json& floor = Tables::row("t_market_scene", floorLevel);
    std::optional<Place> best;
    const auto far = [&](Place at) { return std::abs(at.x - wanted.x) + std::abs(at.y - wanted.y); };
    for (int x = floor["scene_originate_x"]; x <= floor["scene_end_x"]; ++x)
      for (int y = floor["scene_originate_y"]; y <= floor["scene_end_y"]; ++y)
        if (fits(id, {x, y}) && (!best || far({x, y}) < far(*best))) best = Place{x, y};
    return best;
  }
};
LASTS(Hall, furniture)

// It may be older than the tables.
Hall& hallOf(Player& player) {
  Hall& hall = player.of<Hall>();
  std::erase_if(hall.furniture, [](const auto& one) { return piece(one.first).is_null(); });
  return hall;
}

void describe(Player& player, int id, MarketFurnitureInfo& out, Reply& reply) {
  const json& row = piece(id);
  const Place place = hallOf(player).furniture.at(id);
  out.set_furnitureid(id);
  out.set_furnituretype(row["container_group_type"]);
  out.set_containergroup(row["container_group"]);
  out.set_x(place.x);
  out.set_y(place.y);
  const auto& counters = serveCustomers(player, reply);
  const auto found = counters.find(id);
  if (found == counters.end()) return;
  const Counter& counter = found->second;
  out.set_sellitemid(counter.item);
  out.set_sellitemnum(counter.num);
  out.set_sellitemmax(counter.max);
  out.set_nextselltime(counter.next);
}

template <class List>
void describeAll(Player& player, List& out, Reply& reply) {
  for (const auto& [id, place] : hallOf(player).furniture) describe(player, id, *out.Add(), reply);
}

const bool shows = on<MarketSceneAllReq>([](Player& player, const MarketSceneAllReq&, Reply& reply) {
  auto& answer = reply.send<MarketSceneAllRes>();
  answer.mutable_scene()->set_scenelevel(floorLevel);
  describeAll(player, *answer.mutable_furnitures(), reply);
});

const bool lists =
    on<MarketFurnitureListReq>([](Player& player, const MarketFurnitureListReq&, Reply& reply) {
      describeAll(player, *reply.send<MarketFurnitureListRes>().mutable_infos(), reply);
    });

const bool tells =
    on<MarketFurnitureOneReq>([](Player& player, const MarketFurnitureOneReq& request, Reply& reply) {
      const int id = request.furnitureid();
      if (hallOf(player).furniture.contains(id))
        describe(player, id, *reply.send<MarketFurnitureOneRes>().mutable_info(), reply);
    });

// The next counter of a kind that the player doesn't have yet.
const json* nextOf(int group, const Hall& hall) {
  const json* next = nullptr;
  for (const json& row : Tables::rows("t_market_container"))
    if (row["container_group"] == group && row["container_group_type"] == sells &&
        !hall.furniture.contains(row["id"]) &&
        (!next || row["container_unlock_lv"] < (*next)["container_unlock_lv"]))
      next = &row;
  return next;
}

const bool builds =
    on<MarketFurnitureCreateReq>([](Player& player, const MarketFurnitureCreateReq& request, Reply& reply) {
      Hall& hall = hallOf(player);
      const json* row = nextOf(request.containergroup(), hall);
      if (!row || (*row)["container_unlock_lv"] > player.of<Profile>().level) return;
      const int id = (*row)["id"];
      const auto place = hall.placeFor(id);
      if (!place || !charge(player, costOf((*row)["container_unlock_consume"]), reply)) return;
      hall.furniture[id] = *place;
      serveCustomers(player, reply)[id];
      describe(player, id, *reply.send<MarketFurnitureCreateRes>().mutable_info(), reply);
    });

}  // namespace
