// What players do with their buildings: placing, moving, opening, finishing, improving and removing them.
#include "buildings.h"

#include "core/tip.h"
#include "engine/files.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "ground.h"
#include "guests.h"
#include "items.h"
#include "map/townDrawing.h"
#include "player.h"
#include "production.h"
#include "tables.h"
#include "tasks.h"
#include "town.h"
#include "videos.h"
#include "workers.h"

using namespace protocol;
using nlohmann::json;
using Building = Standing::Building;

namespace {

enum Change { Other = 0, Placed = 11, Opened = 12, Moved = 13, Finished = 14, Upgraded = 15 };

// What the map itself brings: land that is still to be opened.
const std::map<int, Building>& designed() {
  static const std::map<int, Building> all = [] {
    std::map<int, Building> read;
    const TownDrawing town = TownDrawing::read(readFile("content/Data/home.town").value());
    for (const TownDrawing::Cell& cell : town.cells)
      if (const int type = cell.thing("building")) read[town.numberOf(cell)] = {type, cell.x, cell.y};
    return read;
  }();
  return all;
}

void tell(Player& owner, int change, int id, const Building& building, Reply& reply) {
  auto& news = reply.push<BuildingInfosRes>();
  news.set_playerid(owner.id);
  news.set_changetype(change);
  describe(id, building, reply.server.millis(), *news.add_datas());
  tellGuests(owner, news, reply.server);
}

// The building, if it stands; else a tip.
Building* find(Player& player, int id, Reply& reply) {
  auto& buildings = player.of<Standing>().buildings;
  const auto found = buildings.find(id);
  if (found != buildings.end() && found->second.state != Standing::Removed) return &found->second;
  tip(reply, Tip::buildingMissing);
  return nullptr;
}

// --- Prices and times ---

int countOf(Player& player, int type) {
  int count = 0;
  for (const auto& [id, one] : player.of<Standing>().buildings)
    count += one.type == type && (type == BuildingType::weijiesuodikuai || one.state != Standing::Removed);
  return count;
}

// The row for so many of a type. Where the next rows are missing, the last one before them holds.
const json& rowFor(int type, int count) {
  static const json none;
  const json* best = &none;
  for (const json& row : Tables::rows("t_building_unlock")) {
    const int number = row["F_unlock_num"];
    if (row["F_building_id"] == type && number <= count &&
        (best->is_null() || number > (*best)["F_unlock_num"]))
      best = &row;
  }
  return *best;
}

int mostOf(int type, int level) {
  int most = 0;
  for (const json& row : Tables::rows("t_building_unlock"))
    if (row["F_building_id"] == type && row["f_level"] <= level)
      most = std::max<int>(most, row["F_unlock_num"]);
  return most;
}

// Charges for the work and begins it; what takes no time is done at once.
bool begin(Player& player, Building& building, const json& row, Reply& reply) {
  if (player.of<Profile>().level < row["f_level"]) return tip(reply, Tip::levelLow), false;
  if (!charge(player, costOf(row["F_build_start_cost"]), reply)) return false;
  const int seconds = row.value("F_build_time", 0), experience = row.value("F_exp", 0);
  building.state = seconds ? Standing::Working : Standing::Idle;
  building.start = reply.server.millis();
  building.end = building.start + seconds * 1000;
  building.experience = experience;
  if (!seconds && experience) gainExperience(player, experience, reply);
  return true;
}

// --- Places ---

// Nothing for a type that has left the tables.
std::pair<int, int> sizeOf(const Building& building) {
  const json& row = Tables::row("t_building_base", building.type);
  return row.is_null() ? std::pair(0, 0) : std::pair(row.value("F_size_x", 1), row.value("F_size_y", 1));
}

bool overlap(const Building& one, const Building& other) {
  const auto [width, height] = sizeOf(one);
  const auto [otherWidth, otherHeight] = sizeOf(other);
  return otherWidth && one.x < other.x + otherWidth && other.x < one.x + width &&
         one.y < other.y + otherHeight && other.y < one.y + height;
}

bool isFree(const Standing& standing, int id, const Building& wanted) {
  const auto [width, height] = sizeOf(wanted);
  if (!isOnMap(wanted.x, wanted.y) || !isOnMap(wanted.x + width - 1, wanted.y + height - 1)) return false;
  for (const auto& [other, building] : standing.buildings)
    if (other != id && building.state != Standing::Removed && overlap(wanted, building)) return false;
  for (const auto& [other, building] : designed())
    if (!standing.buildings.contains(other) && overlap(wanted, building)) return false;
  return true;
}

// --- Requests ---

const bool places = on<BuildingCreateReq>([](Player& player, const BuildingCreateReq& request, Reply& reply) {
  const int type = request.modelid(), owned = countOf(player, type);
  const json& row = rowFor(type, owned + 1);
  if (row.is_null() || type == BuildingType::weijiesuodikuai) return tip(reply, Tip::buildingMissing);
  if (owned >= mostOf(type, player.of<Profile>().level)) return tip(reply, Tip::limitReached);
  Building building{type, request.location().x(), request.location().y()};
  if (!isFree(player.of<Standing>(), 0, building)) return tip(reply, Tip::placeTaken);
  if (!begin(player, building, row, reply)) return;
  const int id = player.of<Standing>().add(building);
  tell(player, Placed, id, building, reply);
  tellProduction(player, id, reply);
  progress(player, Counted::Owned, type, 1, reply);
});

const bool moves = on<BuildingMoveReq>([](Player& player, const BuildingMoveReq& request, Reply& reply) {
  Building* building = find(player, request.id(), reply);
  if (!building) return;
  Building moved = *building;
  moved.x = request.location().x();
  moved.y = request.location().y();
  if (!isFree(player.of<Standing>(), request.id(), moved)) return tip(reply, Tip::placeTaken);
  *building = moved;
  tell(player, Moved, request.id(), moved, reply);
});

const bool removes = on<BuildingSellReq>([](Player& player, const BuildingSellReq& request, Reply& reply) {
  Building* building = find(player, request.id(), reply);
  if (!building) return;
  const std::string entry = "building_base_" + std::to_string(building->type);
  for (const json& row : Tables::rows("t_menu_icon")) {
    if (row["building_type"] != entry || row.value("F_dismantle", 0)) continue;
    sendAllHome(player, request.id(), reply);
    building->state = Standing::Removed;
    return tell(player, Other, request.id(), *building, reply);
  }
});

// Land, and what is broken.
const bool opens =
    on<SceneLockBuildingReq>([](Player& player, const SceneLockBuildingReq& request, Reply& reply) {
      auto& buildings = player.of<Standing>().buildings;
      const auto known = buildings.find(request.id());
      const auto land = designed().find(request.id());
      const bool broken = known != buildings.end() && known->second.state == Standing::Broken;
      if (!broken && (known != buildings.end() || land == designed().end()))
        return tip(reply, Tip::buildingMissing);
      Building building = broken ? known->second : land->second;
      const json& row = rowFor(building.type, building.type == BuildingType::weijiesuodikuai
                                                  ? countOf(player, BuildingType::weijiesuodikuai) + 1
                                                  : 1);
      if (row.is_null() || !begin(player, building, row, reply)) return;
      buildings[request.id()] = building;
      tell(player, Opened, request.id(), building, reply);
      progress(player, Counted::Owned, building.type, 1, reply);
    });

// Clocks that are told in whole seconds may be ahead by one.
const bool finishes =
    on<BuildingGetEndRewardReq>([](Player& player, const BuildingGetEndRewardReq& request, Reply& reply) {
      Building* building = find(player, request.id(), reply);
      if (!building || building->state != Standing::Working) return;
      if (reply.server.millis() + 1000 < building->end) return tip(reply, Tip::buildingBusy);
      const json& first = rowFor(building->type, 1);
      if (!first.is_null() && !charge(player, costOf(first["F_build_finish_cost"]), reply)) return;
      building->state = building->type == BuildingType::weijiesuodikuai ? Standing::Removed : Standing::Idle;
      tell(player, Finished, request.id(), *building, reply);
      tellProduction(player, request.id(), reply);
      progress(player, Counted::Owned, building->type, 1, reply);
      if (building->experience) gainExperience(player, building->experience, reply);
    });

const bool improves =
    on<BuildingUpgradeReq>([](Player& player, const BuildingUpgradeReq& request, Reply& reply) {
      Building* building = find(player, request.id(), reply);
      if (!building) return;
      if (building->state != Standing::Idle) return tip(reply, Tip::buildingBusy);
      const auto levelRow = [&](int level) -> const json& {
        static const json none;
        for (const json& row : Tables::rows("t_building_level"))
          if (row["F_building_id"] == building->type * 100 + 1 && row["F_lv"] == level) return row;
        return none;
      };
      const json &now = levelRow(building->level), &next = levelRow(building->level + 1);
      if (now.is_null() || next.is_null()) return tip(reply, Tip::limitReached);
      // A new line of the railway asks for its own level, all else for that of what is improved.
      const json& asks = building->type == BuildingType::gaotie ? next : now;
      if (player.of<Profile>().level < asks["F_player_lv"]) return tip(reply, Tip::levelLow);
      if (!charge(player, costOf(now["F_upgrade_cost"]), reply)) return;
      ++building->level;
      tell(player, Upgraded, request.id(), *building, reply);
      if (building->type == BuildingType::cangku) {
        Bag& bag = player.of<Bag>();
        bag.capacity = next["F_capacity"];
        auto& room = reply.push<ItemBagRes>();
        room.set_num(bag.capacity);
        room.set_numadd(bag.added);
        progress(player, Counted::Room, 0, 0, reply);
      }
      if (const int experience = now.value("F_exp", 0)) gainExperience(player, experience, reply);
    });

// --- Speeding up ---

std::vector<SpeedsUp>& features() {
  static std::vector<SpeedsUp> all;
  return all;
}

const bool hurries =
    on<BuildingAccelerateReq>([](Player& player, const BuildingAccelerateReq& request, Reply& reply) {
      constexpr int build = 6;
      auto& buildings = player.of<Standing>().buildings;
      const auto found = buildings.find(request.id());
      if (found == buildings.end()) return tip(reply, Tip::buildingMissing);
      Building& building = found->second;
      const bool works = building.state == Standing::Working;
      if (!works)
        for (const SpeedsUp& feature : features())
          if (feature(player, request, reply)) return;
      const int64_t now = reply.server.millis();
      if (payForTime(player, request, build, works ? building.end - now : 0, reply)) building.end = now;
      tell(player, Other, request.id(), building, reply);
    });

}  // namespace

