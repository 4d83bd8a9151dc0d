// The connection's own requests, the login, and the player's profile.
#include "player.h"

#include <algorithm>

#include "accounts.h"
#include "chat.h"
#include "core/tip.h"
#include "engine/utf.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "game/Player.pb.h"
#include "guide.h"
#include "items.h"
#include "lasting.h"
#include "mail.h"
#include "minigames.h"
#include "ranks.h"
#include "shop.h"
#include "tables.h"
#include "tasks.h"
#include "thief.h"
#include "train.h"
#include "welfare.h"

using namespace protocol;

LASTS(Profile, level, experience, head)

namespace {

constexpr int unknownToken = 2;  // the tip says so

// The functions of the main menu and the level that opens each.
using Part = Tarn::Ids::MODEL_ID;
// levelFor() searches this table, and a login sends each of its rows to the client.
constexpr std::pair<int, int> opensAt[] = {
    {Part::inventory, 1}, {Part::recommendTask, 2}, {Part::taskInitial, 3}, {Part::Sgin, 3},
    {Part::taskLine, 4},  {Part::hero, 4},          {Part::employ, 4},      {Part::taskDaily, 5},
    {Part::taskLoop, 5},  {Part::express, 5},       {Part::shop, 6},        {Part::train, 8},
    {Part::market, 8},    {Part::heroShop, 9},      {Part::Fishing, 10},    {Part::realShop, 10},
    {Part::Activity, 10}, {Part::MiniGame, 11},     {Part::port, 15},
};

const bool acknowledges = on<AckReq>(
    [](Player&, const AckReq&, Reply& reply) { reply.send<AckRes>().set_servertime(reply.server.millis()); });

// Now and then the server asks back whether the client is there.
const bool staysAwake = on<KeepAliveClientReq>([](Player& player, const KeepAliveClientReq&, Reply& reply) {
  reply.send<KeepAliveClientRes>().set_servertime(reply.server.millis());
  // The count starts from 0 at the login, so the fifth, tenth and fifteenth keep-alive each bring
  // a probe.
  if (++player.of<Watch>().heard % 5 == 0) probe(player, reply);
  takeExpired(player, reply);
  stayOnline(player, reply.server.millis());
  hearNeighbours(player, reply.server);
  watchFields(player, reply);
  watchTrains(player, reply);
  watchShops(player, reply);
  rewardRanks(player, reply);
  bringKept(player, reply);
});

// No number is read from the answer itself. The third answer since the login counts as the one to
// the third probe, and hasHeard() gets that 3.
const bool hearsAnswers = on<KeepAlive>(
    [](Player& player, const KeepAlive&, Reply&) { hasHeard(player, ++player.of<Watch>().answered); });

const bool logsIn = on<LoginReq>([](Player&, const LoginReq& request, Reply& reply) {
  const Account* account = reply.server.of<Accounts>().with(&Account::gameToken, request.token());
  // Read and cleared in one step, so a refusal that was set turns away a single login attempt. It
  // takes precedence over an unknown token.
  const int refusal = reply.server.game().refusal.exchange(0);
  if (!account || refusal) return reply.send<LoginRes>().set_state(refusal ? refusal : unknownToken);
  // The player comes from the token's account, not from the handler's first parameter.
  reply.enters = account->id;
  Player& player = reply.server.player(account->id);
  comeBackToMiniGames(player, reply.number);
  // Questions and answers are matched by counting, so both counts have to start from 0 together,
  // before anything below can ask.
  player.of<Watch>() = {};
  receive(player, reply);
  repeatTalk(player, reply);
  // What each level opens has to be there before the login's answer is.
  auto& functions = reply.ahead<FunctionRes>();
  for (const auto& [id, level] : opensAt) {
    Functioninfo& info = *functions.add_infos();
    info.set_id(id);
    info.set_level(level);
  }
  describe(player, *reply.send<LoginRes>().mutable_player());
});

const bool renames = on<ChangeNameReq>([](Player& player, const ChangeNameReq& request, Reply& reply) {
  constexpr int longest = 8;  // characters, as the client's field allows
  // Cleaned and trimmed first, then cut, so that leading blanks don't use up the eight characters.
  // A name of nothing but blanks ends up empty and changes nothing.
  const std::string name(Utf::part(oneLine(request.name()), 0, longest));
  if (name.empty()) return;
  player.name = name;
  reply.send<ChangeNameRes>().set_name(player.name);
});

const bool changesHead = on<HeadChangeReq>([](Player& player, const HeadChangeReq& request, Reply& reply) {
  // A head without a row in the table is ignored, and the client gets no answer.
  if (Tables::row("t_default_head", request.head()).is_null()) return;
  player.of<Profile>().head = request.head();
  reply.send<HeadChangeRes>().set_head(request.head());
});

struct UsedCodes {
  std::set<std::string> used;
};
LASTS(UsedCodes, used)

const bool takesCodes = on<UseCodeReq>([](Player& player, const UseCodeReq& request, Reply& reply) {
  // The order matters: a wrong code fails the first test and is not put into the set. The right
  // one is inserted here, and a second try finds it there and is refused.
  if (request.code() != "雾岭传说" || !player.of<UsedCodes>().used.insert(request.code()).second)
    return tip(reply, Tip::codeRefused);
  reply.send<UseCodeRes>();
  const std::map<int, int> present{{Bag::Jewel, 50}, {Bag::Coin, 1000}};
  give(player, present, reply);
  show(reply, 1, present);
});

}  // namespace

