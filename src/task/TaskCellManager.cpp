/*
 * Fills a row from either a TaskInfo or an ExchangeInfo. Both ways start with begin, which hides
 * what an earlier use left on show, and both share the count, the rewards and the buttons; an
 * exchange borrows a task's status so that showButtons can serve it too. Taps go out through the
 * TaskManager window, and TaskClaim holds back a claim while another for the same task is waiting.
 * An offer that is still to come shows a countdown instead.
 */
#include "task/TaskCellManager.h"

#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/ids.h"
#include "core/parse.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "game/Task.pb.h"
#include "inventory/InventoryManager.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/news.h"
#include "startup/AdManager.h"
#include "task/TaskCellBonus.h"
#include "task/TaskClaim.h"
#include "task/TaskJump.h"
#include "task/TaskManager.h"
#include "toast/ToastManager.h"

MEMBERS(TaskCellManager, Component, canVideo, initTask, initExchange, TaskStatus, TotalRate, onClickGet,
        onClickGetDouble, callback, onClickExchange, OnClickSkip, taskModel, taskStatus, taskId, totalrate,
        currentComp, exchangeIndex, exchangable, incdtime, nextRefreshTime, taskTitleText, detailTipText,
        detailNumText, nextRefreshLeft, derailProgress, taskTypeIcon, bonusCell, btnGoto, btnGet, btnVideo,
        btnExchange, btnGetUnable, btnExchangeUnable, finishedTag, baseNode, cdNode, updateRefreshTime)

namespace {

constexpr int exchanges = Tarn::Ids::MODEL_ID::taskLoop;

const Ref<TaskManager>& window() {
  return TaskManager::taskInstance;
}

}  // namespace

void TaskCellManager::begin(int model, const std::string& title) {
  taskModel = model;
  incdtime = renewed = false;
  taskTitleText->setText(title);
  detailTipText->object().setActive(false);
  detailNumText->setText("");
  derailProgress->object().parent()->setActive(false);
  for (const Ref<TaskCellBonus>& bonus : bonusCell) bonus->object().setActive(false);
  baseNode->setActive(true);
  cdNode->setActive(false);
}

// The text gets the full count, but the bar is capped: with 7 held of 5 needed, countOf receives 7
// and 5, partOf 5 and 5. The smaller value is taken as a double before the cast, so a huge stock
// can't overflow the int.
void TaskCellManager::showCount(const std::string& text, double have, int needed) {
  detailTipText->setText(text);
  detailTipText->object().setActive(true);
  detailNumText->setText(countOf(have, needed));
  derailProgress->object().parent()->setActive(true);
  derailProgress->fillAmount = partOf(int(std::min<double>(have, needed)), needed);
}

// Relies on begin having hidden all the cells, since only those that get an item are turned on
// again by Init.
void TaskCellManager::showRewards(const ItemCounts& rewards) {
  size_t shown = 0;
  for (const auto& [item, count] : rewards)
    if (shown < bonusCell.size())
      bonusCell[shown++]->Init(item, count);
    else
      OrlDebug::Log(str("there is no room for item ", item, " in the task's row"));
}

// --- Tasks ---

float TaskCellManager::initTask(const TaskInfo& data, TaskTargets targetList,
                                std::vector<std::string> describe, int model, std::string title) {
  HOTFIX_VALUE(this, data, targetList, describe, model, title);
  begin(model, title);
  taskId = data.taskid();
  taskStatus = data.state();
  // Needs at least one goal; TaskManager::addTask leaves out tasks that have none.
  currentComp = targetList.at(0);
  taskTypeIcon->sprite = AssetsManager::LoadTaskTypeIcon(currentComp->f_icon);
  const int needed = currentComp->f_comp_num, have = doneFor(data, *currentComp);
  totalrate = partOf(have, needed);
  if (needed > 0) showCount(describe.empty() ? "" : describe[0], have, needed);
  showRewards(rewardsOf(data.rewards()));
  // The state in this list may settle a claim sent earlier. Both buttons get the task's number, so
  // they turn grey together while it waits.
  for (const auto& button : {btnGet, btnVideo}) TaskClaim::show(*button, data);
  showButtons();
  return totalrate;
}

void TaskCellManager::showButtons() {
  // With a status outside this range the buttons stay as they are.
  if (taskStatus < progressing || taskStatus > finished) return;
  const bool exchange = taskModel == exchanges, ready = taskStatus == toreward;
  const bool open = taskStatus == progressing;
  btnGoto->setActive(false);
  btnGet->setActive(ready && !exchange);
  btnExchange->setActive(ready && exchange);
  btnGetUnable->setActive(open && !exchange);
  btnExchangeUnable->setActive(open && exchange);
  finishedTag->setActive(taskStatus == finished);
  // With canVideo off, a ready task leaves the video button as it stands; it is never hidden for
  // that reason here.
  if (!ready || exchange)
    btnVideo->setActive(false);
  else if (canVideo)
    btnVideo->setActive(true);
}

