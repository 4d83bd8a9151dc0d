// Now and then a thief comes to a player's ripe fields. He takes a little, for a while, until he is driven
// away.
#include "thief.h"

#include "game/Farm.pb.h"
#include "items.h"
#include "lasting.h"
#include "player.h"
#include "production.h"

using namespace protocol;

namespace {

constexpr int64_t second = 1000, minute = 60 * second;
constexpr int64_t firstComes = 2 * minute, comesAgain = 12 * minute, stays = 4 * minute;
constexpr int64_t firstTakes = 15 * second, takesAgain = 30 * second;
constexpr int carries = 6;  // crops in one visit
constexpr int spared = 5;   // who still learns to sow, below this level, is left alone

struct Thief {
  int beside = 0;  // a field; 0 while he is away
  int64_t comes = 0, takes = 0, leaves = 0;
  std::map<int, int> taken;
  int driven = 0;  // how often

  int load() const {
    int sum = 0;
    for (const auto& [item, number] : taken) sum += number;
    return sum;
  }
};
LASTS(Thief, beside, comes, takes, leaves, taken, driven)

void describe(const Thief& thief, FarmRandomStealBaseRes& out) {
  enum { Here = 1, Away = 2 };
  out.set_state(thief.beside ? Here : Away);
  out.set_drivenum(thief.driven);
  if (!thief.beside) return;
  out.set_buildingid(thief.beside);
  out.set_nextstealtime(thief.takes);
  out.set_runtime(thief.leaves);
  for (const auto& [id, number] : thief.taken) {
    Item& item = *out.add_reward();
    item.set_itemid(id);
    item.set_num(number);
  }
}

void leave(Thief& thief, int64_t now) {
  thief.beside = 0;
  thief.comes = now + comesAgain;
}

// As he is now.
Thief& thiefOf(Player& player, int64_t now) {
  Thief& thief = player.of<Thief>();
  if (!thief.comes || player.of<Profile>().level < spared) thief.comes = now + firstComes;
  if (thief.beside && now >= thief.leaves) leave(thief, now);
  return thief;
}

const bool shows =
    on<FarmRandomStealBaseReq>([](Player& player, const FarmRandomStealBaseReq&, Reply& reply) {
      describe(thiefOf(player, reply.server.millis()), reply.send<FarmRandomStealBaseRes>());
    });

// The client says where; whether there is something to take is seen here.
const bool takes =
    on<FarmRandomStealDoReq>([](Player& player, const FarmRandomStealDoReq& request, Reply& reply) {
      enum { Taken, Nothing };
      constexpr int64_t early = 2 * second;  // the client counts in whole seconds
      const int64_t now = reply.server.millis();
      Thief& thief = thiefOf(player, now);
      const int field = request.buildingid();
      const bool may = thief.beside && now + early >= thief.takes && thief.load() < carries;
      const int crop = may ? takeCrop(player, field, now) : 0;
      auto& answer = reply.send<FarmRandomStealDoRes>();
      answer.set_buildingid(field);
      answer.set_code(crop ? Taken : Nothing);
      if (!crop) return;
      ++thief.taken[crop];
      thief.takes = thief.load() < carries ? now + takesAgain : thief.leaves;
      tellProduction(player, field, reply);
      describe(thief, reply.push<FarmRandomStealBaseRes>());
    });

const bool drives =
    on<FarmRandomStealDriveReq>([](Player& player, const FarmRandomStealDriveReq&, Reply& reply) {
      constexpr int coinsPerLevel = 10;
      const int64_t now = reply.server.millis();
      Thief& thief = thiefOf(player, now);
      if (thief.beside) {
        leave(thief, now);
        auto& answer = reply.send<FarmRandomStealDriveRes>();
        answer.set_drivenum(++thief.driven);
        const int coins = coinsPerLevel * player.of<Profile>().level;
        answer.mutable_reward()->set_itemid(Bag::Coin);
        answer.mutable_reward()->set_num(coins);
        give(player, {{Bag::Coin, coins}}, reply);
      }
      describe(thief, reply.push<FarmRandomStealBaseRes>());
    });

}  // namespace

void tellThief(Player& player, Reply& reply) {
  describe(thiefOf(player, reply.server.millis()), reply.push<FarmRandomStealBaseRes>());
}

void watchFields(Player& player, Reply& reply) {
  const int64_t now = reply.server.millis();
  Thief& thief = thiefOf(player, now);
  if (thief.beside || now < thief.comes) return;
  const int field = ripeField(player, now);
  if (!field) return;
  thief.beside = field;
  thief.takes = now + firstTakes;
  thief.leaves = now + stays;
  thief.taken.clear();
  describe(thief, reply.push<FarmRandomStealBaseRes>());
}
