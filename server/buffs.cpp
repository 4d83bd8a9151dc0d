#include "buffs.h"

#include <utility>

#include "calendar.h"
#include "game/Buff.pb.h"
#include "lasting.h"
#include "tables.h"
#include "town.h"

namespace {

constexpr int64_t presentLasts = 7'200'000;  // milliseconds
enum Buff { Fields = 101, Farms = 102, Factories = 103, Trains = 112 };

struct Buffs {
  std::map<int, int64_t> until;  // milliseconds, by row of t_buff
  int64_t lastPresent = 0;       // the day
};
LASTS(Buffs, until, lastPresent)

bool helps(const nlohmann::json& row, int buildingType) {
  const std::string types = ":" + row.value("target_option", "") + ":";
  return types.find(":" + std::to_string(buildingType) + ":") != types.npos;
}

std::vector<int> presents(Player& player) {
  std::vector<int> all{Fields, Farms, Factories};
  for (const auto& [id, building] : player.of<Standing>().buildings)
    if (building.type == BuildingType::gaotie && building.state == Standing::Idle) all.push_back(Trains);
  return all;
}

}  // namespace

void tellBuffs(Player& player, Reply& reply) {
  Buffs& buffs = player.of<Buffs>();
  const int64_t now = reply.server.millis();
  if (newDay(buffs.lastPresent, now))
    for (const int id : presents(player)) buffs.until[id] = std::max(buffs.until[id], now + presentLasts);
  std::erase_if(buffs.until, [&](const auto& buff) { return buff.second < now; });
  auto& all = reply.push<protocol::GlobalBuffsRes>();
  for (const auto& [id, until] : buffs.until) {
    auto& info = *all.add_buffs();
    info.set_buffid(id);
    info.set_endtime(until);
  }
}

void grantBuff(Player& player, int id, int64_t millis, Reply& reply) {
  int64_t& until = player.of<Buffs>().until[id];
  until = std::max(until, reply.server.millis()) + millis;
  tellBuffs(player, reply);
}

int buffOf(Player& player, int buildingType, int64_t now, BuffKind kind) {
  int sum = 0;
  for (const int id : buffsOf(player, buildingType, now, kind)) sum += buffOption(id);
  return sum;
}

std::vector<int> buffsOf(Player& player, int buildingType, int64_t now, BuffKind kind) {
  std::vector<int> found;
  for (const auto& [id, until] : player.of<Buffs>().until) {
    const auto& row = Tables::row("t_buff", id);
    if (until >= now && !row.is_null() && row.value("buff_type", 0) == kind && helps(row, buildingType))
      found.push_back(id);
  }
  return found;
}

int buffOption(int id) {
  const auto& row = Tables::row("t_buff", id);
  return row.is_null() ? 0 : std::stoi(row.value("buff_option", "0"));
}
