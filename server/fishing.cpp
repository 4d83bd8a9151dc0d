// The fishing ground: rods, bait, and what bites.
#include <algorithm>
#include <cmath>
#include <random>
#include <set>

#include "game/Fishing.pb.h"
#include "items.h"
#include "lasting.h"
#include "tables.h"
#include "tasks.h"

using namespace protocol;
using nlohmann::json;

namespace {

enum Type { Fish = 61, Rod = 62, Bait = 64 };
constexpr int firstRod = 7001, firstBait = 7101;

// A player's state at the water. A rod of 0 marks someone who has never opened the fishing ground,
// and cast with hauled carries one throw from the paid bait to its result.
struct Fishing {
  int rod = 0, bait = firstBait;  // no rod before the first visit
  std::set<int> known;            // kinds of fish
  bool cast = false;              // the bait is paid, and nothing has been hauled in for it yet
  FishingResultRes hauled;        // last: who hasn't heard of it asks again
};
LASTS(Fishing, rod, bait, known)

bool is(int item, Type type) {
  const json& row = Tables::row("t_item", item);
  return !row.is_null() && row.value("F_type", 0) == type;
}

// Better bait draws rarer fish.
int bite(int bait, std::mt19937& chance) {
  const int quality = Tables::row("t_item", bait)["quality"];
  std::vector<int> fish;
  std::vector<double> weights;
  for (const json& row : Tables::rows("t_item"))
    if (row.value("F_type", 0) == Fish) {
      fish.push_back(row["id"]);
      // The weight falls with the distance in quality, in either direction: an equal fish weighs
      // 1, one step away 0.3, two steps 0.09.
      weights.push_back(std::pow(0.3, std::abs(row["quality"].get<int>() - quality)));
    }
  // The distribution yields an index, which fits fish because both vectors grow together. The
  // table must hold at least one fish, since an empty distribution still yields 0.
  return fish[std::discrete_distribution<size_t>(weights.begin(), weights.end())(chance)];
}

const bool shows = on<FishingBaseShowReq>([](Player& player, const FishingBaseShowReq&, Reply& reply) {
  Fishing& fishing = player.of<Fishing>();
  if (!fishing.rod) {
    fishing.rod = firstRod;
    give(player, {{firstRod, 1}, {firstBait, 10}}, reply);
    // Moves what the gift has pushed ahead of the answer, so that the client hears of the rod and
    // bait before an answer that names them. The exchange empties pushes, or they would go out
    // twice.
    std::ranges::move(std::exchange(reply.pushes, {}), std::back_inserter(reply.first));
  }
  auto& answer = reply.send<FishingBaseShowRes>();
  answer.set_rod_now(fishing.rod);
  answer.set_bait_now(fishing.bait);
  for (const int fish : fishing.known) answer.mutable_collection()->add_items(fish);
  for (const json& row : Tables::rows("t_item"))
    if (row.value("F_type", 0) == Fish) answer.mutable_collection()->add_itmes_all(row["id"]);
  // Counts all fish in the table, known or not.
  answer.set_total(answer.collection().itmes_all_size());
});

const bool changes =
    on<FishingChangeRodReq>([](Player& player, const FishingChangeRodReq& request, Reply& reply) {
      Fishing& fishing = player.of<Fishing>();
      // A rod that isn't one, or isn't in the bag, changes nothing. The answer then names the old
      // rod.
      if (is(request.rodid(), Rod) && player.of<Bag>().count(request.rodid()) > 0)
        fishing.rod = request.rodid();
      reply.send<FishingChangeRodRes>().set_rodid(fishing.rod);
    });

// A second tap before the answer costs nothing more.
const bool casts = on<FishingReadyReq>([](Player& player, const FishingReadyReq& request, Reply& reply) {
  Fishing& fishing = player.of<Fishing>();
  if (!fishing.cast) {
    // Without valid, paid bait there is no answer from here and no cast. While a cast is open this
    // is skipped, and the bait in the request is ignored in favour of the one already paid.
    if (!is(request.baitid(), Bait) || !charge(player, {{request.baitid(), 1}}, reply)) return;
    fishing.bait = request.baitid();
    fishing.cast = true;
  }
  auto& answer = reply.send<FishingReadyRes>();
  answer.set_rod_now(fishing.rod);
  answer.set_bait_now(fishing.bait);
});

// Settles one cast. Each haul counts as fished, even when the fish gets away. Only a landed one is
// drawn, given and counted as caught.
FishingResultRes haul(Player& player, bool landed, Reply& reply) {
  static std::mt19937 chance{std::random_device()()};
  Fishing& fishing = player.of<Fishing>();
  FishingResultRes result;
  progress(player, Counted::Fished, 0, 1, reply);
  if (!landed) return result;
  const int fish = bite(fishing.bait, chance);
  result.add_item(fish);
  give(player, {{fish, 1}}, reply);
  progress(player, Counted::Caught, fish, 1, reply);
  // The insertion fails for a known kind, so newitem and the count of known kinds follow the first
  // catch alone.
  if (!fishing.known.insert(fish).second) return result;
  result.add_newitem(fish);
  progress(player, Counted::FishKnown, fish, 1, reply);
  return result;
}

const bool lands = on<FishingResultReq>([](Player& player, const FishingResultReq& request, Reply& reply) {
  Fishing& fishing = player.of<Fishing>();
  // Clears the cast while reading it, so one bait brings one haul. A repeated request skips this
  // and gets the stored result again, without a second fish.
  if (std::exchange(fishing.cast, false)) fishing.hauled = haul(player, request.result() == 1, reply);
  reply.send<FishingResultRes>() = fishing.hauled;
});

}  // namespace