// The number is 1 for the first probe after a login.
int probe(Player& player, Reply& reply) {
  reply.push<KeepAlive>();
  return ++player.of<Watch>().asked;
}

// A function that is not in the table counts as open from level 1.
int levelFor(int function) {
  const auto found = std::ranges::find(opensAt, function, &std::pair<int, int>::first);
  return found == std::end(opensAt) ? 1 : found->second;
}

// Gives 0 for a level without a row, which gainExperience() takes as the end of the table.
int experienceFor(int level) {
  for (const auto& row : Tables::rows("t_lv"))
    if (row["F_lv"] == level) return row["F_exp"];
  return 0;
}

std::string oneLine(std::string text) {
  // As unsigned, the bytes of a character beyond ASCII are 128 or more. As signed ones they could
  // be negative and would be replaced like control characters.
  std::ranges::replace_if(text, [](unsigned char c) { return c < ' '; }, ' ');
  return std::string(Utf::trimmed(text));
}

void describe(Player& player, PlayerMsg& out) {
  const Profile& profile = player.of<Profile>();
  out.set_playerid(player.id);
  out.set_name(player.name);
  out.set_level(profile.level);
  out.set_exp(profile.experience);
  out.set_head(profile.head);
}

void setLevel(Player& player, int level, Reply& reply) {
  Profile& profile = player.of<Profile>();
  // The new level is stored and compared with the old one in one step. A level that is equal or
  // lower is reported, but brings no reward.
  const bool up = level > std::exchange(profile.level, level);
  auto& told = reply.push<LevelRes>();
  told.set_level(level);
  told.set_exp(profile.experience);
  if (!up) return;
  // Reaching level 13 brings 5 jewels and 1300 coins. The reward is paid once per call, however
  // many levels the call skips.
  const std::map<int, int> reward{{Bag::Jewel, 5}, {Bag::Coin, 100 * level}};
  show(reply, 3, reward);  // before the tasks that the reward or the level completes
  give(player, reward, reply);
  progress(player, Counted::Level, 0, 0, reply);
}

// Climbs one level at a time, so that each pays its reward. If levels 12 and 13 needed 100 and
// 150, a gain of 260 from 0 would end at level 14 with 10 left, provided that 14 has a row too.
void gainExperience(Player& player, int amount, Reply& reply) {
  Profile& profile = player.of<Profile>();
  profile.experience += amount;
  int needed = experienceFor(profile.level);
  for (; profile.experience >= needed && experienceFor(profile.level + 1);
       needed = experienceFor(profile.level)) {
    // Subtracted first, because setLevel() reports the experience that is left.
    profile.experience -= needed;
    setLevel(player, profile.level + 1, reply);
  }
  // Below the last level the loop has already left less than is needed, and this changes nothing.
  profile.experience = std::min(profile.experience, needed);  // at the last level
  reply.push<ExpRes>().set_exp(profile.experience);
}
