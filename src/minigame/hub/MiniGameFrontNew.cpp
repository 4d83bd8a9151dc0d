/*
 * Leads a play that costs tickets from the button to its end. OnClickStart sends a request,
 * onStart lets the hub place the game once the answer is there, and onEndGame reports the result
 * and asks for fresh data. OnClickExit then clears the game away. The level's own buttons reach
 * this panel through the static instance, which is the panel shown last.
 */
#include "minigame/hub/MiniGameFrontNew.h"

#include <algorithm>

#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/SmallGame.pb.h"
#include "inventory/InventoryManager.h"
#include "minigame/hub/MiniGameEntryNew.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "toast/ToastManager.h"
#include "ui/BonusnodeUIManager.h"
#include "ui/itemCell.h"

MEMBERS(MiniGameFrontNew, MiniGamePanel, instance, initData, updateScoreReward, ticketCostNum, totalTicketNum,
        UpdateTicketNum, OnClickStart, OnClickGetTicket, OnClickExit, onEndGame, GetNowtotalTicketNum,
        bonusNode, box, progress, progressTag, progressNum, ticketNum, costNum, time, show)

Ref<MiniGameFrontNew> MiniGameFrontNew::instance;

void MiniGameFrontNew::show(Ref<MiniGameHub> manager, int gameId, Shared<const ActivityInfo> info) {
  HOTFIX(this, manager, gameId, info);
  instance = this;
  MiniGamePanel::show(manager, gameId, std::move(info));
}

MiniGameEntryNew& MiniGameFrontNew::window() const {
  // Unchecked, so this panel may only be shown by a MiniGameEntryNew.
  return static_cast<MiniGameEntryNew&>(*manager);
}

// --- How the game stands ---

void MiniGameFrontNew::requestMore() {
  requestScoreInfo(gameId, "");
}

void MiniGameFrontNew::initData(const SmallgameBaseRes& res) {
  HOTFIX(this, res);
  stale = false;
  // Without a fee the panel isn't made ready: stage and ticket numbers stay, and initover isn't
  // set here.
  if (!res.feeitem_size()) return;
  UpdateTicketNum(res.feeitem(0).itemid(), res.feeitem(0).num());
  stage = res.stage();
  initover = true;
}

void MiniGameFrontNew::UpdateTicketNum(int itemId, int cost) {
  HOTFIX(this, itemId, cost);
  ticketItem = itemId;
  totalTicketNum = InventoryManager::inquireAmount(itemId);
  ticketCostNum = cost;
  ticketNum->setText(str(totalTicketNum));
  costNum->setText(str(cost));
}

int MiniGameFrontNew::GetNowtotalTicketNum() {
  HOTFIX_VALUE(this);
  constexpr int ticket = 112;
  // Counts this fixed item, whereas UpdateTicketNum counts the one named by the server; both write
  // the same field.
  totalTicketNum = InventoryManager::inquireAmount(ticket);
  return totalTicketNum;
}

void MiniGameFrontNew::updateScoreReward(const ScoreInfoRes& res) {
  HOTFIX(this, res);
  constexpr float width = 1112;
  bonusNode->setActive(res.rewards_size() > 0);
  if (!res.rewards_size()) return;
  // Emptied before the next reward is added, or each answer would add another one to the box.
  box->ClearRewards();
  const ScoreReward* next = nextReward(res);
  if (next) {
    const Item& reward = next->rewards(0);
    box->AddRewards(reward.itemid(), reward.num());
    showItem(box->object(), reward.itemid(), str("x", reward.num()));
  }
  box->object().setActive(next);
  // The share of the way to the next reward, kept within 0 and 1. Without a next reward the bar is
  // full.
  const float part = next ? std::clamp(float(res.scorehas()) / float(next->score()), 0.f, 1.f) : 1;
  progress->object().setSize({part * width, progress->object().size().y});
  // The tag's place is measured from the middle of the bar: 30 of 120 points give 0.25, a bar 278
  // wide and the tag at 278 - 556 = -278.
  progressTag->setPosition({part * width - width / 2, 0});
  progressNum->setText(str(res.scorehas(), "/", next ? next->score() : 0));
}

void MiniGameFrontNew::frame(float) {
  timeUpdate();
  // Comes before the test of initover, so the waiting cover is also taken away while the panel
  // isn't ready.
  window().showWaiting(start.waits());
  if (!initover) return;
  UpdateTicketNum(ticketItem, ticketCostNum);  // some may have come
  showTime();
}

void MiniGameFrontNew::showTime() {
  constexpr int64_t hour = 3600, day = 24 * hour;
  const int64_t left = activityLeftTime;
  if (left >= day) return time->setText(str("剩余", left / day, "天"));
  time->fontSize = 30;
  // Less than a day is shown without leading zeros: 3725 seconds read 1:2:5. At 0 the text says
  // that the event is over.
  time->setText(left ? str("剩余", left / hour, ":", left / 60 % 60, ":", left % 60) : "活动已结束！");
}

// --- A play ---

void MiniGameFrontNew::OnClickStart(bool isContinue) {
  HOTFIX(this, isContinue);
  if (!initover) return;
  // A continued play costs nothing, so too few tickets don't stop it. Manager::OnButtonNext
  // continues, while OnButtonRetry pays again.
  if (totalTicketNum < ticketCostNum && !isContinue) return ToastManager::tip("门票不足");
  MiniGameTaskClient::sendAgain();  // first: the end of the last play
  SmallgameStartReq request;
  request.set_activityid(gameId);
  request.set_notcostfee(isContinue);
  // Only a request that was really sent makes the shown data stale.
  if (start.send(request)) stale = true;
}

void MiniGameFrontNew::onStart(const SmallgameStartRes&) {
  start.answered();
  // Reset before the game is placed, so playing() holds for the new play and not for the one
  // before.
  ended = false;
  manager->startGame(gameId, stage);
}

// After a broken line, who asks has given up the play and gets the ticket back.
bool MiniGameFrontNew::playing() const {
  return manager->gameRuns() && !ended;
}

void MiniGameFrontNew::onEndGame(bool isWin, const std::string& data) {
  HOTFIX(this, isWin, data);
  // The result goes out before the new data is requested, so the server can reckon with it in its
  // answer.
  MiniGameTaskClient::sendEnd(gameId, isWin, data);
  // From here playing() is false, though the game's objects stay until EndGame clears them.
  stale = ended = true;
  requestGameData();
}

void MiniGameFrontNew::OnClickGetTicket() {
  HOTFIX(this);
  window().UpdateSideMenu(MiniGameEntryNew::Tickets);
}

void MiniGameFrontNew::OnClickExit() {
  HOTFIX(this);
  // The game is removed first, and then the hub refreshes itself.
  window().EndGame();
  manager->updateData();
}
