// The railway station: a train on each line is loaded, travels for a while, and brings materials back.
#include "train.h"

#include <algorithm>
#include <utility>

#include "buffs.h"
#include "buildings.h"
#include "calendar.h"
#include "core/tip.h"
#include "game/Buff.pb.h"
#include "game/BuildingMsg.pb.h"
#include "game/Exchange.pb.h"
#include "guide.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"
#include "player.h"
#include "tables.h"
#include "tasks.h"
#include "videos.h"

using namespace protocol;
using nlohmann::json;

namespace {

constexpr int station = BuildingType::gaotie;
constexpr int64_t journey = 120'000;  // milliseconds, for the first line; the others go farther
constexpr int rewardsADay = 3;        // of each buff that brings some
constexpr const char* destinations[] = {"云溪古镇", "青禾湾",   "北岭雪乡", "枫林谷",
                                        "望潮港",   "茶山小站", "星河草原"};

struct Wagon {
  int item = 0, count = 0, experience = 0;
  bool full = false;
};
LASTS(Wagon, item, count, experience, full)
struct Train {
  enum State { Loading = 1, Unloading = 2, Away = 3, Back = 4 };
  int state = Loading;
  std::vector<Wagon> wagons;
  int64_t back = 0;
  std::string place;
};
LASTS(Train, state, wagons, back, place)
struct Railway {
  std::vector<Train> trains;        // by line
  std::map<int, int> chosen, used;  // by buff: the reward, and how often it has come today
  int64_t day = 0;
};
LASTS(Railway, trains, chosen, used, day)

std::mt19937& chance() {
  static std::mt19937 numbers(std::random_device{}());
  return numbers;
}

const json& oneOf(std::initializer_list<int> groups) {
  static const json none;
  std::vector<const json*> rows;
  std::vector<int> weights;
  for (const json& row : Tables::rows("t_item_random"))
    if (std::ranges::count(groups, row["F_group"].get<int>())) {
      rows.push_back(&row);
      weights.push_back(row["f_weight"]);
    }
  if (rows.empty()) return none;
  return *rows[size_t(std::discrete_distribution<int>(weights.begin(), weights.end())(chance()))];
}

// Whether the player may choose it as what the buff brings.
bool offers(int buff, int item) {
  return std::ranges::any_of(Tables::rows("t_item_random"), [=](const json& row) {
    return row["F_group"] == buffOption(buff) && row["F_item"] == item;
  });
}

// --- The round of a train ---

size_t lengthOf(size_t line) {
  return 3 + line;
}

// The most that a wagon asks for, in coins. One or two materials come back for it.
int worthOfAWagon(Player& player) {
  return std::min(60 + 8 * player.of<Profile>().level, 300);
}

void ask(Player& player, Train& train, size_t line) {
  train = {};
  for (const Wish& wish : wishes(player, lengthOf(line), chance(), worthOfAWagon(player)))
    train.wagons.push_back({wish.item, wish.count, wish.experience});
}

// Nobody can refuse a train, so it never insists on what the town can't make, or on what is too dear.
void reconsider(Player& player, Train& train) {
  if (train.state != Train::Loading) return;
  const std::set<int> products = productsOf(player);
  const int worth = worthOfAWagon(player);
  for (Wagon& wagon : train.wagons)
    if (!wagon.full && (!products.contains(wagon.item) || sellingPrice(wagon.item) * wagon.count > worth))
      for (const Wish& wish : wishes(player, 1, chance(), worth))
        wagon = {wish.item, wish.count, wish.experience};
}

// The first train of all takes what every field gives; newcomers are handed it with the lesson.
void askLittle(Train& train) {
  for (const auto& [item, count] : {std::pair{1001, 4}, {1002, 3}, {1003, 3}})
    train.wagons.push_back({item, count, wishFor(item, count).experience});
}

void leave(Player& player, Train& train, size_t line, int64_t now) {
  const int64_t way = journey * int64_t(line + 1);
  train.state = Train::Away;
  train.back = now + way - way * std::min(buffOf(player, station, now), 9000) / 10000;
  train.place = destinations[chance()() % std::size(destinations)];
}

void comeBack(Train& train) {
  enum { Building = 2, Land = 3, Warehouse = 4 };
  train.state = Train::Back;
  for (Wagon& wagon : train.wagons) {
    const json& goods = oneOf({Building, Land, Warehouse});
    wagon = {goods["F_item"], goods["f_num"].get<int>() + int(chance()() % 2), 0, true};
  }
}

// None where the player has no station that works.
Railway* stationOf(Player& player, int building, int64_t now) {
  constexpr int64_t early = 1000;  // the client counts in whole seconds
  const Standing::Building* place = usable(player, building, station);
  if (!place) return nullptr;
  Railway& own = player.of<Railway>();
  if (newDay(own.day, now)) own.used.clear();
  std::erase_if(own.chosen, [](const auto& one) { return !offers(one.first, one.second); });
  own.trains.resize(size_t(capacityOf(*place)));
  for (size_t i = 0; i < own.trains.size(); ++i) {
    Train& train = own.trains[i];
    if (train.wagons.empty()) i ? ask(player, train, i) : askLittle(train);
    if (train.state == Train::Away && train.back <= now + early) comeBack(train);
  }
  return &own;
}

void describe(size_t line, const Train& train, TrainInfo& out) {
  out.set_id(int(line) + 1);
  out.set_state(train.state);
  if (train.state == Train::Away) {
    out.set_cd(train.back);
    out.set_placename(train.place);
  }
  for (const Wagon& wagon : train.wagons) {
    TrainItem& item = *out.add_items();
    item.set_itemid(wagon.item);
    item.set_num(wagon.count);
    item.set_isfull(wagon.full);
    if (wagon.experience) listItems({{Bag::Experience, wagon.experience}}, *item.mutable_reward());
  }
}

// Each train comes back once; then it waits.
void tellReturns(Railway& own, Reply& reply) {
  for (size_t i = 0; i < own.trains.size(); ++i) {
    if (own.trains[i].state != Train::Back) continue;
    describe(i, own.trains[i], *reply.push<TrainUpdataRes>().mutable_infos());
    own.trains[i].state = Train::Unloading;
  }
}

// --- Buffs that bring something with each train ---

void listRewards(Player& player, const Railway& own, BuildingBuffsRewardLockShowRes& out, int64_t now) {
  for (const int buff : buffsOf(player, station, now, BringsItem)) {
    const auto chosen = own.chosen.find(buff), used = own.used.find(buff);
    BuildingBuffsRewardLockInfo& lock = *out.add_locks();
    lock.set_buffid(buff);
    lock.set_lockitemid(chosen == own.chosen.end() ? 0 : chosen->second);
    lock.set_usenum(rewardsADay - (used == own.used.end() ? 0 : used->second));
    lock.set_chooseitemgroup(buffOption(buff));
  }
}

void bringRewards(Player& player, Railway& own, int64_t now, Reply& reply) {
  std::map<int, int> rewards;
  for (const int buff : buffsOf(player, station, now, BringsItem)) {
    if (own.used[buff] >= rewardsADay) continue;
    ++own.used[buff];
    const int chosen = own.chosen[buff];
    ++rewards[chosen ? chosen : oneOf({buffOption(buff)})["F_item"].get<int>()];
  }
  if (rewards.empty()) return;
  give(player, rewards, reply);
  show(reply, 1, rewards);
}

// --- Requests ---

const bool lists = on<TrainListReq>([](Player& player, const TrainListReq& request, Reply& reply) {
  auto& answer = reply.send<TrainListRes>();
  Railway* own = stationOf(player, request.buildingid(), reply.server.millis());
  if (!own) return;
  for (Train& train : own->trains) reconsider(player, train);
  for (size_t i = 0; i < own->trains.size(); ++i) describe(i, own->trains[i], *answer.add_infos());
  tellReturns(*own, reply);
});

void load(Player& player, Railway& own, size_t line, Wagon& wagon, int stands, Reply& reply) {
  Train& train = own.trains[line];
  std::map<int, int> price{{wagon.item, wagon.count}};
  if (stands) {
    const bool known = std::ranges::any_of(Tables::rows("t_item_time_repay"), [&](const json& row) {
      return row["item_id"] == stands && row["building_id"] == std::to_string(station);
    });
    if (!known) return;
    price = {{stands, 1}};
  }
  if (!charge(player, price, reply)) return;
  wagon.full = true;
  if (std::ranges::all_of(train.wagons, &Wagon::full)) leave(player, train, line, reply.server.millis());
  give(player, {{Bag::Experience, wagon.experience}}, reply);
  progress(player, Counted::Loaded, 0, 1, reply);
}

void unload(Player& player, Railway& own, size_t line, Wagon& wagon, Reply& reply) {
  Train& train = own.trains[line];
  constexpr int lesson = Tarn::Ids::GUIDE_ENTRY::TRAIN_GUIDE;
  if (!hasRoom(player, wagon.item, wagon.count) && !learns(player, lesson)) return tip(reply, Tip::bagFull);
  wagon.full = false;
  give(player, {{wagon.item, wagon.count}}, reply);
  if (std::ranges::any_of(train.wagons, &Wagon::full)) return;
  bringRewards(player, own, reply.server.millis(), reply);
  ask(player, train, line);
}

// The train is told in any case, so that the client can take back what it has shown.
const bool fetches = on<TrainGetReq>([](Player& player, const TrainGetReq& request, Reply& reply) {
  Railway* own = stationOf(player, request.buildingid(), reply.server.millis());
  const size_t line = size_t(request.trainid()) - 1, place = size_t(request.index()) - 1;
  if (!own || line >= own->trains.size() || place >= own->trains[line].wagons.size()) return;
  tellReturns(*own, reply);
  Wagon& wagon = own->trains[line].wagons[place];
  const int state = own->trains[line].state;
  auto& answer = reply.send<TrainUpdataRes>();
  if (state == Train::Loading && !wagon.full) load(player, *own, line, wagon, request.repayoption(), reply);
  if (state == Train::Unloading && wagon.full) unload(player, *own, line, wagon, reply);
  describe(line, own->trains[line], *answer.mutable_infos());
});

const bool hurries = speedsUp([](Player& player, const BuildingAccelerateReq& request, Reply& reply) {
  constexpr int kind = 22;
  const int64_t now = reply.server.millis();
  Railway* own = stationOf(player, request.id(), now);
  const size_t line = size_t(request.index()) - 1;
  if (!own || line >= own->trains.size()) return false;
  Train& train = own->trains[line];
  const int64_t left = train.state == Train::Away ? train.back - now : 0;
  if (payForTime(player, request, kind, left, reply)) comeBack(train);
  tellReturns(*own, reply);
  return true;
});

const bool tellsRewards = on<BuildingBuffsRewardLockShowReq>(
    [](Player& player, const BuildingBuffsRewardLockShowReq& request, Reply& reply) {
      const int64_t now = reply.server.millis();
      auto& answer = reply.send<BuildingBuffsRewardLockShowRes>();
      answer.set_buildingid(request.buildingid());
      if (const Railway* own = stationOf(player, request.buildingid(), now))
        listRewards(player, *own, answer, now);
    });

const bool keepsChoice = on<BuildingBuffRewardChooseReq>(
    [](Player& player, const BuildingBuffRewardChooseReq& request, Reply& reply) {
      const int64_t now = reply.server.millis();
      Railway* own = stationOf(player, request.buildingid(), now);
      if (!own) return;
      const auto buffs = buffsOf(player, station, now, BringsItem);
      for (const BuildingBuffsRewardLockInfo& lock : request.locks()) {
        const bool allowed = lock.lockitemid() <= 0 || offers(lock.buffid(), lock.lockitemid());
        if (allowed && std::ranges::count(buffs, lock.buffid()))
          own->chosen[lock.buffid()] = std::max(lock.lockitemid(), 0);
      }
      reply.send<BuildingBuffRewardChooseRes>().set_buildingid(request.buildingid());
    });

}  // namespace

void watchTrains(Player& player, Reply& reply) {
  for (const auto& [id, building] : player.of<Standing>().buildings)
    if (building.type == station)
      if (Railway* own = stationOf(player, id, reply.server.millis())) return tellReturns(*own, reply);
}
