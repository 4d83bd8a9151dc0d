/*
 * Keeps a front panel in step with the server. show() ties it to one activity, starts listening
 * and asks; onDataRes() sorts the answers by activity and hands them on to the main thread, where
 * takeVitality() and the derived panel store them. timeUpdate() counts down from the stored times
 * and asks again once the state is stale. Server times come in milliseconds and are cut to seconds
 * before they are compared with the clock.
 */
#include "minigame/hub/MiniGamePanel.h"

#include <algorithm>

#include "activity/ActivityManager.h"
#include "activity/scoreSteps.h"
#include "core/Loom.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "game/ActivityMsg.pb.h"
#include "game/SmallGame.pb.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/news.h"
#include "net/send.h"

MEMBERS(MiniGamePanel, ServerView, manager, gameId, stage, vitnum, maxvitnum, nexttime, vitLeftTime,
        activityLeftTime, initover, gameDateDic, show, updateVit, updateData, initListener, clearListener,
        requestGameData, requestScoreInfo, timeUpdate, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

namespace {

constexpr MSG::Id heard[] = {MSG::SmallgameBaseRes, MSG::RecoverCostRes, MSG::SmallgameStartRes,
                             MSG::ScoreInfoRes};

}  // namespace

void MiniGamePanel::show(Ref<MiniGameHub> manager, int gameId, Shared<const ActivityInfo> info) {
  HOTFIX(this, manager, gameId, info);
  this->manager = manager;
  this->gameId = gameId;
  activityInfo = std::move(info);
  // Listening comes before asking, so that the answer can't be missed.
  initListener();
  askAgain();
}

void MiniGamePanel::destroyed() {
  clearListener();
}

void MiniGamePanel::initListener() {
  HOTFIX(this);
  MsgManager::listen(heard, this);
}

void MiniGamePanel::clearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, this);
}

// --- Requests ---

// Without a line it waits for the next one: who plays on in a tunnel needn't hear of that at each tap.
void MiniGamePanel::requestGameData() {
  HOTFIX(this);
  constexpr int asking = 12510000;
  const bool inTunnel = initover && !Net::lineStands();
  // mayAsk() stands last, so it isn't called for a question that is held back anyway. Before the
  // first answer, a missing line doesn't hold the question back.
  if (playing() || inTunnel || !mayAsk(asking, 3)) return;
  MiniGameTaskClient::sendAgain();  // first: whoever asks has given up a play whose end isn't known
  // The list may have come anew since show(), and timeUpdate() takes the closing time from this
  // entry.
  if (const auto* listed = ActivityManager::activityDic.get(gameId)) activityInfo = *listed;
  SmallgameBaseReq request;
  request.set_activityid(gameId);
  asked.answered();
  asked.send(request);
  requestMore();
}

void MiniGamePanel::updateData() {
  HOTFIX(this);
  requestGameData();
}

void MiniGamePanel::requestScoreInfo(int activityId, const std::string& hash) {
  HOTFIX(this, activityId, hash);
  ScoreSteps::ask(activityId, hash);
}

// --- Replies ---

// An answer about the game that was chosen before may still come. One that names no game is for the panel in
// sight.
void MiniGamePanel::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  const auto then = [this](int activity, auto action) {
    const bool own = activity ? activity == gameId : object().activeInScene();
    // The action runs later than this handler, so the lambdas below hold the answer itself and not
    // the event.
    if (own) Loom::QueueOnMainThread(mine(std::move(action)));
  };
  switch (msg) {
    case MSG::SmallgameBaseRes: {
      const auto res = messageEvent.as<SmallgameBaseRes>();
      return then(res->activityid(), [=, this] {
        asked.answered();
        initData(*res);
      });
    }
    case MSG::RecoverCostRes: {
      const auto res = messageEvent.as<RecoverCostRes>();
      return then(res->recover().activityid(), [=, this] { updateVit(*res); });
    }
    case MSG::SmallgameStartRes: {
      const auto res = messageEvent.as<SmallgameStartRes>();
      return then(res->activityid(), [=, this] { onStart(*res); });
    }
    case MSG::ScoreInfoRes: {
      const auto res = messageEvent.as<ScoreInfoRes>();
      return then(res->activityid(), [=, this] { updateScoreReward(*res); });
    }
    default:
      return;
  }
}

void MiniGamePanel::takeVitality(const RecoverInfo& info) {
  // The server's number may not include costs it hasn't answered: with 5 from the server and 1
  // such cost, 4 are shown. Whether a point recovers is still judged by the server's own number,
  // since the recovery time belongs to that.
  vitnum = std::max(info.numnow() - MiniGameTaskClient::untoldCosts(gameId), 0);
  maxvitnum = info.nummax();
  recovers = info.numnow() < info.nummax();
  nexttime = info.recovertime() / 1000;
  initover = true;
}

void MiniGamePanel::updateVit(const RecoverCostRes& res) {
  HOTFIX(this, res);
  takeVitality(res.recover());
}

// The steps may come in any order: with 30 points and steps at 50, 20 and 40 that all bring
// something, the result is 40. A step at exactly 30 counts as reached. The pointer leads into
// `res` and must not outlive it.
const ScoreReward* MiniGamePanel::nextReward(const ScoreInfoRes& res) {
  const ScoreReward* next = nullptr;
  for (const ScoreReward& reward : res.rewards())
    if (reward.score() > res.scorehas() && reward.rewards_size() && (!next || reward.score() < next->score()))
      next = &reward;
  return next;
}

// --- Time ---

void MiniGamePanel::timeUpdate() {
  HOTFIX(this);
  // A question may have come too soon behind that of another panel, or been lost.
  if (stale && !asked.waits()) requestGameData();
  if (!initover) return;
  const int64_t now = Net::Connection::now();
  if (recovers) {
    // With nexttime at 100, second 99 leaves 1; at 100 the state becomes stale, the shown time
    // stays at 1, and the next call asks the server.
    stale |= nexttime <= now;
    if (nexttime > now) vitLeftTime = nexttime - now;
  }
  activityLeftTime = std::max<int64_t>(activityInfo->endtime() / 1000 - now, 0);
}
