/*
 * Runs the task window and passes on what the server says of tasks, to it and to the other windows
 * that show some. A tab sets menutype and modelId, taskDataRequest asks for its list, and
 * onDataRes hands the answer to updateTaskList or updateExchangeList, which build the rows anew.
 * The member list remembers that a request is out, which tells a late answer to an older one from
 * a list that comes unasked. Once a reward has been paid, the active window asks for its list
 * again.
 */
#include "task/TaskManager.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tables/shop.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "engine/utf.h"
#include "game/ActivityMsg.pb.h"
#include "game/Exchange.pb.h"
#include "game/Task.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/Guide.h"
#include "task/MasterStrokeManager.h"
#include "task/MasterTipsManager.h"
#include "task/RecommendTaskManager.h"
#include "task/TaskCellManager.h"
#include "task/TaskClaim.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"

MEMBERS(TaskManager, BaseWindow, taskInstance, menutype, getModelId, onClickMenu, onClickHelp, onClickClose,
        onClickAchieveMentClose, close, taskDataRequest, requestReward, requestExchange, updateTaskList,
        updateExchangeList, RequestScoreInfo, updateScoreInfo, initListener, clearListener, modelId,
        taskContent, taskCellPrefab, secTag, btnTip, secBoard, unsecBoard, bonusProcNode, bonusContent,
        reward, scoreProgress, stepList, onDataRes, updateMenuState)

using MODEL_ID = Tarn::Ids::MODEL_ID;
using Tarn::MsgManager;

Ref<TaskManager> TaskManager::taskInstance;

namespace {

constexpr int dailyGuide = Tarn::Ids::GUIDE_ENTRY::DAILYTASK_GUIDE;
// The tab's number is the index, so the order must stay that of main, daily and exchange.
constexpr int moduleOf[] = {MODEL_ID::taskInitial, MODEL_ID::taskDaily, MODEL_ID::taskLoop};  // by tab

constexpr MSG::Id heard[] = {MSG::TaskListRes,     MSG::TaskGetRewardRes, MSG::ExchangeListRes,
                             MSG::ExchangeGainRes, MSG::ScoreInfoRes,     MSG::ScoreRewardRes,
                             MSG::TaskSingleRes};

// Titles stand in two lines, two characters in the first one.
std::string inTwoLines(const std::string& title) {
  // Counts characters and not bytes, or the cut could fall inside one: a title of four characters
  // with three bytes each is split at byte 6.
  if (Utf::length(title) <= 2) return title;
  const size_t second = Utf::byteOf(title, 2);
  return title.substr(0, second) + "\n" + title.substr(second);
}

}  // namespace

// --- Opening and closing ---

void TaskManager::created() {
  if (!taskInstance) taskInstance = this;
}

bool TaskManager::opens(Ref<UBuilding>) {
  // The achievements have a window of their own made from this class, so the one opened last takes
  // over the server's answers.
  taskInstance = this;
  // A request left waiting from an earlier opening would otherwise keep onClickMenu from changing
  // tabs.
  list.answered();
  menutype = type == WindowType::AchievementTask ? main : daily;
  if (!isOpenTo(menutype)) return false;
  showTab();
  return true;
}

void TaskManager::stands() {
  if (menutype == daily) Guide::explain(dailyGuide);
}

void TaskManager::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeTask();
}

void TaskManager::onClickAchieveMentClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeAchievementTask();
}

void TaskManager::close() {
  HOTFIX(this);
  type == WindowType::AchievementTask ? onClickAchieveMentClose() : onClickClose();
}

void TaskManager::onClickHelp() {
  HOTFIX(this);
  showHelp(Tarn::Ids::TipType::helpDailyTask);
}

// --- Tabs ---

// Else a toast says why not; only the exchange keeps still.
bool TaskManager::isOpenTo(int tab) const {
  // A module that has no row in the unlock table counts as closed, not as open from the start.
  const int* level = UnlockJsonData::dataDic.get(moduleOf[tab]);
  if (!level) return ToastManager::tip(Tip::notOpen), false;
  if (Tarn::UserData::level >= *level) return true;
  const auto tip = TipJsonData::getItemData(Tip::levelOpens);
  if (tab != exchange) ToastManager::tip(str(tab == main ? "成就" : "每日活跃", *level, tip->F_des));
  return false;
}

void TaskManager::onClickMenu(int type) {
  HOTFIX(this, type);
  // The tab stays while a list is awaited, so that the answer still finds the tab it was asked
  // for.
  if (list.waits()) return ToastManager::tip(Tip::requesting);
  if (type == menutype || type < main || type > exchange) return;
  if (!isOpenTo(type)) return;
  // Set only after the level has been checked, so a refused tab leaves the window as it was.
  menutype = type;
  // Has to come before the request, which reads the modelId that showTab sets.
  updateMenuState();
  taskDataRequest();
}

