// The world that a player enters: what stands in the town, what he holds, and other players' towns.
#include "town.h"

#include <algorithm>

#include "accounts.h"
#include "buffs.h"
#include "cards.h"
#include "chat.h"
#include "core/chance.h"
#include "engine/files.h"
#include "game/BuildingMsg.pb.h"
#include "game/Friend.pb.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "ground.h"
#include "guests.h"
#include "guide.h"
#include "heroes.h"
#include "items.h"
#include "lasting.h"
#include "map/townDrawing.h"
#include "player.h"
#include "production.h"
#include "shop.h"
#include "tables.h"
#include "thief.h"
#include "welfare.h"

using namespace protocol;

LASTS(Standing::Building, type, x, y, level, state, start, end, experience, helps)
LASTS(Standing, buildings)

namespace {

void tellBuildings(Player& owner, BuildingInfosRes& list, int64_t now) {
  list.set_playerid(owner.id);
  renewHelps(owner, now);
  for (const auto& [id, building] : owner.of<Standing>().buildings)
    describe(id, building, now, *list.add_datas());
}

void tellTown(Player& owner, Reply& reply) {
  auto& world = reply.push<BuildingInitRes>();
  const int64_t now = reply.server.millis();
  tellBuildings(owner, *world.mutable_infos(), now);
  tellProduction(owner, world, now);
  tellGround(owner, reply);
}

void tellItems(Player& player, Reply& reply) {
  const Bag& bag = player.of<Bag>();
  auto& room = reply.push<ItemBagRes>();
  room.set_num(bag.capacity);
  room.set_numadd(bag.added);
  auto& items = reply.push<ItemChangeRes>();
  for (const auto& [id, held] : bag.items) {
    ItemInfo& info = *items.add_items();
    info.set_itemid(id);
    info.set_num(held.num);
    info.set_exprietime(held.expiry);
  }
}

// They have lived here for a while, and the first has changed a lot.
struct Neighbour {
  const char* name;
  int level, head;
  const char* drawing = nullptr;  // of the town; without one it is that in which everybody begins
};
constexpr Neighbour neighbours[] = {
    {"隔壁的小镇", 30, 1, "neighbour"}, {"桃花渡", 18, 5}, {"星星农场", 24, 10}};

struct Whereabouts {
  int host = 0;  // none at home
};

void go(Player& player, int host, Server& server) {
  moveGuest(player, std::exchange(player.of<Whereabouts>().host, host), host, server);
}

const bool enters = on<LoginWorldReq>([](Player& player, const LoginWorldReq& request, Reply& reply) {
  enum { Arrives, ComesBack };  // after a broken line
  go(player, 0, reply.server);
  tellTown(player, reply);
  tellItems(player, reply);
  tellDraws(player, reply);
  tellBuffs(player, reply);
  tellPrivileges(player, reply);
  tellGuides(player, reply);
  tellShopNews(player, reply);
  enterChat(player, request.logintype() == ComesBack, reply);
  tellThief(player, reply);
  if (request.logintype() == Arrives) tellPresents(player, reply);
});

const bool looksAround = on<BuildingInfosReq>([](Player&, const BuildingInfosReq& request, Reply& reply) {
  if (Player* owner = resident(reply.server, request.playerid()))
    tellBuildings(*owner, reply.send<BuildingInfosRes>(), reply.server.millis());
});

const bool visits = on<VisitPlayerReq>([](Player& player, const VisitPlayerReq& request, Reply& reply) {
  visit(player, request.playerid(), reply);
});

}  // namespace

int kindOf(int buildingType) {
  const auto& row = Tables::row("t_building_base", buildingType);
  return row.is_null() ? 0 : row.value("F_code_type", 0);
}

bool isNeighbour(int id) {
  return id >= neighbour && id < neighbour + int(std::size(neighbours));
}

Player* resident(Server& server, int id) {
  const auto& accounts = server.of<Accounts>().all;
  if (!isNeighbour(id) && std::ranges::find(accounts, id, &Account::id) == accounts.end()) return nullptr;
  Player& host = server.player(id);
  if (!host.name.empty()) return &host;
  if (!isNeighbour(id)) return nullptr;
  const Neighbour& who = neighbours[id - neighbour];
  host.name = who.name;
  host.of<Profile>() = {.level = who.level, .head = who.head};
  if (who.drawing) {
    host.of<Ground>().take(who.drawing);
    host.of<Standing>().take(who.drawing);
  }
  return &host;
}

void visit(Player& player, int host, Reply& reply) {
  auto& answer = reply.send<VisitPlayerRes>();  // empty when there is nobody to visit
  Player* visited = host == player.id ? &player : resident(reply.server, host);
  if (!visited) return;
  go(player, visited == &player ? 0 : host, reply.server);
  describe(*visited, *answer.mutable_player());
  tellTown(*visited, reply);
}

bool isAtHome(Player& player) {
  return !player.of<Whereabouts>().host;
}

void Standing::take(const std::string& drawing) {
  const std::string text = readFile("server/towns/" + drawing + ".buildings").value();
  buildings.clear();
  for (const TownDrawing::Cell& cell : TownDrawing::read(text).cells)
    if (const int type = cell.thing("building"))
      add({.type = type,
           .x = cell.x,
           .y = cell.y,
           .level = std::max(cell.thing("level"), 1),
           .state = cell.thing("broken") ? Broken : Idle});
}

// A town counts on from a number of its own, since clients tell buildings of all towns apart by theirs. Those
// below belong to the map's plots.
int Standing::add(const Building& building) {
  constexpr int plots = 20000, apart = 10000;
  int last = buildings.empty() ? 0 : buildings.rbegin()->first;
  if (last < plots) last = plots + apart * chance(0, 200'000);
  buildings[last + 1] = building;
  return last + 1;
}

void describe(int id, const Standing::Building& building, int64_t now, BuildingInfo& out) {
  out.set_id(id);
  out.set_state(building.state);
  out.set_canusehelpnum(building.helpsLeft(now));
  if (building.state == Standing::Removed) return;
  if (building.state == Standing::Working) {
    out.mutable_buildingstate()->set_starttime(building.start);
    out.mutable_buildingstate()->set_endtime(building.end);
  }
  BuildingPro& pro = *out.mutable_pro();
  pro.set_modelid(building.type);
  pro.set_modelnum(1);
  pro.set_modellevel(building.level);
  pro.mutable_location()->set_x(building.x);
  pro.mutable_location()->set_y(building.y);
}
