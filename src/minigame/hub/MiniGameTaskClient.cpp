#include "minigame/hub/MiniGameTaskClient.h"

#include <deque>
#include <variant>

#include "engine/hotfix.h"
#include "game/SmallGame.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"

MEMBERS(MiniGameTaskClient, void, sendTask, sendCost, sendEnd)

namespace {

constexpr MSG::Id answers[] = {MSG::RecoverCostRes, MSG::SmallgameEndRes, MSG::TipRes};

// Not answered yet, in the order of the play. Only the first is under way: from how the game stands the
// server sees whether it has heard of it before the line broke.
std::deque<std::variant<RecoverCostReq, SmallgameEndReq>> unanswered;
bool underWay = false;

void tellFirst() {
  underWay = !unanswered.empty();
  if (!underWay) return;
  std::visit([](const auto& request) { Net::send(request); }, unanswered.front());
}

template <class Request>
void tell(const Request& request) {
  unanswered.emplace_back(request);
  if (!underWay) tellFirst();
}

// A tip may say that the server has refused it: then it is told again with the next one.
void heard(MSG msg, const Message::MessageEvent&) {
  if (msg == MSG::TipRes) return void(underWay = false);
  if (unanswered.empty() || msg != answers[unanswered.front().index()]) return;
  unanswered.pop_front();
  tellFirst();
}

}  // namespace

void MiniGameTaskClient::initListener() {
  unanswered.clear();
  underWay = false;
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
  tellFirst();
}
