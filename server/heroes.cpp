// The player's heroes: who has been drawn, what they have learned, and who has been sold.
#include "heroes.h"

#include <algorithm>
#include <cstdio>
#include <random>

#include "calendar.h"
#include "core/tip.h"
#include "items.h"
#include "lasting.h"
#include "tables.h"
#include "tasks.h"
#include "workers.h"

using namespace protocol;
using nlohmann::json;

LASTS(Roster, all, favors, unseen, drawn, day)

namespace {

constexpr int drawsADay = 100;
constexpr int heroGroup = 3;  // of t_hero_draw_info; ten draws bring one of them at least

Roster& today(Player& player, const Reply& reply) {
  Roster& heroes = player.of<Roster>();
  if (newDay(heroes.day, reply.server.millis())) heroes.drawn = 0;
  return heroes;
}

const json* find(const std::string& table, auto wanted) {
  const json& rows = Tables::rows(table);
  const auto row = std::ranges::find_if(rows, wanted);
  return row == rows.end() ? nullptr : &*row;
}

const bool lists = on<HeroInfosReq>([](Player& player, const HeroInfosReq&, Reply& reply) {
  tellHeroes(player, reply.send<HeroInfosRes>());
});

// --- Drawing ---

int weightOf(int group) {  // 0 for all
  int weight = 0;
  for (const json& row : Tables::rows("t_hero_draw_info"))
    if (!group || row["f_group"] == group) weight += row["f_weight"].get<int>();
  return weight;
}

const json& drawOne(int group) {
  static std::mt19937 numbers(std::random_device{}());
  int left = std::uniform_int_distribution(1, weightOf(group))(numbers);
  return *find("t_hero_draw_info", [&](const json& row) {
    return (!group || row["f_group"] == group) && (left -= row["f_weight"].get<int>()) <= 0;
  });
}

// The client asks for it when it shows what has been drawn.
const bool counts = on<HeroDrawConfigReq>([](Player& player, const HeroDrawConfigReq&, Reply& reply) {
  player.of<Roster>().unseen.clear();
  auto& answer = reply.send<HeroDrawConfigRes>();
  answer.set_todaydrawnum(today(player, reply).drawn);
  answer.set_todaydrawnummax(drawsADay);
});

const bool draws = on<HeroDrawReq>([](Player& player, const HeroDrawReq& request, Reply& reply) {
  const json& kind = Tables::row("t_hero_draw_config", request.drawtpye());
  if (kind.is_null()) return;
  const int number = kind["F_draw_num"];
  Roster& heroes = today(player, reply);
  if (heroes.drawn + number > drawsADay) return tip(reply, Tip::drawTenLimit);
  const auto tickets = costOf(kind["F_cost1"]);
  const bool enough = std::ranges::all_of(
      tickets, [&](const auto& one) { return player.of<Bag>().count(one.first) >= one.second; });
  if (!charge(player, enough ? tickets : costOf(kind["F_cost2"]), reply)) return;
  heroes.drawn += number;

  std::vector<const json*> drawn;
  for (int i = 0; i < number; ++i) drawn.push_back(&drawOne(0));
  const auto isHero = [](const json* row) { return (*row)["f_group"] == heroGroup; };
  const bool needsOne = number >= 10 || heroes.all.empty();  // or has nobody yet
  if (needsOne && std::ranges::none_of(drawn, isHero)) drawn.back() = &drawOne(heroGroup);

  std::map<int, int> gained = costOf(kind["F_one_reward"]);
  heroes.unseen.clear();
  auto& answer = reply.send<HeroDrawRes>();
  answer.set_drawtpye(request.drawtpye());
  for (const json* row : drawn) {
    DrawRewardInfo& reward = *answer.add_rewards();
    reward.set_rewardid((*row)["f_reward_id"]);
    reward.set_rewardnum((*row)["f_reward_num"]);
    gained[reward.rewardid()] += reward.rewardnum();
    heroes.unseen[reward.rewardid()] += reward.rewardnum();
  }
  give(player, gained, reply);
});

const bool showsPool = on<HeroDrawPoolReq>([](Player&, const HeroDrawPoolReq&, Reply& reply) {
  auto& answer = reply.send<HeroDrawPoolRes>();
  answer.set_drawpooltxt("每次招募都会得到下面的一份礼物，十次招募必得一位伙伴。");
  for (const auto& [group, name] : {std::pair{heroGroup, "伙伴"}, {2, "伙伴碎片"}, {1, "礼物和加速券"}}) {
    DrawRewardPoolInfo& pool = *answer.add_rewardpool();
    char percent[16];
    std::snprintf(percent, sizeof percent, "%.1f", 100.0 * weightOf(group) / weightOf(0));
    pool.set_rewardname(name);
    pool.set_probability(percent);
    for (const json& row : Tables::rows("t_hero_draw_info"))
      if (row["f_group"] == group) pool.add_items(row["f_reward_id"]);
  }
});

// --- Growing ---

int needed(int model, int level) {  // 0 at the top
  const json* row = find("t_hero_favor", [&](const json& row) {
    return row["f_hero_id"] == model && row["f_favor_lv"] == level;
  });
  return row ? row->value("f_hero_favor_exp", 0) : 0;
}

const bool learns = on<HeroLevelUpgradeReq>([](Player& player, const HeroLevelUpgradeReq& request,
                                               Reply& reply) {
  const auto favor = player.of<Roster>().favors.find(request.id());
  if (favor == player.of<Roster>().favors.end() || !needed(request.id(), favor->second.level())) return;
  std::map<int, int> presents;
  int64_t experience = favor->second.exp();
  for (const Item& item : request.items()) {
    const json* row = find("t_hero_item_exp", [&](const json& row) {
      return row["f_hero_id"] == request.id() && row["f_item_id"] == item.itemid();
    });
    if (!row || item.num() < 1 || item.num() > 9999 || !presents.emplace(item.itemid(), item.num()).second)
      return;
    experience += int64_t(item.num()) * (*row)["f_exp"].get<int>();
  }
  if (!charge(player, presents, reply)) return;
  int level = favor->second.level();
  for (int next = needed(request.id(), level); next && experience >= next; next = needed(request.id(), level))
    experience -= next, ++level;
  favor->second.set_level(level);
  favor->second.set_exp(needed(request.id(), level) ? int(experience) : 0);
  *reply.push<HeroExpRes>().add_explist() = favor->second;
});

const json& starRow(const HeroInfo& hero) {
  static const json none = json::object();
  const json* row = find("t_hero_star", [&](const json& row) {
    return row["f_hero_id"] == hero.modelid() && row["F_hero_star"] == hero.star();
  });
  return row ? *row : none;
}

const bool rises =
    on<HeroStarUpgradeReq>([](Player& player, const HeroStarUpgradeReq& request, Reply& reply) {
      const auto hero = player.of<Roster>().all.find(request.id());
      if (hero == player.of<Roster>().all.end()) return;
      const auto cost = costOf(starRow(hero->second).value("F_star_upgrade_cost", ""));
      if (cost.empty() || !charge(player, cost, reply)) return;
      hero->second.set_star(hero->second.star() + 1);
      *reply.push<HeroInfoUpdataRes>().add_heros() = hero->second;
    });

const bool sells = on<HeroDeleteReq>([](Player& player, const HeroDeleteReq& request, Reply& reply) {
  auto& heroes = player.of<Roster>().all;
  std::map<int, int> price;
  auto& answer = reply.send<HeroInfoDeleteRes>();
  for (const int id : request.heroid()) {
    const auto hero = heroes.find(id);
    if (hero == heroes.end()) continue;
    for (const auto& [item, count] : costOf(starRow(hero->second).value("F_hero_sell", "")))
      price[item] += count;
    if (hero->second.buildingid()) sendTo(player, hero->second, 0, reply);
    heroes.erase(hero);
    answer.add_heroid(id);
  }
  if (!price.empty()) give(player, price, reply);
});

}  // namespace