void TaskManager::updateMenuState() {
  HOTFIX(this);
  showTab();
  if (menutype == daily) RequestScoreInfo();
}

void TaskManager::showTab() {
  constexpr Color chosen{0.8f, 0.165f, 0.098f}, others{0.604f, 0.404f, 0.243f};
  modelId = moduleOf[menutype];
  // Goes by the number of tabs the window really has, which may be fewer than moduleOf lists.
  // btnTip must have at least as many entries as secTag.
  for (int tab = 0; tab < int(secTag.size()); ++tab) {
    secTag[size_t(tab)]->sprite = tab == menutype ? secBoard : unsecBoard;
    btnTip[size_t(tab)]->color = tab == menutype ? chosen : others;
  }
  if (bonusProcNode) bonusProcNode->setActive(false);  // until the score has come
}

// --- Lists ---

void TaskManager::taskDataRequest() {
  HOTFIX(this);
  if (!object().active()) return;
  OrlDebug::Log(str("===========> check task data request:", menutype));
  TaskListReq request;
  if (menutype != exchange) request.set_moduleid(modelId);  // without one, the exchange is meant
  list.answered();                                          // only the newest counts
  list.send(request);
}

// The daily tab shows the score along with its tasks, so both are fetched.
void TaskManager::askAgain() {
  if (menutype == daily) RequestScoreInfo();
  taskDataRequest();
}

// Exchanges that still wait are kept by an offer's index, which belongs to the old list, so they
// are forgotten together with its rows. The view goes back to the start, as its old position means
// nothing for the new rows.
void TaskManager::clearList() {
  list.answered();
  exchanges.clear();
  taskContent->destroyChildren();
  if (ScrollView* view = taskContent->inParents<ScrollView>()) view->toStart();
}

void TaskManager::updateTaskList(Shared<const TaskListRes> res) {
  HOTFIX(this, res);
  const auto tab = std::ranges::find(moduleOf, res->moduleid());
  if (tab == std::end(moduleOf)) return;  // another feature's
  // While a request is out, a list for another tab is dropped. When none is, the window follows
  // the list to its tab: taskDaily stands at position 1 in moduleOf, so menutype becomes 1 and the
  // tabs are drawn again before the rows are made.
  if (res->moduleid() != modelId) {
    if (list.waits()) return;  // it was asked for before
    menutype = int(tab - moduleOf);
    updateMenuState();
  }
  clearList();
  for (const TaskInfo& task : res->tasks()) guarded([&] { addTask(task, res->moduleid()); });
  sortTasks();
}

void TaskManager::addTask(const TaskInfo& task, int module) {
  const auto row = TaskBaseJsonData::getItemData(task.taskid());
  TaskGoals goals = goalsOf(task.taskid());
  // A task without a row in the table or without goals is left out, since the title comes from the
  // one and initTask needs the first of the others.
  if (!row || goals.targets.empty()) return;
  copy(*taskCellPrefab, &*taskContent)
      .get<TaskCellManager>()
      ->initTask(task, std::move(goals.targets), std::move(goals.describe), module, inTwoLines(row->F_title));
}

// What can be claimed comes first, then what is nearly done.
void TaskManager::sortTasks() {
  constexpr const char* first = "GUIDE_task_1_task_main_cell";
  std::vector<TaskCellManager*> cells = taskContent->inChildren<TaskCellManager>();
  // Pairs compare the status first and then the negated rate, so of two tasks in progress with 0.8
  // and 0.5 done, -0.8 sorts before -0.5. A claimable task gets 0 in place of its own status.
  // Where both parts are equal, the stable sort keeps the order the cells had.
  const auto place = [](const TaskCellManager* cell) {
    const int status = cell->TaskStatus();
    return std::pair(status == toreward ? 0 : status, -cell->TotalRate());
  };
  std::ranges::stable_sort(cells, {}, place);
  for (TaskCellManager* cell : cells) cell->object().toFront();
  // The rows are made anew for each list, so the tag has to be given again every time.
  if (!cells.empty()) cells[0]->object().setTag(first);
}

