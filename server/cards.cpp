/*
 * Keeps until when a player's privileges and his monthly card run, sells privileges for items, and
 * hands out the card's gift once a day. Goods paid for with money come in through bringCard,
 * purchases for items through a request; both end in grant, which extends the privilege, gives its
 * buff and tells the client. The monthly card has an end of its own beside the privileges, and the
 * gift depends on that end and on the day of the last one.
 */
#include "cards.h"

#include "buffs.h"
#include "calendar.h"
#include "core/tip.h"
#include "game/Buff.pb.h"
#include "game/Privilege.pb.h"
#include "items.h"
#include "lasting.h"
#include "tables.h"

using namespace protocol;
using nlohmann::json;

namespace {

// In milliseconds. Half a day more than promised, so that the days just bought are all there to be seen.
constexpr int64_t hour = 3'600'000, day = 24 * hour, spare = 12 * hour, week = 7 * day + spare,
                  month = 30 * day + spare;
constexpr int monthlyCard = 100201;   // goods
enum Group { Daily = 2, Helps = 3 };  // of the monthly card's table

struct Cards {
  std::map<int, int64_t> privileges;  // until when, by privilege
  int64_t monthly = 0;                // until when
  int64_t lastGift = 0;               // the day
};
LASTS(Cards, privileges, monthly, lastGift)

void describe(Player& player, PrivilegesInfoRes& out, int64_t now) {
  const Cards& cards = player.of<Cards>();
  for (const json& row : Tables::rows("t_privilege_parameter")) {
    PrivilegeBuyInfo& offer = *out.add_buyinfos();
    offer.set_privilegeid(row["ID"]);
    // Each offer gets the same end, that of the week, whether or not the player holds the
    // privilege; functions are added just for privileges that still run.
    offer.set_endtime(endOfWeek(now));
    const auto held = cards.privileges.find(row["ID"]);
    if (held == cards.privileges.end() || held->second <= now) continue;
    PrivilegeFunctionInfo& info = *out.add_functioninfos();
    info.set_functionid(std::stoi(row["buff_id"].get<std::string>()));
    info.set_endtime(held->second);
  }
}

void grant(Player& player, const json& privilege, int64_t lasts, Reply& reply) {
  int64_t& until = player.of<Cards>().privileges[privilege["ID"]];
  // Time left is kept: a privilege with 3 days to run, bought for 7.5 more, ends 10.5 days from
  // now. One that has run out, or is new and stands at 0, starts now.
  until = std::max(until, reply.server.millis()) + lasts;
  grantBuff(player, std::stoi(privilege["buff_id"].get<std::string>()), lasts, reply);
  tellPrivileges(player, reply);
}

const bool lists = on<PrivilegesInfoReq>([](Player& player, const PrivilegesInfoReq&, Reply& reply) {
  describe(player, reply.send<PrivilegesInfoRes>(), reply.server.millis());
});

// What is sold for money can't be had for items. Who has the card already pays nothing for a second tap.
const bool sells = on<BuyPrivilegeReq>([](Player& player, const BuyPrivilegeReq& request, Reply& reply) {
  for (const json& row : Tables::rows("t_privilege_parameter")) {
    // A row with a charge_type is passed over, so a request for it ends in the tip below;
    // bringCard is the way to it.
    if (row["ID"] != request.privilegeid() || row.value("charge_type", 0)) continue;
    if (player.of<Cards>().privileges[row["ID"]] > reply.server.millis()) return;
    if (charge(player, costOf(row["price_now"]), reply)) grant(player, row, week, reply);
    return;
  }
  tip(reply, Tip::notSold);
});

// --- The monthly card ---

const bool tells = on<MonthlyCardInfoReq>([](Player& player, const MonthlyCardInfoReq&, Reply& reply) {
  enum { None, Running };
  const int64_t now = reply.server.millis();
  const Cards& cards = player.of<Cards>();
  auto& answer = reply.send<MonthlyCardInfoRes>();
  answer.set_state(cards.monthly > now ? Running : None);
  answer.set_expire(cards.monthly);
  for (const json& row : Tables::rows("t_monthly_card")) {
    if (row["F_group"] == Helps) answer.add_buffids(row["F_buff_id"]);
    if (row["F_group"] != Daily) continue;
    auto& gift = *answer.add_items();
    gift.set_itemid(row["F_item_id"]);
    gift.set_num(row["F_item_num"]);
    // True once today's gift is taken, and also while the remembered day is tomorrow's, just as
    // newDay would then refuse.
    gift.set_state(!isAnother(dayOf(now), cards.lastGift));
  }
});

const bool gives = on<MonthlyGetRewardReq>([](Player& player, const MonthlyGetRewardReq&, Reply& reply) {
  const int64_t now = reply.server.millis();
  Cards& cards = player.of<Cards>();
  reply.send<MonthlyGetRewardRes>();
  // The card is tested first because newDay records the day: a try without a running card must not
  // use up today's gift.
  if (cards.monthly <= now || !newDay(cards.lastGift, now)) return;
  std::map<int, int> gift;
  for (const json& row : Tables::rows("t_monthly_card"))
    if (row["F_group"] == Daily) gift[row["F_item_id"]] += row["F_item_num"].get<int>();
  give(player, gift, reply);
  show(reply, 1, gift);
});

}  // namespace

void tellPrivileges(Player& player, Reply& reply) {
  describe(player, reply.push<PrivilegesInfoRes>(), reply.server.millis());
}

void bringCard(Player& player, int goods, Reply& reply) {
  // The loop goes on after a match, so goods that several rows name bring all of these privileges,
  // each for 30.5 days.
  for (const json& row : Tables::rows("t_privilege_parameter"))
    if (row.value("charge_type", 0) == goods) grant(player, row, month, reply);
  if (goods != monthlyCard) return;
  int64_t& until = player.of<Cards>().monthly;
  until = std::max(until, reply.server.millis()) + month;
  for (const json& row : Tables::rows("t_monthly_card"))
    if (row["F_group"] == Helps) grantBuff(player, row["F_buff_id"], month, reply);
}
