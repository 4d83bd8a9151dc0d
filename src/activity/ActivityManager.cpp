/*
 * Keeps what the server tells about activities and passes it on to the features that depend on it.
 * Replies enter through onDataRes: each activity reply refreshes the records behind getActivity
 * and isActivityOpen, but it goes on to listed only if requestActivity has not noted its tag.
 * There a full list rebuilds activityDic, starts dependent features, sets the mini-game badge and
 * then runs the waiting callbacks. Node replies go to the callbacks stored for their node. All
 * this state is static, and initListener has to run before replies can arrive here.
 */
#include "activity/ActivityManager.h"

#include <algorithm>
#include <array>
#include <utility>

#include "activity/ActiveTicket.h"
#include "activity/OnLineMnanger.h"
#include "activity/WelfareManager.h"
#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/PlayerPrefsOverride.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tables/activity.h"
#include "core/tables/task.h"
#include "engine/hotfix.h"
#include "game/ActivityMsg.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"

MEMBERS(ActivityManager::Activity, void, startTime, endTime, activityId, activityName, activityPageId, IsOpen,
        updateInfo)
MEMBERS(ActivityManager, void, requestActivities, requestActivity, requestActivityNodeInfo, isActivityOpen,
        buildingThemStart, activityopen, miniGamesDic, initListener, clearListener, Clear,
        (getActivity, ActivityManager::Known(const std::string&), ActivityManager::Known(int)),
        (requestActivityNodeFunc, void(int, const std::string&), void(int, FunctionCallback)), onDataRes,
        updateActivityState, nextTurn)

namespace {

// Both listen and unlisten take this list, so a message added here is also given up by
// clearListener.
constexpr MSG::Id told[] = {MSG::ActivityInfosRes, MSG::ActivityNodeFunctionRes};

struct MiniGame {
  int activity;
  const char* code;
};
// The code is the key in miniGamesDic and in the player's saved settings alike. With a changed
// code the saved stamp is no longer found, and an opening already looked at counts as new.
constexpr std::array miniGames{MiniGame{3, "dbdg"}, MiniGame{4, "xdtx"}, MiniGame{6, "zcc"}};

// Settings of players hold it, so it stays as it is: the low half of the opening time, by 1000.
int stampOf(const ActivityInfo& info) {
  // The cast to int comes before the division, so a stamp can be negative: a low half of
  // 3000000000 becomes -1294967296 and gives -1294967. Any other order would no longer match the
  // saved stamps.
  return int(uint32_t(info.opentime())) / 1000;
}

std::string withoutBlanks(std::string text) {
  std::erase(text, ' ');
  return text;
}

}  // namespace

// --- One activity ---

void ActivityManager::Activity::updateInfo(const ActivityInfo& info) {
  HOTFIX(this, info);
  startTime = info.opentime();
  endTime = info.endtime();
  activityId = info.activityid();
  activityName = info.name();
  activityPageId = info.uiid();
}

// Closes one second before the announced end: with times of 10000 and 20000 it is open from second
// 10 through 18, and closed at 19.
bool ActivityManager::Activity::IsOpen() const {
  HOTFIX_VALUE(this);
  const int64_t now = Net::Connection::now();
  return startTime / 1000 <= now && now < endTime / 1000 - 1;
}

// --- Questions ---

ActivityManager::Known ActivityManager::getActivity(const std::string& pageId) {
  HOTFIX_VALUE(pageId);
  // updateActivityState stores its keys without blanks, so the question must be stripped in the
  // same way. A page that was never announced gives null.
  const auto* found = activityDicByUI.get(withoutBlanks(pageId));
  return found ? *found : nullptr;
}

ActivityManager::Known ActivityManager::getActivity(int id) {
  HOTFIX_VALUE(id);
  const auto* found = activityDicById.get(id);
  return found ? *found : nullptr;
}

bool ActivityManager::isActivityOpen(const std::string& pageId) {
  HOTFIX_VALUE(pageId);
  const Known activity = getActivity(pageId);
  return activity && activity->IsOpen();
}

