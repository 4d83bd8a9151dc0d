// Mini games: what a play costs, which stage comes next, and what its points bring.
#include "minigames.h"

#include <algorithm>
#include <set>
#include <utility>

#include "activities.h"
#include "calendar.h"
#include "game/SmallGame.pb.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"
#include "scores.h"
#include "tasks.h"

using namespace protocol;

namespace {

constexpr int mostVitality = 5;
constexpr int64_t recovery = 3 * 60'000;  // milliseconds for a point

std::map<int, MiniGame>& games() {
  static std::map<int, MiniGame> all;
  return all;
}

// How a game stands for a player.
struct Progress {
  int stage = 1;
  int vitality = mostVitality;
  int64_t next = 0;      // when the next point comes
  bool playing = false;  // a play is paid, and its end has not been told
  bool won = false;      // the stage before was won: whoever goes on pays no ticket
  bool free = false;     // this play took none
  int64_t day = 0;       // of the last win: until it ends, who has left the game pays none either
  int begun = 0;         // the number of the request that has begun the play
  bool broken = false;   // the connection broke off during the play

  bool nextIsFree(int64_t now) const { return !playing && (won || free) && !isAnother(dayOf(now), day); }
};
LASTS(Progress, stage, vitality, next, playing, won, free, day)
struct MiniGames {
  std::map<int, Progress> of;  // by activity
  std::set<int> counted;       // the last requests that have, by their numbers
};
LASTS(MiniGames, of, counted)

// The game tells again, under the same number, what hasn't been answered. It counts once. What can't count
// isn't answered: the beginning of its play may be missing, and then both come again.
template <class Answer, class F>
Answer* once(Player& player, Reply& reply, bool possible, F count) {
  constexpr size_t most = 100;  // that may come again
  std::set<int>& counted = player.of<MiniGames>().counted;
  const bool known = counted.contains(reply.number);
  if (!known && !possible) return nullptr;
  Answer& answer = reply.send<Answer>();
  if (known) return &answer;
  count();
  counted.insert(reply.number);
  if (counted.size() > most) counted.erase(counted.begin());
  return &answer;
}

Progress& progressOf(Player& player, int activity, int64_t now) {
  Progress& own = player.of<MiniGames>().of[activity];
  for (; own.vitality < mostVitality && own.next <= now; own.next += recovery) ++own.vitality;
  return own;
}

void describe(int activity, const Progress& own, RecoverInfo& out) {
  out.set_activityid(activity);
  out.set_numnow(own.vitality);
  out.set_nummax(mostVitality);
  out.set_recovertime(own.next);
  out.set_recoverspeed(int(recovery / 1000));
}

void describe(int activity, const Progress& own, int64_t now, SmallgameBaseRes& out) {
  out.set_activityid(activity);
  out.set_stage(own.stage);
  describe(activity, own, *out.mutable_recoverinfo());
  listItems(games().at(activity).fee, *out.mutable_feeitem());
  if (own.nextIsFree(now))
    for (Item& item : *out.mutable_feeitem()) item.set_num(0);
}

// Who lost the connection and doesn't play on gets back what the play has cost: perhaps it never began.
void giveBack(Player& player, int activity, Progress& own, Reply& reply) {
  const auto& fee = games().at(activity).fee;
  if (!std::exchange(own.broken, false) || fee.empty() || !std::exchange(own.playing, false) || own.free)
    return;
  give(player, fee, reply);
  std::ranges::move(std::exchange(reply.pushes, {}), std::back_inserter(reply.first));
}

const bool shows = on<SmallgameBaseReq>([](Player& player, const SmallgameBaseReq& request, Reply& reply) {
  const int activity = request.activityid();
  if (!games().contains(activity)) return;
  giveBack(player, activity, progressOf(player, activity, reply.server.millis()), reply);
  tellMiniGame(player, activity, reply.send<SmallgameBaseRes>(), reply);
});

const bool spends = on<RecoverCostReq>([](Player& player, const RecoverCostReq& request, Reply& reply) {
  const int activity = request.activityid();
  const auto game = games().find(activity);
  if (game == games().end() || !game->second.fee.empty()) return;
  const int64_t now = reply.server.millis();
  Progress& own = progressOf(player, activity, now);
  auto* answer = once<RecoverCostRes>(player, reply, true, [&] {
    if (!own.vitality) return;
    if (own.vitality-- == mostVitality) own.next = now + recovery;
    own.playing = true;
    own.begun = std::max(own.begun, reply.number);
  });
  describe(activity, own, *answer->mutable_recover());
});

// A game that takes vitality only asks for its data here; its play begins with the vitality.
const bool starts = on<SmallgameStartReq>([](Player& player, const SmallgameStartReq& request, Reply& reply) {
  const int activity = request.activityid();
  const auto game = games().find(activity);
  if (game == games().end()) return;
  const int64_t now = reply.server.millis();
  Progress& own = progressOf(player, activity, now);
  if (!game->second.fee.empty()) {
    giveBack(player, activity, own, reply);
    const bool free = own.nextIsFree(now) || (request.notcostfee() && own.won);
    if (!free && !charge(player, game->second.fee, reply)) return;
    own.free = free;
    own.won = false;
    own.playing = true;
    own.begun = reply.number;
  }
  auto& answer = reply.send<SmallgameStartRes>();
  answer.set_activityid(activity);
  answer.set_stage(own.stage);
  if (game->second.data) answer.set_gamedata(game->second.data(own.stage));
});

// The panels learn of the next stage at once: a game may go on without asking.
const bool ends = on<SmallgameEndReq>([](Player& player, const SmallgameEndReq& request, Reply& reply) {
  const int activity = request.activityid();
  const auto game = games().find(activity);
  if (game == games().end()) return;
  const int64_t now = reply.server.millis();
  Progress& own = progressOf(player, activity, now);
  const bool possible = own.playing && own.begun < reply.number;  // else it is that of an earlier play
  auto* answer = once<SmallgameEndRes>(player, reply, possible, [&] {
    const auto& [fee, stages, rewards, data, points] = game->second;
    const int gained = points ? points(own.stage, request.iswin(), request.gameenddata()) : 0;
    own.playing = own.free = false;
    own.won = request.iswin();
    if (own.won) own.day = dayOf(now);
    if (own.won && (!stages || own.stage < stages)) ++own.stage;
    if (gained > 0) addScore(player, activity, gained, reply);
    describe(activity, own, now, reply.push<SmallgameBaseRes>());
  });
  if (!answer) return;
  answer->set_activityid(activity);
  answer->set_stage(own.stage);
});

const bool counts =
    on<SmallgameActionReq>([](Player& player, const SmallgameActionReq& request, Reply& reply) {
      constexpr int cellsOfABoard = 49;
      const int kind = request.tasktype(), count = request.num();
      const auto& games = player.of<MiniGames>().of;
      const auto game = games.find(request.activityid());
      const bool possible = game != games.end() && game->second.playing && count > 0 &&
                            count <= cellsOfABoard && request.limit_size() &&
                            (kind == Counted::Linked || kind == Counted::Cooked);
      once<SmallgameActionRes>(player, reply, possible,
                               [&] { progress(player, kind, request.limit(0), count, reply); });
    });

// The present opening of each game, and the next one.
const bool previews = on<SmallgamesReq>([](Player&, const SmallgamesReq& request, Reply& reply) {
  constexpr int running = 3, announced = 2;
  auto& list = reply.send<SmallgamesRes>();
  list.set_msghash(request.msghash());
  for (const int ahead : {0, 1})
    for (const auto& [activity, game] : games()) {
      const Opening opening = openingOf(reply.server.millis(), ahead);
      SmallgameInfo& info = *list.add_infos();
      info.set_activityid(activity);
      info.set_name(nameOfActivity(activity));
      info.set_opentime(opening.from);
      info.set_endtime(opening.to);
      info.set_activitystate(ahead ? announced : running);
    }
});

}  // namespace

bool addMiniGame(int activity, MiniGame game) {
  addBar(activity, game.rewards);
  return games().emplace(activity, std::move(game)).second;
}

void comeBackToMiniGames(Player& player, int login) {
  auto& [games, counted] = player.of<MiniGames>();
  // Higher numbers are of an earlier start of the game: in this one they are still to come.
  counted.erase(counted.lower_bound(login), counted.end());
  for (auto& [activity, own] : games) {
    own.begun = std::min(own.begun, login);
    own.broken = own.playing;
  }
}

void tellMiniGame(Player& player, int activity, SmallgameBaseRes& out, const Reply& reply) {
  const int64_t now = reply.server.millis();
  describe(activity, progressOf(player, activity, now), now, out);
}
