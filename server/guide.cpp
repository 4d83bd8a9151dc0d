// New players: what they begin with, and how far the guide has led them. What a step pays stands in the
// table.
#include "guide.h"

#include "buffs.h"
#include "game/Guide.pb.h"
#include "heroes.h"
#include "items.h"
#include "lasting.h"
#include "player.h"
#include "tables.h"
#include "town.h"

using namespace protocol;
using nlohmann::json;

namespace {

constexpr int story = 0;  // stands among the groups

struct Guided {
  bool newcomer = false;
  std::map<int, int> done;  // the last step of each group
  std::set<int> learnt;     // groups that are over, however many steps they may get
  int group = 0, step = 0;  // what the player has done, but not left yet
};
LASTS(Guided, newcomer, done, learnt, group, step)

const json* find(int group, int step) {
  for (const json& row : Tables::rows("t_guide"))
    if (row["F_Guide_Group"] == group && row["F_Step"] == step) return &row;
  return nullptr;
}

bool isLast(const json& step) {
  return step.value("F_End", 0) == 1;
}

// The player's program tells of no others.
bool counts(const json& step) {
  return step.value("F_Crux", 0) == 1 || isLast(step);
}

// Groups that begin by themselves wait for a level, the first of "3,4,5".
bool isOpen(Player& player, int group) {
  const json* first = find(group, 1);
  return first && std::atoi(first->value("F_Open_Parameter", "0").c_str()) <= player.of<Profile>().level;
}

void pay(Player& player, const json& row, Reply& reply) {
  const std::map<int, int> reward = costOf(row.value("F_reward", ""));
  if (reward.empty()) return;
  give(player, reward, reply);
  std::map<int, int> shown = reward;
  shown.erase(Bag::Experience);
  if (!shown.empty()) show(reply, 1, shown);
}

// A town in which everything can be tried at once: the level at which the last recipe opens, all heroes, and
// stores for some days.
void furnish(Player& player) {
  constexpr int level = 36, warehouse = BuildingType::cangku, heroes = 12, firstHero = 101;
  enum Type { Crop = 1, Goods = 2 };
  player.of<Profile>().level = level;
  for (int i = 0; i < heroes; ++i) settle(player, firstHero + i, 1 + i % 3);
  Bag& bag = player.of<Bag>();
  bag.items[Bag::Jewel] = {2000};
  bag.items[Bag::Coin] = {200'000};
  for (auto& [id, held] : bag.items)
    if (const json& row = Tables::row("t_item", id); !row.is_null())
      if (const int type = row.value("F_type", 0); type == Crop || type == Goods)
        held.num = type == Crop ? 30 : 10;
  for (auto& [id, building] : player.of<Standing>().buildings)
    if (building.type == warehouse)
      for (const json& row : Tables::rows("t_building_level"))
        if (row["F_building_id"] == warehouse * 100 + 1 && row["F_player_lv"] <= level) {
          building.level = row["F_lv"];
          bag.capacity = row["F_capacity"];
        }
}

const bool goesOn = on<FinishGuideReq>([](Player& player, const FinishGuideReq& request, Reply& reply) {
  enum { Acted, Finished };
  Guided& guided = player.of<Guided>();
  const int group = request.guideid(), step = request.step();
  const json* row = find(group, step);
  if (group != story && (!row || !counts(*row) || !isOpen(player, group))) return;
  auto& answer = reply.send<FinishGuideRes>();
  answer.set_guideid(group);
  answer.set_step(step);
  int& last = guided.done.emplace(group, 0).first->second;
  if (step <= last || guided.learnt.contains(group)) return;
  if (request.flag() == Acted) {
    guided.group = group;
    guided.step = step;
    return;
  }
  const int before = std::exchange(last, step);
  if (guided.group == group && guided.step <= step) guided.group = guided.step = 0;
  if (!row) return;
  if (isLast(*row)) guided.learnt.insert(group);
  // A broken line may have kept back the news of those before it.
  for (int passed = before + 1; passed <= step; ++passed)
    if (const json* one = find(group, passed); one && counts(*one)) pay(player, *one, reply);
});

}  // namespace

void beginAnew(Standing& town) {
  using Kind = Tarn::Ids::BUILDING_CODE;
  const auto kept = [](const Standing::Building& one) {
    if (one.type == BuildingType::gengdi) return one.x >= 33 && one.x < 36 && one.y >= 37;
    return kindOf(one.type) != Kind::FACTORY && kindOf(one.type) != Kind::BREEDING;
  };
  std::erase_if(town.buildings, [&](const auto& entry) { return !kept(entry.second); });
  for (auto& [id, one] : town.buildings) {
    one.level = 1;
    const json& first = Tables::row("t_building_unlock", one.type * 100 + 1);
    if (kindOf(one.type) != Kind::DECORATION && !first.is_null() && first["f_level"] > 1)
      one.state = Standing::Broken;
  }
}

bool hasBegun(Player& player) {
  return !player.name.empty() || player.of<Guided>().newcomer;
}

void receive(Player& player, Reply& reply) {
  constexpr int quickCrops = 111;
  constexpr int64_t hour = 3'600'000;
  if (hasBegun(player)) return;
  if (!reply.server.of<Newcomers>().guided) {
    player.name = "新的小镇";
    if (reply.server.of<Newcomers>().settled) furnish(player);
    return;
  }
  player.of<Guided>().newcomer = true;
  player.of<Profile>().level = 1;
  Bag& bag = player.of<Bag>();
  bag.items = {{Bag::Jewel, {20}}, {Bag::Coin, {200}}};
  bag.capacity = Tables::row("t_building_level", 301011).value("F_capacity", 1000);
  beginAnew(player.of<Standing>());
  grantBuff(player, quickCrops, hour, reply);
}

bool learns(Player& player, int group) {
  const Guided& guided = player.of<Guided>();
  return guided.newcomer && !guided.learnt.contains(group);
}

void tellGuides(Player& player, Reply& reply) {
  Guided& guided = player.of<Guided>();
  for (const auto& [group, last] : guided.done)  // older files don't say what is learnt
    if (const json* row = find(group, last); row && isLast(*row)) guided.learnt.insert(group);
  std::map<int, int> done = guided.done;
  for (const json& row : Tables::rows("t_guide")) {
    const int group = row["F_Guide_Group"], step = row["F_Step"];
    if (!guided.newcomer || guided.learnt.contains(group)) done[group] = std::max(done[group], step);
  }
  auto& list = reply.push<GuideListRes>();
  for (const auto& [group, last] : done) {
    GuideInfo& info = *list.add_guides();
    info.set_guideid(group);
    info.set_step(last);
  }
  if (!guided.group) return;
  list.mutable_preguide()->set_guideid(guided.group);
  list.mutable_preguide()->set_step(guided.step);
}
