// Mini games: what a play costs, which stage comes next, and what its points bring.
#include "minigames.h"

#include <algorithm>
#include <utility>

#include "activities.h"
#include "game/SmallGame.pb.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"
#include "player.h"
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
  bool free = false;     // nor does this play, or the next one where this has been lost
  bool broken = false;   // the connection broke off during the play: what comes first may be known already
  std::pair<int, int> linked;  // the last chain of the play: an item, and how many
  int probe = 0;  // answered once the client knows that this chain has counted; 0 when it does for certain

  bool nextIsFree() const { return free && !playing; }
};
LASTS(Progress, stage, vitality, next, playing, won, free)
struct MiniGames {
  std::map<int, Progress> of;  // by activity
};
LASTS(MiniGames, of)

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

void describe(int activity, const Progress& own, SmallgameBaseRes& out) {
  out.set_activityid(activity);
  out.set_stage(own.stage);
  describe(activity, own, *out.mutable_recoverinfo());
  listItems(games().at(activity).fee, *out.mutable_feeitem());
  if (own.nextIsFree())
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
  if (!games().contains(activity)) return;
  const int64_t now = reply.server.millis();
  Progress& own = progressOf(player, activity, now);
  // Asked again, it is paid already. But who has linked something since knew that, and plays another one.
  const bool known = std::exchange(own.broken, false) && !own.linked.second;
  if (!known && own.vitality) {
    if (own.vitality-- == mostVitality) own.next = now + recovery;
    own.playing = true;
    own.linked = {};
  }
  describe(activity, own, *reply.send<RecoverCostRes>().mutable_recover());
});

// A game that takes vitality only asks for its data here; its play begins with the vitality.
const bool starts = on<SmallgameStartReq>([](Player& player, const SmallgameStartReq& request, Reply& reply) {
  const int activity = request.activityid();
  const auto game = games().find(activity);
  if (game == games().end()) return;
  Progress& own = progressOf(player, activity, reply.server.millis());
  if (!game->second.fee.empty()) {
    giveBack(player, activity, own, reply);
    const bool free = own.nextIsFree() || (request.notcostfee() && own.won);
    if (!free && !charge(player, game->second.fee, reply)) return;
    own.free = free;
    own.won = false;
    own.playing = true;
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
  Progress& own = progressOf(player, activity, reply.server.millis());
  auto& answer = reply.send<SmallgameEndRes>();
  answer.set_activityid(activity);
  // Told only after a login: the game may have gone with the line, and with it the button that goes on for
  // free.
  const bool late = std::exchange(own.broken, false);
  if (std::exchange(own.playing, false)) {
    own.free = late && request.iswin();
    const auto& [fee, stages, rewards, data, points] = game->second;
    const int gained = points ? points(own.stage, request.iswin(), request.gameenddata()) : 0;
    own.won = request.iswin();
    if (own.won && (!stages || own.stage < stages)) ++own.stage;
    if (gained > 0) addScore(player, activity, gained, reply);
    describe(activity, own, reply.push<SmallgameBaseRes>());
  }
  answer.set_stage(own.stage);
});

const bool counts =
    on<SmallgameActionReq>([](Player& player, const SmallgameActionReq& request, Reply& reply) {
      constexpr int cellsOfABoard = 49;
      reply.send<SmallgameActionRes>();
      const int kind = request.tasktype(), count = request.num();
      auto& games = player.of<MiniGames>().of;
      const auto game = games.find(request.activityid());
      const bool possible =
          game != games.end() && game->second.playing && count > 0 && count <= cellsOfABoard;
      if (!possible || !request.limit_size() || (kind != Counted::Linked && kind != Counted::Cooked)) return;
      Progress& own = game->second;
      const std::pair chain{request.limit(0), count};
      const bool known = std::exchange(own.broken, false) && own.probe && own.linked == chain;
      own.linked = chain;
      own.probe = probe(player, reply);
      if (!known) progress(player, kind, chain.first, count, reply);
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

void comeBackToMiniGames(Player& player) {
  for (auto& [activity, own] : player.of<MiniGames>().of) {
    // Where nothing has been told since the last login, the answers since then say nothing of the chain.
    if (!own.broken && own.probe <= player.of<Watch>().answered) own.probe = 0;
    own.broken = own.playing;
  }
}

void tellMiniGame(Player& player, int activity, SmallgameBaseRes& out, const Reply& reply) {
  describe(activity, progressOf(player, activity, reply.server.millis()), out);
}
