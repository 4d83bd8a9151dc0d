// What buildings make: fields and farms in slots of their own, factories one thing after the other.
#include "production.h"

#include "buffs.h"
#include "buildings.h"
#include "core/tip.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "guests.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"
#include "player.h"
#include "tables.h"
#include "tasks.h"
#include "town.h"
#include "workers.h"

using namespace protocol;
using nlohmann::json;
using Building = Standing::Building;

namespace {

enum Change { Started = 0, Collected = 2, Other = 3 };
constexpr int waterworks = BuildingType::shuichang, field = BuildingType::gengdi, mineralWater = 4181;
constexpr size_t finishedRow = 6;  // with so many products waiting, a factory's machine stops
constexpr int richHarvest = 10;    // every tenth one gives twice as much
// Keeps at least a fifth of the time: 60 seconds can shrink to 12, not to nothing.
constexpr int fastest = 8000;      // parts of 10000 that can be saved

// Times are in milliseconds. What thieves took stays with the job and is subtracted when its yield
// is reckoned.
struct Job {
  int recipe = 0;
  int64_t start = 0, end = 0;
  int stolen = 0;
};
LASTS(Job, recipe, start, end, stolen)
struct Site {
  std::map<int, Job> jobs;             // by slot, from 1. A factory has one machine
  // Both are in order of time: the front of the first is made next, and the client names a
  // finished product by its place in the second, counted from 1.
  std::vector<int> waiting, finished;  // a factory's recipes
  int64_t roomSince = 0;               // for another finished product
  int faster = 0, wiser = 0;           // by buffs and heroes, in parts of 10000
};
LASTS(Site, jobs, waiting, finished, roomSince)
struct Production {
  std::map<int, Site> sites;  // by building
  int collected = 0;
};
LASTS(Production, sites, collected)

const json& recipeOf(int id) {
  return Tables::row("t_synthesis", id);
}

using Kind = Tarn::Ids::BUILDING_CODE;  // rows of t_time_accelerate, too

bool produces(int type) {
  return kindOf(type) == Kind::FACTORY || kindOf(type) == Kind::BREEDING;
}

// The waterworks have one product, which is fetched with a tap.
bool isFactory(const Building& building) {
  // The waterworks therefore take the path of fields and farms, with a job in a slot that is ready
  // once its time is over.
  return kindOf(building.type) == Kind::FACTORY && building.type != waterworks;
}

// The table has seconds. A recipe of 60 with a site 2500 faster takes 60000 - 15000 = 45000
// milliseconds. The end is fixed here, so a buff that comes later does not change a job that is
// running.
Job begin(const Site& site, int recipe, int64_t start) {
  const int64_t whole = recipeOf(recipe).value("F_time", 0) * 1000;
  return {recipe, start, start + whole - whole * site.faster / 10000};
}

// Lets the time pass: finished products leave the machine, and the next thing begins. New waterworks have
// water ready.
void run(const Building& building, Site& site, int64_t now) {
  if (building.type == waterworks && site.jobs.empty()) site.jobs[1] = {mineralWater, now, now};
  // Catches up on an absence of any length. If a job ends at second 100 and two more of 60 seconds
  // wait, a call at second 230 finishes all three, at 100, 160 and 220.
  while (isFactory(building) && !site.jobs.empty()) {
    const Job done = site.jobs[1];
    // With the row full, a finished product stays in the machine and holds up those waiting until
    // take() makes room.
    if (done.end > now || site.finished.size() >= finishedRow) return;
    site.finished.push_back(done.recipe);
    site.jobs.clear();
    if (site.waiting.empty()) return;
    // A machine that was held up goes on from when there was room, not from when its product was
    // done. If that was done at second 100 and room came at 500, the next job starts at 500.
    site.jobs[1] = begin(site, site.waiting.front(), std::max(done.end, site.roomSince));
    site.waiting.erase(site.waiting.begin());
  }
}

// A town may be older than the tables.
void dropUnknown(Site& site) {
  // Has to come before anything else looks at the site, because the code below reads a recipe's
  // columns without asking whether it has a row.
  const auto unknown = [](int recipe) { return recipeOf(recipe).is_null(); };
  std::erase_if(site.jobs, [&](const auto& job) { return unknown(job.second.recipe); });
  std::erase_if(site.waiting, unknown);
  std::erase_if(site.finished, unknown);
}

// A building that can make something, with what it makes.
struct Place {
  // Points into the player's own data, and is meant to be used within one request.
  const Building* building = nullptr;
  Site* site = nullptr;
  explicit operator bool() const { return building; }
};
// The way to a site for requests, thieves and reports alike: it checks the building, then lets the
// time pass. The result is empty if the building is unknown, not idle or of a type that makes
// nothing. A building without a site gets one here.
Place broughtUpToDate(Player& owner, int id, int64_t now) {
  const auto& buildings = owner.of<Standing>().buildings;
  const auto found = buildings.find(id);
  if (found == buildings.end() || found->second.state != Standing::Idle) return {};
  if (!produces(found->second.type)) return {};
  const Place place{&found->second, &owner.of<Production>().sites[id]};
  dropUnknown(*place.site);
  const Skills skills = skillsFor(owner, id);
  // Set before run(), which gives the jobs it begins this speed. A buff of 5000 and skills of 4000
  // make 9000, which is cut to 8000.
  place.site->faster = std::min(buffOf(owner, found->second.type, now) + skills.speed, fastest);
  place.site->wiser = skills.experience;
  run(*place.building, *place.site, now);
  return place;
}

int yieldOf(const Job& job) {
  return recipeOf(job.recipe)["F_number"].get<int>() - job.stolen;
}

// --- Reports ---

// Rounded up, or nobody would notice what is learned from small things.
int experienceFrom(const Site& site, const json& recipe) {
  const int experience = recipe["F_exp"];
  // 3 experience at 1000 parts give 3 + (3000 + 9999) / 10000 = 4. Without any bonus the fraction
  // stays below 1 and adds nothing.
  return experience + (experience * site.wiser + 9999) / 10000;
}

void describe(int slot, const Site& site, const Job& job, SynthesisData& out) {
  const json& recipe = recipeOf(job.recipe);
  out.set_index(slot);
  out.set_synthesisid(job.recipe);
  out.set_starttime(job.start);
  out.set_endtime(job.end);
  out.set_nownum(yieldOf(job));
  out.set_exp(experienceFrom(site, recipe));
}

void describe(int id, const Site& site, int change, BuildingHusbandryRes& out) {
  out.set_buildingid(id);
  out.set_changetype(change);
  for (const auto& [slot, job] : site.jobs) describe(slot, site, job, *out.add_synthesisdata());
}

void describe(int id, const Site& site, BuildingFactoryRes& out) {
  out.set_buildingid(id);
  // The message has room for one job, which is enough for one machine. With the machine idle the
  // field stays unset.
  for (const auto& [slot, job] : site.jobs) describe(slot, site, job, *out.mutable_synthesisdata());
  for (const int recipe : site.waiting) out.add_waitlist(recipe);
  for (const int made : site.finished) {
    const json& recipe = recipeOf(made);
    BuildingFactoryItem& item = *out.add_finishlist();
    // The size after adding, so the first one has index 1, as readyAt() expects it back from the
    // client.
    item.set_index(out.finishlist_size());
    item.set_synthesisid(made);
    item.set_itemid(recipe["F_item_id"]);
    item.set_num(recipe["F_number"]);
    item.set_exp(experienceFrom(site, recipe));
  }
}

// Adds exactly one push. Callers that pass it on to the guests take the last push right after
// this, so nothing may be pushed in between.
void tell(int id, const Place& place, int change, Reply& reply) {
  if (isFactory(*place.building))
    describe(id, *place.site, reply.push<BuildingFactoryRes>());
  else
    describe(id, *place.site, change, reply.push<BuildingHusbandryRes>());
}

// --- Requests ---

const bool makes =
    on<BuildingSynthesisReq>([](Player& player, const BuildingSynthesisReq& request, Reply& reply) {
      const int64_t now = reply.server.millis();
      const int id = request.buildingid(), wanted = request.synthesisid();
      const Place place = broughtUpToDate(player, id, now);
      const json& recipe = recipeOf(wanted);
      // The recipe has to belong to this type of building and be marked as shown, whatever the
      // client asks for.
      if (!place || recipe.is_null() || recipe.value("F_building", 0) != place.building->type ||
          !recipe.value("F_show_or_not", 0))
        return;
      if (player.of<Profile>().level < recipe["F_unlocking"]) return tip(reply, Tip::levelLow);

      Site& site = *place.site;
      const bool queues = isFactory(*place.building);
      // In a factory the capacity counts the job in the machine and those waiting, but not
      // finished products: with 3, one runs and two wait. Elsewhere it is the number of slots, and
      // the client picks one.
      const int slot = queues ? 1 : request.index(), slots = capacityOf(*place.building);
      const bool free = queues ? int(site.jobs.size() + site.waiting.size()) < slots
                               : slot >= 1 && slot <= slots && !site.jobs.contains(slot);
      if (!free) return tip(reply, Tip::queueFull);
      // The last check, so nothing is paid for a request that is refused.
      if (!charge(player, costOf(recipe["F_cost"]), reply)) return;
      // True just for a factory at work, as elsewhere the slot was found to be free.
      if (site.jobs.contains(slot))
        site.waiting.push_back(wanted);
      else
        site.jobs[slot] = begin(site, wanted, now);
      tell(id, place, Started, reply);
      tellGuests(player, *reply.pushes.back(), reply.server);
      if (place.building->type == field) progress(player, Counted::Planted, recipe["F_item_id"], 1, reply);
    });

const bool shows =
    on<BuildingSynthesisShowReq>([](Player& player, const BuildingSynthesisShowReq& request, Reply& reply) {
      tellProduction(player, request.id(), reply);
    });

// The recipe of what can be fetched there, or 0. The game reckons in whole seconds: its clock may be ahead by
// one, and its end of the work too early by another.
int readyAt(const Place& place, int index, int64_t now) {
  const Site& site = *place.site;
  if (isFactory(*place.building))
    return index >= 1 && index <= int(site.finished.size()) ? site.finished[index - 1] : 0;
  // For a job that ends at second 100 the answer is yes from second 98 on.
  const auto job = site.jobs.find(index);
  return job != site.jobs.end() && job->second.end <= now + 2000 ? job->second.recipe : 0;
}

// The index must have passed readyAt(). A finished product is wrapped in a new job with nothing
// stolen, so it gives the full number.
int numberAt(const Place& place, int index) {
  return isFactory(*place.building) ? yieldOf({place.site->finished[index - 1]})
                                    : yieldOf(place.site->jobs[index]);
}

void take(const Place& place, int index, int64_t now) {
  Site& site = *place.site;
  if (isFactory(*place.building)) {
    // Noted while the row is still full, since run() below uses it as the earliest start of the
    // next job.
    if (site.finished.size() >= finishedRow) site.roomSince = now;
    site.finished.erase(site.finished.begin() + index - 1);
  } else {
    // Remembered before the job goes, because the waterworks begin the same recipe again.
    const int recipe = site.jobs[index].recipe;
    site.jobs.erase(index);
    if (place.building->type == waterworks) site.jobs[1] = begin(site, recipe, now);  // it flows by itself
  }
  // Now a product that was stuck in the machine can move into the row and the next job can begin.
  run(*place.building, site, now);
}

const bool collects = on<BuildingSynthesisCollectReq>(
    [](Player& player, const BuildingSynthesisCollectReq& request, Reply& reply) {
      const int64_t now = reply.server.millis();
      const int id = request.buildingid(), index = request.index();
      const Place place = broughtUpToDate(player, id, now);
      const int made = place ? readyAt(place, index, now) : 0;
      if (!made) return;
      const json& recipe = recipeOf(made);
      // Reckoned before take(), which removes the job and with it what thieves took.
      const int item = recipe["F_item_id"], number = numberAt(place, index);
      // Checked before anything is taken, so with a full bag the product stays where it is.
      if (!hasRoom(player, item, number)) return tip(reply, Tip::bagFull);
      take(place, index, now);
      auto& answer = reply.send<BuildingSynthesisCollectRes>();
      answer.set_index(index);
      answer.set_synthesisid(made);
      answer.set_buildingid(id);

      std::map<int, int> extra = workersBring(player, id, item, now);
      // Counts over all buildings together. If the tenth thing collected gives 3, another 3 are
      // added, and they are shown with what the workers bring.
      if (++player.of<Production>().collected % richHarvest == 0) extra[item] += number;
      std::map<int, int> gained = extra;
      gained[item] += number;
      gained[Bag::Experience] += experienceFrom(*place.site, recipe);
      give(player, gained, reply);
      // Comes after give(), so that the last push is this report and not one about the items.
      tell(id, place, Collected, reply);
      tellGuests(player, *reply.pushes.back(), reply.server);
      progress(player, Counted::Made, item, 1, reply);
      if (extra.empty()) return;
      ItemFlyShowInfo& shown = *reply.push<ItemFlyShowRes>().add_items();
      shown.set_buildingid(id);
      shown.set_synindex(index);
      for (const auto& [more, count] : extra) {
        Item& one = *shown.add_items();
        one.set_itemid(more);
        one.set_num(count);
      }
    });

const bool hurries = speedsUp([](Player& player, const BuildingAccelerateReq& request, Reply& reply) {
  const int64_t now = reply.server.millis();
  const Place place = broughtUpToDate(player, request.id(), now);
  if (!place) return false;
  const auto job = place.site->jobs.find(request.index());
  // A slot without a job has no time left to pay for.
  const int64_t left = job == place.site->jobs.end() ? 0 : job->second.end - now;
  if (payForTime(player, request, kindOf(place.building->type), left, reply)) job->second.end = now;
  // Reports whether or not the payment went through. If it did, the job now ends at once, and
  // bringing the factory up to date for this report moves the product into the finished row.
  tellProduction(player, request.id(), reply);
  tellGuests(player, *reply.pushes.back(), reply.server);
  return true;
});

// The least that a thief takes from. So he never takes all of it.
bool canTake(const Place& place, int64_t now) {
  // The row of the table whose option is the limit. If it were 3, a field with 5 would lose one at
  // 5, at 4 and at 3, and keep 2.
  constexpr int least = 1001;
  return place && place.building->type == field && readyAt(place, 1, now) &&
         yieldOf(place.site->jobs[1]) >=
             std::stoi(Tables::row("t_config", least)["f_option"].get<std::string>());
}

// The neighbours' fields are always full. A crop grows for half an hour and stands ripe for as long, at
// another time on each field: visitors always find some to help with.
void tend(Player& owner, int64_t now) {
  constexpr int first = 1001, kinds = 8;
  constexpr int64_t minute = 60'000, grows = 30 * minute, apart = 7 * minute;
  int number = 0;
  for (const auto& [id, building] : owner.of<Standing>().buildings) {
    if (building.type != field) continue;
    // Gives the same beginning for a whole hour. Ten minutes into an hour of this clock, the first
    // field is at (10 + 7) % 60 = 17 minutes and still growing, while the fourth is at 38 and has
    // been ripe for 8.
    const int64_t sown = now - (now + ++number * apart) % (2 * grows);
    Job& job = owner.of<Production>().sites[id].jobs[1];
    // Replaced just when a new hour begins for this field. Until then the job stays, and with it
    // the count of what was stolen.
    if (job.start != sown) job = {first + number % kinds, sown, sown + grows};
  }
}

}  // namespace