// When the server's day ends, it tells as the end of an activity. Each game follows at a moment of its own
// within a minute, or all would ask in the same second; and a little later, for the client counts in whole
// seconds: what it asks for must have turned for the server, too.
int64_t ActivityManager::nextTurn() {
  HOTFIX_VALUE();
  constexpr int late = 2, minute = 60, day = 86400;
  // Looking from two seconds back keeps a change that has just passed in view until the delay
  // after it has run out.
  const int64_t now = Net::Connection::now() - late;
  int64_t next = now + day;
  for (const auto& [id, info] : activityDic)
    for (const int64_t time : {info->opentime() / 1000, info->endtime() / 1000})
      if (time > now) next = std::min(next, time);
  // With a clock of 1000, an end at 1500 and user 125 this gives 1500 + 2 + 5 = 1507. Without any
  // change inside the day it gives 87405, a day after the clock plus the same 5.
  return next + late + Tarn::UserData::userId % minute;
}

// --- Requests ---

void ActivityManager::requestActivities(const std::string& hash, Callback callback) {
  HOTFIX(hash, callback);
  OrlDebug::Log("==========> request activities " + hash);
  ActivityInfosReq request;
  request.set_msghash(hash);
  Net::send(request);
  // A lost connection has taken its answers with it: what waited for them must not happen later by itself.
  const auto line = Net::Connection::socket();
  if (line != askedOn.lock()) reqCallbacks.clear();
  askedOn = line;
  // The next list to arrive empties the whole queue, even if it was asked for earlier.
  if (callback) reqCallbacks.push_back(std::move(callback));
}

void ActivityManager::requestActivity(int activityId, const std::string& hash) {
  HOTFIX(activityId, hash);
  // Noted before sending, so that onDataRes doesn't take the answer for a full list and cut
  // activityDic down to one activity. The tag stays noted until Clear, so full lists must not be
  // asked for with the same one.
  singleRequests.insert(hash);
  ActivityInfosReq request;
  request.add_activityid(activityId);
  request.set_msghash(hash);
  Net::send(request);
}

void ActivityManager::requestActivityNodeInfo(int activityId, const std::string& hash) {
  HOTFIX(activityId, hash);
  ActivityNodeReq request;
  request.set_activityid(activityId);
  request.set_msghash(hash);
  Net::send(request);
}

void ActivityManager::requestActivityNodeFunc(int activityNodeId, const std::string& hash) {
  HOTFIX(activityNodeId, hash);
  ActivityNodeFunctionReq request;
  request.add_activitynodeids(activityNodeId);
  request.set_msghash(hash);
  Net::send(request);
}

void ActivityManager::requestActivityNodeFunc(int activityNodeId, FunctionCallback callback) {
  HOTFIX(activityNodeId, callback);
  constexpr int firstKey = 761000;
  // On a refusal the callback is neither stored nor called later. Each node has a key of its own:
  // node 5 asks under 761005.
  if (!mayAsk(firstKey + activityNodeId)) return;
  if (callback) activityNodeFuncCallback[activityNodeId].push_back(std::move(callback));
  requestActivityNodeFunc(activityNodeId, std::string());
}

// --- Replies ---

void ActivityManager::initListener() {
  HOTFIX();
  Tarn::MsgManager::listen(told, &onDataRes);
}

void ActivityManager::clearListener() {
  HOTFIX();
  reqCallbacks.clear();
  Tarn::MsgManager::unlisten(told, &onDataRes);
}

void ActivityManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  if (msg == MSG::ActivityInfosRes) {
    const auto list = event.as<ActivityInfosRes>();
    // Comes before the check of the tag, so that single answers refresh the records too, and the
    // callbacks run by listed find the new times.
    updateActivityState(*list);
    if (!singleRequests.contains(list->msghash())) listed(*list);
  } else if (msg == MSG::ActivityNodeFunctionRes) {
    const auto reply = event.as<ActivityNodeFunctionRes>();
    // Each queue is emptied before its callbacks run, so one that asks again waits for the next
    // reply instead of growing the list being walked.
    for (const auto& node : reply->activitynodes())
      if (auto* waiting = activityNodeFuncCallback.get(node.activitynodeid()))
        for (const auto& callback : std::exchange(*waiting, {})) guarded([&] { callback(node); });
  }
}