bool speedsUp(SpeedsUp feature) {
  features().push_back(std::move(feature));
  return true;
}

bool payForTime(Player& player, const BuildingAccelerateReq& request, int kind, int64_t left, Reply& reply) {
  enum { currency = 0, video = 1, voucher = 2 };
  constexpr int train = 22;
  const int videoModule = kind == train ? 33 : 20;
  if (left <= 0) {  // it has ended by itself, as while a video was shown
    if (request.repaytype() == video) returnVideo(player, videoModule, reply.server.millis());
    return false;
  }
  const int seconds = std::max(int(left / 1000), 1);  // as the player sees it
  const auto priced = [&](int item, int number, int ratio) {
    return charge(player, {{item, number * ((seconds + ratio - 1) / ratio)}}, reply);
  };
  if (request.repaytype() == video) return useVideo(player, videoModule);
  if (request.repaytype() == currency) {
    const json& row = Tables::row("t_time_accelerate", kind);
    return !row.is_null() && priced(row["F_item_type"], row["F_item_num"], row["F_ratio"]);
  }
  for (const json& row : Tables::rows("t_item_time_repay"))
    if (row["item_id"] == request.repayoption() && row["module_type"] == kind)
      return priced(row["item_id"], 1, row.value("time_ratio", 1));
  return false;
}
