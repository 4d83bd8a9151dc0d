// The level pass, whose levels stand in levelPass.json, and the annual pass. A level pass runs as long as its
// activity, and a new one begins with level 0.
#include "passes.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "activities.h"
#include "game/ActivityMsg.pb.h"
#include "game/RechargeGift.pb.h"
#include "items.h"
#include "lasting.h"
#include "mail.h"
#include "tables.h"

using namespace protocol;
using nlohmann::json;

namespace {

// These are ids of rows in charge.json; pay.cpp passes the id of whatever is sold to mayHavePass
// and bringPass, which pick out their own.
enum Goods { Pass = 10101, Levels = 10102, Year = 100301 };
constexpr int levelsUpTo = 20;  // the pack leads there
constexpr int annualGifts = 3;  // F_group in t_gift_pack
// The product is 31536000000, too large for 32 bits, hence the cast before multiplying.
constexpr int64_t year = int64_t(365) * 86400000;

struct Progress {
  int level = 0, experience = 0;
  bool operator==(const Progress&) const = default;
};
LASTS(Progress, level, experience)
struct LevelPass {
  // The start of the opening this pass belongs to. passOf compares it with the present time to
  // tell whether the pass is over, and idOf makes the pass's number from it.
  int64_t begun = 0;
  // now is the true standing; shown is the one the client has last acknowledged, sent along as the
  // previous level.
  Progress now, shown;
  bool bought = false;
  // The index is the kind of reward, 0 or 1, so there must be two sets at all times.
  std::vector<std::set<int>> claimed = {{}, {}};  // levels: for everybody, and paid
};
LASTS(LevelPass, begun, now, shown, bought, claimed)
struct AnnualPass {
  int64_t until = 0;
};
LASTS(AnnualPass, until)

const json& levels() {
  static const json rows = Tables::file("server/levelPass.json");
  return rows;
}
int top() {
  return int(levels().size()) - 1;
}
// What it takes to leave this level, not the sum so far: 20 for level 0, 35 for level 3.
int experienceOf(int level) {
  return 20 + 5 * level;
}

std::map<int, int> rewardOf(int level, int kind) {
  return costOf(levels()[size_t(level)][kind ? "paid" : "free"]);
}

// Tells whether a reward can be taken now: the level is reached, the paid side is bought, and it
// hasn't been claimed. It checks neither for a negative level nor for a kind other than 0 and 1,
// so callers must do that first.
bool isReady(const LevelPass& pass, int level, int kind) {
  return level <= std::min(pass.now.level, top()) && (!kind || pass.bought) &&
         !pass.claimed[size_t(kind)].contains(level);
}

// Adds up both sides over all levels, joining equal items, without marking anything as claimed.
// passOf calls it just before it throws the old pass away.
std::map<int, int> unclaimed(const LevelPass& pass) {
  std::map<int, int> rewards;
  for (int level = 0; level <= top(); ++level)
    for (const int kind : {0, 1})
      if (isReady(pass, level, kind))
        for (const auto& [item, count] : rewardOf(level, kind)) rewards[item] += count;
  return rewards;
}

// Who hasn't played for it, and may never have seen it, isn't written to for its first gift.
LevelPass& passOf(Player& player, int64_t now) {
  // All access to the level pass goes through here, so that no handler works on one that has run
  // out. The leftovers must be gathered before the assignment, which wipes the level, the purchase
  // and the claims together.
  LevelPass& pass = player.of<LevelPass>();
  if (!isOver(pass.begun, now)) return pass;
  if (pass.bought || pass.now != Progress()) keepForLetter(player, levelPass, unclaimed(pass));
  return pass = {.begun = openingOf(now).from};
}
int idOf(const LevelPass& pass) {
  // The start is fixed for a whole run, so the number is too: 1700006400000 gives 19676.
  return int(pass.begun / 86400000);  // the day
}

// Builds the JSON text for one level, with the suffix 1 for the free side and 2 for the paid one.
// A side without a reward keeps its empty text but gets no icon, name or description, and where
// there are several items only the first supplies them.
std::string rowOf(int level) {
  json row{{"id", level + 1}, {"level", level}, {"exp", experienceOf(level)}};
  for (const auto& [kind, suffix] : {std::pair{"free", "1"}, {"paid", "2"}}) {
    const std::string reward = levels()[size_t(level)][kind];
    row[std::string("reward") + suffix] = reward;
    if (reward.empty()) continue;
    const json& item = Tables::row("t_item", costOf(reward).begin()->first);
    row[std::string("rewardIcon") + suffix] = item["F_picture"];
    row[std::string("name") + suffix] = item["F_name"];
    row[std::string("describe") + suffix] = item["F_describe"];
  }
  return row.dump();
}

const bool shows = on<ActiveBaseShowReq>([](Player& player, const ActiveBaseShowReq& request, Reply& reply) {
  if (request.activityid() != levelPass) return;
  const LevelPass& pass = passOf(player, reply.server.millis());
  auto& state = reply.send<ActiveBaseShowRes>();
  state.set_activityid(levelPass);
  state.set_acitiveid(idOf(pass));
  state.set_level(pass.now.level);
  state.set_exp(pass.now.experience);
  // This handler leaves shown as it is, so the client gets the same earlier level until it sends
  // ActiveShowLevelReq.
  state.set_prelevel(pass.shown.level);
  state.set_preexp(pass.shown.experience);
  state.set_isvip(pass.bought);
  state.set_moneylevel(levelsUpTo);
  for (int level = 0; level <= top(); ++level) {
    ActiveRewardInfo& info = *state.add_rewards();
    info.set_leveldata(rowOf(level));
    info.set_getreward(pass.claimed[0].contains(level));
    info.set_getrewardvip(pass.claimed[1].contains(level));
  }
});

const bool notes = on<ActiveShowLevelReq>([](Player& player, const ActiveShowLevelReq&, Reply& reply) {
  LevelPass& pass = passOf(player, reply.server.millis());
  pass.shown = pass.now;
  auto& answer = reply.send<ActiveShowLevelRes>();
  answer.set_acitiveid(idOf(pass));
  answer.set_prelevel(pass.shown.level);
  answer.set_preexp(pass.shown.experience);
});

// Whoever asks too early, or twice, only hears how the pass stands.
const bool rewards =
    on<ActiveGetRewardReq>([](Player& player, const ActiveGetRewardReq& request, Reply& reply) {
      LevelPass& pass = passOf(player, reply.server.millis());
      auto& answer = reply.send<ActiveGetRewardRes>();
      answer.set_acitiveid(idOf(pass));
      answer.set_rewardtype(request.rewardtype());
      answer.set_rewardlevel(request.rewardlevel());
      const int level = request.rewardlevel(), kind = request.rewardtype();
      // The number of the pass must match, or a request meant for the last run would take a reward
      // from the new one. Level and kind are checked here because isReady and rewardOf use them as
      // indices.
      if (request.acitiveid() != idOf(pass) || level < 0 || kind < 0 || kind > 1) return;
      if (!isReady(pass, level, kind)) return;
      const auto reward = rewardOf(level, kind);
      // An empty reward is not marked as claimed, so it changes nothing.
      if (reward.empty()) return;
      pass.claimed[size_t(kind)].insert(level);
      give(player, reward, reply);
      show(reply, 1, reward);
    });

void describe(Player& player, RechargeGiftInfoRes& out, int64_t now) {
  // While an annual pass is running the message stays empty, with no gift group in it.
  if (!mayHavePass(player, Year, now)) return;
  RechargeGiftInfo& info = *out.add_rechargegiftinfos();
  info.set_giftgroupid(annualGifts);
  for (const json& row : Tables::rows("t_gift_pack"))
    if (row["F_group"] == annualGifts) info.add_giftitems()->set_itemid(row["id"]);
}

const bool offers = on<RechargeGiftInfoReq>([](Player& player, const RechargeGiftInfoReq&, Reply& reply) {
  describe(player, reply.send<RechargeGiftInfoRes>(), reply.server.millis());
});

}  // namespace