void tellProduction(Player& owner, BuildingInitRes& world, int64_t now) {
  // Before the loop, so that the new crops are in the report.
  if (isNeighbour(owner.id)) tend(owner, now);
  for (const auto& [id, building] : owner.of<Standing>().buildings) {
    const Place place = broughtUpToDate(owner, id, now);
    if (!place) continue;
    if (isFactory(building))
      describe(id, *place.site, *world.add_factory());
    else
      describe(id, *place.site, Started, *world.add_husbandry());
  }
}

void tellProduction(Player& owner, int building, Reply& reply) {
  if (const Place place = broughtUpToDate(owner, building, reply.server.millis()))
    tell(building, place, Other, reply);
}

// Gives the first such field in the order of the town's buildings.
int ripeField(Player& owner, int64_t now) {
  for (const auto& [id, building] : owner.of<Standing>().buildings)
    if (building.type == field && canTake(broughtUpToDate(owner, id, now), now)) return id;
  return 0;
}

int takeCrop(Player& owner, int id, int64_t now) {
  const Place place = broughtUpToDate(owner, id, now);
  // Checked again here, so the caller need not rely on an earlier ripeField().
  if (!canTake(place, now)) return 0;
  Job& crop = place.site->jobs[1];
  ++crop.stolen;
  return recipeOf(crop.recipe)["F_item_id"];
}

bool growFaster(Player& owner, int id, float part, int64_t now) {
  const Place place = broughtUpToDate(owner, id, now);
  if (!place || place.building->type != field || place.site->jobs.empty()) return false;
  Job& job = place.site->jobs.begin()->second;
  if (job.end <= now) return false;
  // With 40 seconds left, a part of 0.25 leaves 30. The start stays as it was.
  job.end -= int64_t(float(job.end - now) * part);
  return true;
}

bool canBeEntered(int buildingType) {
  return produces(buildingType) && buildingType != waterworks && buildingType != field;
}

void passTime(Player& owner, int building, int64_t now) {
  // Jobs whose turn has come get their times at the speed that holds now, and begin() fixes them.
  // That is why it has to be called before the change and not after it.
  broughtUpToDate(owner, building, now);
}
