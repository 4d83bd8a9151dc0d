// Heroes at work: who may work where, what they can do there, and which bonds make them better.
#include "workers.h"

#include <algorithm>
#include <array>
#include <random>
#include <sstream>

#include "core/tip.h"
#include "heroes.h"
#include "items.h"
#include "lasting.h"
#include "production.h"
#include "tables.h"
#include "tasks.h"
#include "town.h"

using namespace protocol;
using nlohmann::json;

namespace {

constexpr size_t places = 5;  // in each building

// When heroes have brought something along last, by their ids: player.of<Finds>().
struct Finds {
  std::map<int, int64_t> last;
};
LASTS(Finds, last)

// --- What the tables say ---

std::vector<int64_t> numbersOf(const std::string& text) {  // "103:104"
  std::vector<int64_t> numbers;
  std::istringstream in(text);
  for (int64_t number; in >> number; in.ignore()) numbers.push_back(number);
  return numbers;
}

// "more--1--103:104--240:1": what somebody can do, for which kinds of buildings, and how well.
struct Property {
  std::string name;
  std::vector<int64_t> buildings, values;

  explicit Property(std::string text = "") {
    const auto next = [&] {
      const size_t end = std::min(text.find("--"), text.size());
      const std::string part = text.substr(0, end);
      text.erase(0, end + 2);
      return part;
    };
    name = next();
    next();
    buildings = numbersOf(next());
    values = numbersOf(next());
  }
  bool helps(int type) const { return std::ranges::count(buildings, type) > 0; }
  int64_t value(size_t index) const { return index < values.size() ? values[index] : 0; }
};

// By hero and star, or by hero and level.
using Properties = std::map<std::pair<int, int>, Property>;
Properties readProperties(const char* table, const char* step) {
  Properties all;
  for (const json& row : Tables::rows(table))
    all[{row["f_hero_id"], row[step]}] = Property(row.value("f_property", ""));
  return all;
}

const Property& propertyOf(const Properties& all, int model, int step) {
  static const Property none;
  const auto found = all.find({model, step});
  return found == all.end() ? none : found->second;
}

// What a hero can do by his stars, and by his level.
std::array<const Property*, 2> skillsOf(Roster& heroes, const HeroInfo& hero) {
  static const Properties stars = readProperties("t_hero_star", "F_hero_star"),
                          levels = readProperties("t_hero_favor", "f_favor_lv");
  return {&propertyOf(stars, hero.modelid(), hero.star()),
          &propertyOf(levels, hero.modelid(), heroes.favors[hero.modelid()].level())};
}

// --- Who works where ---

std::vector<const HeroInfo*> workersIn(Player& player, int building) {
  std::vector<const HeroInfo*> workers;
  for (const auto& [id, hero] : player.of<Roster>().all)
    if (hero.buildingid() == building) workers.push_back(&hero);
  return workers;
}

// "count=2" asks for so many members of a bond at work together, "star=3" for all of them with such stars.
bool isMet(const std::string& condition, const std::vector<const HeroInfo*>& present, size_t members) {
  const int asked = std::stoi(condition.substr(condition.find('=') + 1));
  if (condition.starts_with("count=")) return int(present.size()) >= asked;
  return present.size() == members &&
         std::ranges::all_of(present, [&](const HeroInfo* hero) { return hero->star() >= asked; });
}

// The bonds to which somebody there belongs, with the conditions that are met.
std::vector<HeroRelationInfo> bondsOf(const std::vector<const HeroInfo*>& workers) {
  std::vector<HeroRelationInfo> bonds;
  for (const json& relation : Tables::rows("t_hero_relation_main")) {
    const auto members = numbersOf(relation["f_hero_ids"]);
    std::vector<const HeroInfo*> present;
    for (const HeroInfo* hero : workers)
      if (std::ranges::count(members, hero->modelid())) present.push_back(hero);
    if (present.empty()) continue;
    HeroRelationInfo& bond = bonds.emplace_back();
    bond.set_relationid(relation["id"]);
    for (const json& row : Tables::rows("t_hero_relation_condition"))
      if (row["f_relation_id"] == relation["id"] &&
          isMet(row["f_hero_relation_condition"], present, members.size()))
        bond.add_conditionid(row["id"]);
  }
  return bonds;
}

// Calls use(hero, property) for all that helps a building. Fields and the waterworks have no place to work
// at: whoever knows about them looks after them from wherever he works, one of each kind at most.
template <class F>
void eachSkill(Player& player, int building, F use) {
  const auto& buildings = player.of<Standing>().buildings;
  const auto found = buildings.find(building);
  Roster& heroes = player.of<Roster>();
  if (found == buildings.end() || heroes.all.empty()) return;
  const int type = found->second.type;
  std::set<int> from, models, bonds;
  if (canBeEntered(type))
    from = {building};
  else
    for (const auto& [id, hero] : heroes.all) from.insert(hero.buildingid());
  from.erase(0);
  for (const int place : from) {
    const auto workers = workersIn(player, place);
    for (const HeroInfo* hero : workers) {
      if (!models.insert(hero->modelid()).second) continue;
      for (const Property* one : skillsOf(heroes, *hero))
        if (one->helps(type)) use(hero->id(), *one);
    }
    for (const HeroRelationInfo& bond : bondsOf(workers))
      for (const int condition : bond.conditionid())
        if (const Property one(Tables::row("t_hero_relation_condition", condition)["f_property"]);
            one.helps(type) && bonds.insert(condition).second)
          use(0, one);
  }
}

// Whether he is of any use there, or looks after the fields from there.
bool isOfUse(Roster& heroes, const HeroInfo& hero, int type) {
  return std::ranges::any_of(skillsOf(heroes, hero), [type](const Property* one) {
    return one->helps(type) || !std::ranges::all_of(one->buildings, canBeEntered);
  });
}

// --- Luck ---

int chance(int to) {  // from 1
  static std::mt19937 numbers(std::random_device{}());
  return std::uniform_int_distribution(1, to)(numbers);
}

void pickFrom(int group, int count, std::map<int, int>& picked) {
  std::vector<const json*> rows;
  int all = 0;
  for (const json& row : Tables::rows("t_item_random"))
    if (row["F_group"] == group) rows.push_back(&row), all += row["f_weight"].get<int>();
  for (int i = 0; i < count && all; ++i) {
    int left = chance(all);
    for (const json* row : rows) {
      if ((left -= (*row)["f_weight"].get<int>()) > 0) continue;
      picked[(*row)["F_item"]] += (*row)["f_num"].get<int>();
      break;
    }
  }
}

// --- Requests ---

// Whoever asks knows these heroes by their ids alone, and may not have heard of the latest.
const bool tellsWorkers =
    on<HeroRelationBuildingReq>([](Player& player, const HeroRelationBuildingReq& request, Reply& reply) {
      auto& answer = reply.send<HeroRelationBuildingRes>();
      answer.set_buildingid(request.buildingid());
      if (request.buildingid() <= 0) return;
      const auto workers = workersIn(player, request.buildingid());
      for (const HeroInfo* hero : workers) answer.add_heroid(hero->id());
      for (const HeroRelationInfo& bond : bondsOf(workers)) *answer.add_relations() = bond;
      const std::set<int>& told = player.of<Roster>().told;
      if (std::ranges::any_of(workers, [&](const HeroInfo* hero) { return !told.contains(hero->id()); }))
        tellHeroes(player, reply.ahead<HeroInfosRes>());
    });

const bool goesToWork =
    on<HeroEnterBuildingReq>([](Player& player, const HeroEnterBuildingReq& request, Reply& reply) {
      auto& heroes = player.of<Roster>().all;
      const auto& buildings = player.of<Standing>().buildings;
      const auto hero = heroes.find(request.heroid());
      const auto building = buildings.find(request.buildingid());
      if (hero == heroes.end()) return;
      if (building == buildings.end() || building->second.state != Standing::Idle ||
          !canBeEntered(building->second.type))
        return tip(reply, Tip::buildingMissing);
      const int model = hero->second.modelid();
      if (hero->second.buildingid() != request.buildingid()) {
        const auto workers = workersIn(player, request.buildingid());
        if (workers.size() >= places) return tip(reply, Tip::workplacesTaken);
        if (std::ranges::any_of(workers, [&](const HeroInfo* one) { return one->modelid() == model; }))
          return tip(reply, Tip::sameHeroWorks);
        sendTo(player, hero->second, request.buildingid(), reply);
        progress(player, Counted::SentToWork, model, 1, reply);
        if (!isOfUse(player.of<Roster>(), hero->second, building->second.type)) tip(reply, Tip::skillsUnused);
      }
      auto& answer = reply.send<HeroEnterBuildingRes>();
      answer.set_buildingid(request.buildingid());
      answer.set_heroid(request.heroid());
    });

const bool goesHome =
    on<HeroLeaveBuildingReq>([](Player& player, const HeroLeaveBuildingReq& request, Reply& reply) {
      auto& heroes = player.of<Roster>().all;
      const auto hero = heroes.find(request.heroid());
      if (hero == heroes.end()) return;
      if (hero->second.buildingid() == request.buildingid()) sendTo(player, hero->second, 0, reply);
      auto& answer = reply.send<HeroLeaveBuildingRes>();
      answer.set_buildingid(request.buildingid());
      answer.set_heroid(request.heroid());
    });

}  // namespace

