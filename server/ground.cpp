#include "ground.h"

#include "engine/files.h"
#include "game/BuildingMsg.pb.h"
#include "lasting.h"
#include "map/townDrawing.h"
#include "player.h"
#include "tables.h"
#include "town.h"

using namespace protocol;

LASTS(Ground, kinds, ways)

namespace {

// What the build menu offers at the player's level: kinds of ground are "tile", ways "scene".
bool mayLay(Player& player, const std::string& kind, int id) {
  const std::string number = "_" + std::to_string(id);
  for (const auto& row : Tables::rows("t_menu_icon")) {
    const std::string thing = row["building_type"];
    if (thing.starts_with(kind) && thing.ends_with(number)) return player.of<Profile>().level >= row["level"];
  }
  return false;
}

void add(SceneTexturesRes& answer, const Ground::Cell& cell, int kind) {
  SceneTexturesDatas& told = *answer.add_datas();
  told.set_x(cell.first);
  told.set_y(cell.second);
  told.set_textures(kind);
}

void add(SceneWayRes& answer, const Ground::Cell& cell, int way) {
  if (way) add(answer, cell, 0);  // what lay there before, perhaps of the other kind, is gone
  SceneWay& told = *answer.add_datas();
  told.set_x(cell.first);
  told.set_y(cell.second);
  told.set_way(way);
}

// Who has left home meanwhile sees it when he comes back.
const bool paints = on<SceneTexturesReq>([](Player& player, const SceneTexturesReq& request, Reply& reply) {
  auto& answer = reply.send<SceneTexturesRes>();
  for (const SceneTexturesDatas& wish : request.datas()) {
    if (!isOnMap(wish.x(), wish.y()) || !mayLay(player, "tile", wish.textures())) continue;
    player.of<Ground>().kinds[{wish.x(), wish.y()}] = wish.textures();
    if (isAtHome(player)) add(answer, {wish.x(), wish.y()}, wish.textures());
  }
});

const bool lays = on<SceneWayReq>([](Player& player, const SceneWayReq& request, Reply& reply) {
  auto& answer = reply.send<SceneWayRes>();
  for (const SceneWay& wish : request.datas()) {
    if (!isOnMap(wish.x(), wish.y())) continue;
    if (wish.way() != 0 && !mayLay(player, "scene", wish.way())) continue;
    player.of<Ground>().ways[{wish.x(), wish.y()}] = wish.way();
    if (isAtHome(player)) add(answer, {wish.x(), wish.y()}, wish.way());
  }
});

}  // namespace

bool isOnMap(int x, int y) {
  constexpr int side = 99;  // corners
  return x >= 0 && x < side && y >= 0 && y < side;
}

void Ground::take(const std::string& drawing) {
  const std::string text = readFile("server/towns/" + drawing + ".town").value();
  for (const TownDrawing::Cell& cell : TownDrawing::read(text).cells) {
    kinds[{cell.x, cell.y}] = cell.ground;
    const int road = cell.thing("road"), pavement = cell.thing("pavement");
    if (road || pavement || cell.thing("clear")) ways[{cell.x, cell.y}] = road ? road : pavement;
  }
}

void tellGround(Player& owner, Reply& reply) {
  auto& terrain = reply.push<SceneTexturesRes>();
  for (const auto& [cell, kind] : owner.of<Ground>().kinds) add(terrain, cell, kind);
  auto& roads = reply.push<SceneWayRes>();
  for (const auto& [cell, way] : owner.of<Ground>().ways) add(roads, cell, way);
}