void ActivityManager::updateActivityState(const ActivityInfosRes& list) {
  HOTFIX(list);
  for (const ActivityInfo& info : list.infos()) {
    // A known activity keeps its record, so whoever holds a Known sees the new times. Activities
    // the reply leaves out stay as they are, for it may tell of a single one.
    auto& record = activityDicById[info.activityid()];
    if (!record) record = std::make_shared<Activity>();
    record->updateInfo(info);
    // A page shows the activity that was told last.
    if (const std::string page = withoutBlanks(info.uiid()); !page.empty()) activityDicByUI[page] = record;
  }
}

void ActivityManager::listed(const ActivityInfosRes& list) {
  activityopen = false;
  activityDic.clear();
  // showNews passes over a 0, so the stamp of a game that is gone can't keep the badge lit.
  for (const MiniGame& game : miniGames)
    if (std::ranges::none_of(list.infos(),
                             [&](const auto& info) { return info.activityid() == game.activity; }))
      miniGamesDic[game.code] = 0;
  for (const ActivityInfo& told : list.infos())
    guarded([&] {
      // The dictionaries keep this beyond the reply, hence a copy, which activityDic and
      // operationActivityDic share.
      const auto info = std::make_shared<ActivityInfo>(told);
      activityopen |= noteMiniGame(told);
      tellFeatures(told);
      noteSeason(info);
      activityDic[info->activityid()] = info;
    });
  if (!activityopen) miniGamesDic.clear();
  showNews();
  // Last, so that callbacks find the dictionaries and the badge up to date. The queue is taken out
  // first: a callback that asks again waits for the next list.
  for (const Callback& callback : std::exchange(reqCallbacks, {})) guarded(callback);
}

// The badge of mini games that have opened, once the player's level opens activities.
void ActivityManager::showNews() {
  const bool unlocked =
      Tarn::UserData::level >= UnlockJsonData::getItemData(Tarn::CommonVariable::MODEL_ID::Activity);
  // An opening time of 2000000 gives the stamp 2000. While the settings hold another number under
  // that code the badge is due; once they hold 2000, the next call here clears it.
  RedDotDataMgr::Main_Activity_isRead = !unlocked || std::ranges::none_of(miniGamesDic, [](const auto& game) {
    return game.second && PlayerPrefsOverride::GetInt(game.first) != game.second;
  });
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainActivity);
}

// Features that begin with their activity. The town is built behind this list, so that each of them may fail
// without the others.
void ActivityManager::tellFeatures(const ActivityInfo& info) {
  if (info.activitytype() == ActivityType::TICKET) guarded([&] { ActiveTicket::updateActivityInfo(info); });
  if (info.activitytype() != ActivityType::ONLINE) return;
  if (const auto main = MainButtonUi::_instance) {
    guarded([&] { main->UpdateWelfare(); });
    guarded([&] { main->InitActiveTicket(); });
  }
  const Ref<WelfareManager>& welfare = WelfareManager::instance;
  if (!welfare) return;
  guarded([&] { welfare->onLineMnager->RequestOnLineBase(); });
  guarded([&] { welfare->InitPanelStates(); });
}

bool ActivityManager::noteMiniGame(const ActivityInfo& info) {
  const auto game = std::ranges::find(miniGames, info.activityid(), &MiniGame::activity);
  if (game == miniGames.end()) return false;
  const int stamp = stampOf(info);
  if (PlayerPrefsOverride::GetInt(game->code) != stamp) miniGamesDic[game->code] = stamp;
  // True even for an opening already looked at, since activityopen tells that a game is listed,
  // not that it is new.
  return true;
}

void ActivityManager::noteSeason(const Shared<const ActivityInfo>& info) {
  constexpr int season = 7;
  const auto row = ActivityJsonData::getItemData(info->activityid());
  if (!row || row->f_model_id != season) return;
  operationActivityDic[info->activityid()] = info;
  // A season in PREPARE is recorded above but doesn't set the mark. Nothing here takes the mark
  // back when a season is over.
  if (info->activitystate() == ActivityState::OPEN) buildingThemStart = 1;
}

void ActivityManager::Clear() {
  // Drops only what waits for replies; the activities already known stay.
  HOTFIX();
  reqCallbacks.clear();
  singleRequests.clear();
  activityNodeFuncCallback.clear();
}