HeroInfo& settle(Player& player, int model, int star) {
  Roster& heroes = player.of<Roster>();
  HeroFavor& favor = heroes.favors[model];
  favor.set_modelid(model);
  favor.set_level(std::max(favor.level(), 1));
  const int id = heroes.all.empty() ? 1 : heroes.all.rbegin()->first + 1;
  HeroInfo& hero = heroes.all[id];
  hero.set_id(id);
  hero.set_modelid(model);
  hero.set_star(star);
  return hero;
}

void hire(Player& player, int model, int count, Reply& reply) {
  for (int i = 0; i < count; ++i) *reply.push<HeroInfoUpdataRes>().add_heros() = settle(player, model, 1);
  progress(player, Counted::Hired, model, count, reply);
}

void tellDraws(Player& player, Reply& reply) {
  const auto drawn = std::exchange(player.of<Roster>().unseen, {});
  if (!drawn.empty()) show(reply, 1, drawn);
}

void tellHeroes(Player& player, HeroInfosRes& out) {
  Roster& heroes = player.of<Roster>();
  heroes.told.clear();
  for (const auto& [id, hero] : heroes.all) {
    *out.add_heros() = hero;
    heroes.told.insert(id);
  }
  for (const auto& [model, favor] : heroes.favors) *out.add_favors() = favor;
}
