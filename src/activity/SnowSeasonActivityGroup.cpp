#include "activity/SnowSeasonActivityGroup.h"

#include <utility>

#include "activity/ActivityManager.h"
#include "activity/SnowSeasonTaskCell.h"
#include "activity/snowNodes.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/SmallGame.pb.h"
#include "game/Task.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "ui/fillCells.h"

MEMBERS(SnowSeasonActivityGroup, ServerView, currentPage, gameActivityId, gameActivityStage,
        gameActivityVitNum, gameActivityMaxVitNum, gameActivityVitNextTime, type, activityNodeInfoId,
        initover, show, hide, onClickUpdateTaskInfo, onClickIntoGame, updateTaskList, updateSmallGameInfo,
        requestSmallGameInfo, requestGameData, taskContent, btnDaily, btnTerm, nowStage, vitText, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

const std::string SnowSeasonActivityGroup::dailyTaskUiId = "task_daily";
const std::string SnowSeasonActivityGroup::termTaskUiId = "task_term";
const std::string SnowSeasonActivityGroup::gameUiId = "game";

namespace {

constexpr MSG::Id heard[] = {MSG::ActivityNodeRes, MSG::ActivityNodeFunctionRes, MSG::RecoverCostRes,
                             MSG::SmallgameBaseRes, MSG::TaskGetRewardRes};

}  // namespace

std::string SnowSeasonActivityGroup::tag() const {
  return str(object().number());
}

void SnowSeasonActivityGroup::created() {
  MsgManager::listen(heard, this);
}

void SnowSeasonActivityGroup::destroyed() {
  MsgManager::unlisten(heard, this);
}

void SnowSeasonActivityGroup::show(int type, Shared<const ActivityNodeInfo> info) {
  HOTFIX(this, type, info);
  initover = false;
  object().setActive(true);
  currentPage.clear();
  if (nowStage) nowStage->setText("--");
  if (vitText) vitText->setText("-/-");
  this->type = type;
  showTabs(true);
  endCells(*taskContent, 0);
  listed = -1;
  group = info ? info->id() : -1;
  gameNode = 0;
  if (!info) return;
  activityNodeInfoId = group;
  for (const auto& child : info->childactivitys())
    if (type == eating && child.uiid() == gameUiId) gameNode = child.id();
  askAgain();
}

void SnowSeasonActivityGroup::askAgain() {
  if (group < 0) return;
  ActivityManager::requestActivityNodeInfo(group, tag());
  if (gameNode) ActivityManager::requestActivityNodeFunc(gameNode, tag());
}

void SnowSeasonActivityGroup::hide() {
  HOTFIX(this);
  object().setActive(false);
}

void SnowSeasonActivityGroup::showTabs(bool daily) {
  enum Look { chosen, normal };
  btnDaily->child(chosen).setActive(daily);
  btnDaily->child(normal).setActive(!daily);
  btnTerm->child(chosen).setActive(!daily);
  btnTerm->child(normal).setActive(daily);
}

void SnowSeasonActivityGroup::onClickUpdateTaskInfo(int tasktype) {
  HOTFIX(this, tasktype);
  if (tasktype != 0 && tasktype != 1) return;
  const std::string& page = tasktype ? termTaskUiId : dailyTaskUiId;
  OrlDebug::Log(page + " " + currentPage);
  if (page == currentPage) return;
  currentPage = page;
  showTabs(!tasktype);
  askForTasks();
}

void SnowSeasonActivityGroup::askForTasks() {
  const auto* node = subInfos.get(currentPage);
  if (!node || !(*node)->actions_size()) return;
  activityNodeInfoId = (*node)->id();
  ActivityManager::requestActivityNodeFunc(activityNodeInfoId, tag());
}

// --- Replies ---

void SnowSeasonActivityGroup::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::ActivityNodeRes) {
    const auto reply = messageEvent.as<ActivityNodeRes>();
    // Another group may have been chosen since.
    if (reply->msghash() == tag() && reply->activity().id() == group) updateNode(reply->activity());
  } else if (msg == MSG::ActivityNodeFunctionRes) {
    const auto reply = messageEvent.as<ActivityNodeFunctionRes>();
    if (reply->msghash() == tag()) updateFunctions(*reply);
  } else if (msg == MSG::TaskGetRewardRes) {
    renewTasks();
  } else if (msg == MSG::RecoverCostRes) {
  } else {
    const auto base = messageEvent.as<SmallgameBaseRes>();
    if (type != eating || base->activityid() != gameActivityId) return;
    updateSmallGameInfo(*base);
    renewTasks();  // some are done in the game
  }
}

void SnowSeasonActivityGroup::renewTasks() {
  if (object().active() && initover) ActivityManager::requestActivityNodeFunc(activityNodeInfoId, tag());
}

void SnowSeasonActivityGroup::updateNode(const ActivityNodeInfo& node) {
  subInfos.clear();
  subInfos = childrenByPage(node);
  currentPage.empty() ? onClickUpdateTaskInfo(0) : askForTasks();
}

void SnowSeasonActivityGroup::updateFunctions(const ActivityNodeFunctionRes& reply) {
  for (const ActivityNodeFunctionInfo& info : reply.activitynodes()) {
    if (info.activitynodeid() == activityNodeInfoId) updateTaskList(info);
    if (type == eating && info.has_smallgamebase()) updateSmallGameInfo(info.smallgamebase());
  }
  initover = true;
}

void SnowSeasonActivityGroup::updateTaskList(const ActivityNodeFunctionInfo& info) {
  HOTFIX(this, info);
  fillCells(*taskContent, info.tasklist().tasks(), [](SceneObject& cell, const TaskInfo& task) {
    cell.get<SnowSeasonTaskCell>()->updateInfo(task);
  });
  const int before = std::exchange(listed, int(info.activitynodeid()));
  if (ScrollView* view = taskContent->inParents<ScrollView>(); view && listed != before) view->toStart();
}

// --- The mini game ---

void SnowSeasonActivityGroup::updateSmallGameInfo(const SmallgameBaseRes& base) {
  HOTFIX(this, base);
  const RecoverInfo& vitality = base.recoverinfo();
  gameActivityId = base.activityid();
  gameActivityStage = base.stage();
  gameActivityVitNum = vitality.numnow();
  gameActivityMaxVitNum = vitality.nummax();
  gameActivityVitNextTime = vitality.recovertime() / 1000;
  if (nowStage) nowStage->setText(str(gameActivityStage));
  if (vitText) vitText->setText(str(gameActivityVitNum, "/", gameActivityMaxVitNum));
}

void SnowSeasonActivityGroup::frame(float) {
  if (type == eating && initover && gameActivityVitNum < gameActivityMaxVitNum &&
      Net::Connection::now() > gameActivityVitNextTime)
    requestGameData();
}

void SnowSeasonActivityGroup::requestSmallGameInfo(int activityId) {
  HOTFIX(this, activityId);
  SmallgameBaseReq request;
  request.set_activityid(activityId);
  Net::send(request);
}

void SnowSeasonActivityGroup::requestGameData() {
  HOTFIX(this);
  constexpr int lock = 12510000;
  if (!mayAsk(lock, 3)) return;
  OrlDebug::Log("requestGameData==============");
  requestSmallGameInfo(gameActivityId);
}

void SnowSeasonActivityGroup::onClickIntoGame() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->OpenMiniGamesEntry();
}