void gainPassExperience(Player& player, int experience, int64_t now) {
  // passOf comes first, so the experience counts for the running pass and not for one that is
  // over.
  Progress& progress = passOf(player, now).now;
  progress.experience += experience;
  // One gain may lift several levels. At level 0 with 10, a gain of 50 makes 60: 20 go for level 0
  // and 25 for level 1, which leaves level 2 with 15, short of 30. At the top level experience
  // just piles up.
  while (progress.level < top() && progress.experience >= experienceOf(progress.level))
    progress.experience -= experienceOf(progress.level++);
}

bool mayHavePass(Player& player, int goods, int64_t now) {
  const LevelPass& pass = passOf(player, now);
  if (goods == Pass) return !pass.bought;
  // The pack of levels needs the paid pass and is of no use from level 20 on.
  if (goods == Levels) return pass.bought && pass.now.level < levelsUpTo;
  return goods != Year || player.of<AnnualPass>().until <= now;
}

void bringPass(Player& player, int goods, Reply& reply) {
  const int64_t now = reply.server.millis();
  LevelPass& pass = passOf(player, now);
  if (goods == Pass) pass.bought = true;
  // The comparison keeps a player who has got further from being set back to 20. Experience
  // towards the next level is lost in the jump.
  if (goods == Levels && pass.now.level < levelsUpTo) pass.now = {levelsUpTo, 0};
  if (goods != Year) return;
  // Counted from now and not from the old end; mayHavePass refuses another one while the first
  // still runs, so no days are cut off.
  player.of<AnnualPass>().until = now + year;
  std::map<int, int> gifts;
  // Several rows may bring the same item, so their numbers are added up.
  for (const json& row : Tables::rows("t_gift_pack"))
    if (row["F_group"] == annualGifts) gifts[row["F_item"]] += row["F_num"].get<int>();
  give(player, gifts, reply);
  show(reply, 1, gifts);
}

void tellAnnualPass(Player& player, Reply& reply) {
  describe(player, reply.push<RechargeGiftInfoRes>(), reply.server.millis());
}
