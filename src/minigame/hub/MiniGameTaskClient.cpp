#include "minigame/hub/MiniGameTaskClient.h"

#include <deque>
#include <map>
#include <memory>
#include <variant>

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "game/SmallGame.pb.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"

MEMBERS(MiniGameTaskClient, void, sendTask, sendCost, sendEnd)

namespace {

// What a game tells, and the answers in the same order. All else that is heard shows that the line stands.
using Told = std::variant<RecoverCostReq, SmallgameEndReq, SmallgameActionReq>;
constexpr MSG::Id heard[] = {MSG::RecoverCostRes, MSG::SmallgameEndRes, MSG::SmallgameActionRes,
                             MSG::KeepAliveClientRes};

// What a player's games have told and the server hasn't answered, in the order of the play. Only the first is
// under way: from how the game stands the server sees whether it has heard of it before the line broke.
class Report {
 public:
  void add(Told told) {
    unanswered.push_back(std::move(told));
    tellFirst();
  }

  void tellFirst() {
    if (unanswered.empty() || !lineStands() || underWay()) return;
    std::visit([](const auto& request) { Net::send(request); }, unanswered.front());
    line = Net::Connection::socket();
    keptAlive = 0;
  }

  bool awaitsAnswer() const { return !unanswered.empty() && lineStands() && !refusedOnce; }

  void hear(MSG msg) {
    if (!underWay()) return;
    if (msg == heard[unanswered.front().index()]) return goOn();
    // The server answers in turn. Once it has answered a keep-alive that went out later, it has refused this.
    // It may do so for the moment, but what it refuses again holds up no later ones.
    if (msg != MSG::KeepAliveClientRes || ++keptAlive <= Net::ClientSocket::unansweredKeepAlives) return;
    if (std::exchange(refusedOnce, true)) return goOn();
    line.reset();
    tellFirst();
  }

 private:
  static bool lineStands() {
    const auto now = Net::Connection::socket();
    return now && now->isConnected() && now->loginAnswered();
  }
  bool underWay() const {
    const auto told = line.lock();
    return told && told == Net::Connection::socket();
  }

  void goOn() {
    unanswered.pop_front();
    refusedOnce = false;
    line.reset();
    tellFirst();
  }

  std::deque<Told> unanswered;
  std::weak_ptr<Net::ClientSocket> line;  // over which the first has gone
  int keptAlive = 0;                      // how often since
  bool refusedOnce = false;
};

// Of each player of this device: who comes back after another one finds his own.
Report& own() {
  static std::map<int, Report> reports;
  return reports[Tarn::UserData::userId];
}

void onDataRes(MSG msg, const Message::MessageEvent&) {
  own().hear(msg);
}

}  // namespace

void MiniGameTaskClient::initListener() {
  Tarn::MsgManager::listen(heard, &onDataRes);
  sendAgain();
}

void MiniGameTaskClient::sendTask(int activityId, TaskType taskType, int Num, int id) {
  HOTFIX(activityId, taskType, Num, id);
  SmallgameActionReq request;
  request.set_activityid(activityId);
  request.set_tasktype(taskType);
  request.set_num(Num);
  request.add_limit(id);
  own().add(request);
}

void MiniGameTaskClient::sendCost(int activityId) {
  HOTFIX(activityId);
  RecoverCostReq request;
  request.set_activityid(activityId);
  request.set_num(1);
  own().add(request);
}

void MiniGameTaskClient::sendEnd(int activityId, bool isWin, const std::string& result) {
  HOTFIX(activityId, isWin, result);
  SmallgameEndReq request;
  request.set_activityid(activityId);
  request.set_gameenddata(result);
  request.set_iswin(isWin);
  own().add(request);
}

// A stage is paid and counts once, however often the server hears of it.
void MiniGameTaskClient::sendAgain() {
  own().tellFirst();
}

bool MiniGameTaskClient::tells() {
  return own().awaitsAnswer();
}
