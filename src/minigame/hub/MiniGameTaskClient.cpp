#include "minigame/hub/MiniGameTaskClient.h"

#include <algorithm>
#include <variant>
#include <vector>

#include "engine/hotfix.h"
#include "game/SmallGame.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"

MEMBERS(MiniGameTaskClient, void, sendTask, sendCost, sendEnd)

namespace {

constexpr MSG::Id answers[] = {MSG::RecoverCostRes, MSG::SmallgameEndRes};

// Not answered yet, in the order of the play.
std::vector<std::variant<RecoverCostReq, SmallgameEndReq>> unanswered;

template <class Request>
void tell(const Request& request) {
  unanswered.emplace_back(request);
  Net::send(request);
}

void heard(MSG msg, const Message::MessageEvent&) {
  const auto one = std::ranges::find(unanswered, msg, [](const auto& told) { return answers[told.index()]; });
  if (one != unanswered.end()) unanswered.erase(one);
}

}  // namespace

void MiniGameTaskClient::initListener() {
  unanswered.clear();
  Tarn::MsgManager::listen(answers, &heard);
}

void MiniGameTaskClient::sendTask(int activityId, TaskType taskType, int Num, int id) {
  HOTFIX(activityId, taskType, Num, id);
  SmallgameActionReq request;
  request.set_activityid(activityId);
  request.set_tasktype(taskType);
  request.set_num(Num);
  request.add_limit(id);
  Net::send(request);
}

void MiniGameTaskClient::sendCost(int activityId) {
  HOTFIX(activityId);
  RecoverCostReq request;
  request.set_activityid(activityId);
  request.set_num(1);
  tell(request);
}

void MiniGameTaskClient::sendEnd(int activityId, bool isWin, const std::string& result) {
  HOTFIX(activityId, isWin, result);
  SmallgameEndReq request;
  request.set_activityid(activityId);
  request.set_gameenddata(result);
  request.set_iswin(isWin);
  tell(request);
}

// A stage is paid and counts once, however often the server hears of it.
void MiniGameTaskClient::sendAgain() {
  for (const auto& one : unanswered) std::visit([](const auto& request) { Net::send(request); }, one);
}
