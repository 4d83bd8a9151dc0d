// The neighbours' offers: goods for goods. Each comes again some time after it was taken.
#include "exchanges.h"

#include "game/Exchange.pb.h"
#include "items.h"
#include "lasting.h"
#include "player.h"
#include "tables.h"

using namespace protocol;

namespace {

constexpr int64_t pause = 120000;  // milliseconds

struct Offers {
  std::map<int, int64_t> back;  // by row: when it comes again
};
LASTS(Offers, back)

void describe(Player& player, const nlohmann::json& offer, ExchangeInfo& out, const Reply& reply) {
  // An offer never taken gets the entry 0 here, which lies in the past and so counts as ready.
  const int64_t back = player.of<Offers>().back[offer["id"]];
  out.set_index(offer["id"]);
  out.set_exchangemodelid(offer["id"]);
  out.set_incd(back > reply.server.millis());
  out.set_time(back);
}

// Both limits belong to the range: an offer from 5 to 10 is open at level 5 and at level 10.
bool isFor(Player& player, const nlohmann::json& offer) {
  const int level = player.of<Profile>().level;
  return level >= offer["f_level_min"] && level <= offer["f_level_max"];
}

const bool lists = on<ExchangeListReq>(
    [](Player& player, const ExchangeListReq&, Reply& reply) { tellOffers(player, reply); });

const bool trades = on<ExchangeGainReq>([](Player& player, const ExchangeGainReq& request, Reply& reply) {
  const auto& offer = Tables::row("t_exchange", request.index());
  if (offer.is_null() || !isFor(player, offer)) return;
  int64_t& back = player.of<Offers>().back[request.index()];
  const int64_t now = reply.server.millis();
  auto& answer = reply.send<ExchangeGainRes>();
  // The pause is tested before the charge, so that nothing is taken for an offer that isn't back
  // yet. If the player can't pay, no pause begins.
  if (back <= now && charge(player, costOf(offer["f_cost_item"]), reply)) {
    back = now + pause;
    give(player, costOf(offer["f_gain_item"]), reply);
  }
  // Sent whether or not the trade came about, so the client learns the offer's present state
  // either way.
  describe(player, offer, *answer.mutable_infos(), reply);
});

}  // namespace

// Offers outside the player's level are left out, by the same test that refuses to trade them.
void tellOffers(Player& player, Reply& reply) {
  auto& answer = reply.send<ExchangeListRes>();
  for (const auto& offer : Tables::rows("t_exchange"))
    if (isFor(player, offer)) describe(player, offer, *answer.add_infos(), reply);
}