void TaskCellManager::onClickGet() {
  HOTFIX(this);
  take(false);
}

void TaskCellManager::onClickGetDouble() {
  HOTFIX(this);
  // Asked before the video starts, so that nobody watches one for a claim that is already on its
  // way.
  if (TaskClaim::waits(taskId) || !Net::mayBegin()) return;
  // The object's number goes out with the request and must come back unchanged for the reward to
  // count. It is copied along with the task, because the row may be gone by the time the video
  // ends.
  const int64_t own = object().number();
  AdManager::requestRewardAD(AdManager::AdModule::DoubleGet, own, {taskId},
                             [own, task = taskId, row = Ref<TaskCellManager>(this)](int64_t watched) {
                               if (row) return row->callback(watched);
                               if (watched != own) return;
                               // The list was made anew meanwhile, or the player has logged in again.
                               if (window()) return window()->requestReward(task, true);
                               TaskClaim::send(task, true);
                             });
}

void TaskCellManager::callback(int64_t hash) {
  HOTFIX(this, hash);
  if (hash != object().number()) return;
  OrlDebug::Log(str("===========> on reward over:", hash));
  // A claim that was lost with its line goes out again. What it brings has flown with the first one.
  if (window() && TaskClaim::waits(taskId)) return window()->requestReward(taskId, true);
  take(true);
}

// The items fly off at the tap, before the server has answered, so the checks must come first or a
// waiting claim would make them fly twice. Doubled, a count of 3 flies as 6, and at 3 times the
// icon's scale instead of 1.5.
void TaskCellManager::take(bool doubled) {
  if (!window() || TaskClaim::waits(taskId) || !Net::mayBegin()) return;
  for (const Ref<TaskCellBonus>& bonus : bonusCell)
    if (const Ref<ToastManager> toasts = ToastManager::Instance; toasts && bonus->object().active())
      toasts->createGetItem(bonus->object().worldPosition(), bonus->itemId,
                            bonus->itemNum * (doubled ? 2 : 1),
                            bonus->icon->object().scale().x * (doubled ? 3.f : 1.5f));
  window()->requestReward(taskId, doubled);
}

void TaskCellManager::OnClickSkip() {
  HOTFIX(this);
  // Only initTask sets a goal, so a row that has held nothing but exchanges ignores the tap.
  if (!currentComp) return;
  OrlDebug::Log(str("=========> check current comp:", currentComp->f_comp_jump));
  if (window()) window()->close();
  TaskJump::OnClickSkip(currentComp);
}

// --- Exchange ---

void TaskCellManager::initExchange(const ExchangeInfo& data, Row<ExchangeJsonData> row, std::string title) {
  HOTFIX(this, data, row, title);
  begin(exchanges, title);
  exchangeIndex = data.index();
  incdtime = data.incd();
  // The offer's time is in milliseconds, the clock it is compared with in seconds: 90500 becomes
  // 90.
  nextRefreshTime = data.time() / 1000;
  taskTypeIcon->sprite = {};
  if (incdtime) {
    cdNode->setActive(true);
    baseNode->setActive(false);
    return updateRefreshTime();
  }
  ItemCounts cost, gain;
  readCostWithoutFailures(row->f_cost_item, cost);
  readCostWithoutFailures(row->f_gain_item, gain);
  const std::vector<std::string> texts = split(row->F_describe, ';');
  // An offer without any cost can't be exchanged; otherwise each item of the cost must be held in
  // full.
  exchangable = !cost.empty();
  size_t number = 0;
  // Each pass overwrites the icon and the count, so the last item of the cost stays on show, while
  // exchangable gathers the answer over all of them.
  for (const auto& [item, count] : cost) {
    const double* held = InventoryManager::itemDic.get(item);
    taskTypeIcon->sprite = AssetsManager::LoadItemIcon(item);
    // An item without a text of its own gets the first one: with two texts, the third item has
    // number 2 and falls back to texts[0].
    showCount(texts[number < texts.size() ? number : 0], held ? *held : 0, count);
    exchangable = exchangable && held && *held >= count;
    ++number;
  }
  showRewards(gain);
  taskStatus = exchangable ? toreward : progressing;
  showButtons();
}

void TaskCellManager::onClickExchange() {
  HOTFIX(this);
  if (exchangable && window()) window()->requestExchange(exchangeIndex);
}

void TaskCellManager::frame(float) {
  if (incdtime) updateRefreshTime();
}

// Runs on each frame during the countdown, so renewed lets only the first run past the end ask for
// the list; begin sets it back. With exactly 0 seconds left the clock shows zero, but the request
// waits until left is negative.
void TaskCellManager::updateRefreshTime() {
  HOTFIX(this);
  const int64_t left = nextRefreshTime - Net::Connection::now();
  nextRefreshLeft->setText(clockText(std::max<int64_t>(left, 0)));
  if (left < 0 && !std::exchange(renewed, true) && window()) window()->taskDataRequest();
}