void TaskManager::updateExchangeList(Shared<const ExchangeListRes> res) {
  HOTFIX(this, res);
  // An exchange list names no module, so the tab itself is compared; apart from that the rule is
  // the one in updateTaskList.
  if (menutype != exchange) {
    if (list.waits()) return;
    menutype = exchange;
    updateMenuState();
  }
  clearList();
  // Offers without a row in the table are left out. The others keep the server's order, as they
  // aren't sorted like tasks.
  for (const ExchangeInfo& offer : res->infos())
    if (const auto row = ExchangeJsonData::getItemData(offer.exchangemodelid()))
      copy(*taskCellPrefab, &*taskContent)
          .get<TaskCellManager>()
          ->initExchange(offer, row, inTwoLines(row->F_title));
}

// --- Rewards ---

void TaskManager::requestReward(int taskId, bool doubleGet) {
  HOTFIX(this, taskId, doubleGet);
  // The guide moves on when the claim has gone out, without waiting for the server to pay.
  if (TaskClaim::send(taskId, doubleGet)) Guide::did(Act::ClaimedTask);
}

void TaskManager::requestExchange(int exchangeId) {
  HOTFIX(this, exchangeId);
  ExchangeGainReq request;
  request.set_index(exchangeId);
  // Each offer has its own entry, so one that waits doesn't stand in the way of another. The
  // inventory is told to await a reward only if the request has really gone out.
  if (!exchanges[exchangeId].send(request)) return;
  InventoryManager::sellOperateId = InventoryManager::awaitsReward;
}

// The list that a reward came from has changed.
void TaskManager::rewarded(int module) {
  // Takes back the mark that requestExchange or TaskClaim::send has set.
  InventoryManager::sellOperateId = -1;
  if (module == MODEL_ID::taskDaily && MainButtonUi::_instance)
    MainButtonUi::_instance->InitActiveTicket();  // the pass may have risen, and its badge tells so
  // Two modules have displays of their own. All others belong to the task window, exchanges too,
  // for which onDataRes passes taskLoop; that window is refreshed, with a sound, only while it is
  // active.
  if (module == MODEL_ID::taskLine) {
    if (MasterStrokeManager::instance) MasterStrokeManager::instance->RequestTaskList();
  } else if (module == MODEL_ID::recommendTask) {
    if (MainButtonUi::_instance) MainButtonUi::_instance->CheckRedDotCommTask();
  } else if (taskInstance && taskInstance->object().active()) {
    taskInstance->askAgain();
    MusicManager::play(Sound::taskDone);
  }
}

// --- What the server says of tasks, for all windows that show some ---

void TaskManager::initListener() {
  HOTFIX();
  // clearListener must name the same messages and the same handler, so both use heard.
  MsgManager::listen(heard, &onDataRes);
}

void TaskManager::clearListener() {
  HOTFIX();
  MsgManager::unlisten(heard, &onDataRes);
}

void TaskManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  // May be null, so each use below checks it.
  const Ref<MasterTipsManager> tip = MasterTipsManager::current();
  switch (msg) {
    case MSG::TaskListRes: {
      const auto list = event.as<TaskListRes>();
      if (list->moduleid() == MODEL_ID::taskLine) {
        // An empty list of this module is ignored, and the windows keep what they show.
        if (list->tasks().empty()) return;
        if (MasterStrokeManager::instance) MasterStrokeManager::instance->updateTaskList(list);
        if (tip) tip->Init(list);
      } else if (list->moduleid() == MODEL_ID::recommendTask) {
        if (RecommendTaskManager::instance) RecommendTaskManager::instance->updateTaskList(list);
      } else if (taskInstance) {
        taskInstance->updateTaskList(list);
      }
      return;
    }
    case MSG::TaskSingleRes: {
      const auto changed = event.as<TaskSingleRes>();
      // A single changed task is of use to the tips alone; lists that are open wait for their own
      // answer.
      if (changed->moduleid() == MODEL_ID::taskLine && tip) tip->Init(changed);
      return;
    }
    case MSG::TaskGetRewardRes:
      return rewarded(event.as<TaskGetRewardRes>()->moduleid());
    case MSG::ExchangeGainRes:
      return rewarded(MODEL_ID::taskLoop);
    case MSG::ExchangeListRes:
      if (taskInstance) taskInstance->updateExchangeList(event.as<ExchangeListRes>());
      return;
    case MSG::ScoreInfoRes:
      if (taskInstance) taskInstance->updateScoreInfo(event.as<ScoreInfoRes>());
      return;
    case MSG::ScoreRewardRes: {
      constexpr int dailyScore = 5;
      const auto result = event.as<ScoreRewardRes>();
      // Other activities answer with this message too. For the daily score the steps aren't
      // changed from the answer but fetched again.
      if (result->activityid() == dailyScore && taskInstance) taskInstance->RequestScoreInfo();
      return;
    }
  }
}