Skills skillsFor(Player& player, int building) {
  Skills sum;
  eachSkill(player, building, [&](int, const Property& one) {
    if (one.name == "speed") sum.speed += int(one.value(0));
    if (one.name == "exp") sum.experience += int(one.value(0));
  });
  return sum;
}

std::map<int, int> workersBring(Player& player, int building, int product, int64_t now) {
  std::map<int, int> brought;
  eachSkill(player, building, [&](int hero, const Property& one) {
    if (one.name == "more" && chance(10000) <= one.value(0)) brought[product] += int(one.value(1));
    if (one.name != "gift" || one.value(0) <= 0) return;
    constexpr int64_t longest = 30 * 3'600'000;  // whoever plays each day gets it all, also some hours later
    int64_t& last = player.of<Finds>().last.emplace(hero, now).first->second;
    last = std::max(last, now - longest);
    const int64_t times = (now - last) / one.value(0);
    last += times * one.value(0);
    pickFrom(int(one.value(2)), int(times * one.value(1)), brought);
  });
  return brought;
}

// What has been made until now was made with those who were there.
void sendTo(Player& player, HeroInfo& hero, int building, Reply& reply) {
  const int64_t now = reply.server.millis();
  const int changed[] = {hero.buildingid(), building};
  for (const int place : changed) passTime(player, place, now);
  hero.set_buildingid(building);
  player.of<Finds>().last[hero.id()] = now;
  for (const int place : changed) tellProduction(player, place, reply);
}

void sendAllHome(Player& player, int building, Reply& reply) {
  for (auto& [id, hero] : player.of<Roster>().all)
    if (hero.buildingid() == building) sendTo(player, hero, 0, reply);
}
