#include "minigame/hub/MiniGameTaskClient.h"

#include <algorithm>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <variant>

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "game/SmallGame.pb.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "protocol/idOf.h"

MEMBERS(MiniGameTaskClient, void, sendTask, sendCost, sendEnd)

namespace {

// Something that a game has told the server.
struct Told {
  std::variant<RecoverCostReq, SmallgameEndReq, SmallgameActionReq> request;
  int number = 0;                         // once it has gone out
  std::weak_ptr<Net::ClientSocket> line;  // over which it did so last
  int keepAlive = 0;                      // and behind which keep-alive
  int refusals = 0;

  bool isOver() const {
    constexpr int most = 2;  // it may have been for the moment
    return refusals == most || (number && !Net::ClientSocket::awaitsAnswer(number));
  }

  void tell(const std::shared_ptr<Net::ClientSocket>& now) {
    if (line.lock() == now) {
      if (now->answeredKeepAlives() <= keepAlive) return;  // it is under way
      ++refusals;
    }
    if (isOver()) return;
    line = now;
    keepAlive = now->keepAlives();
    if (number) return now->sendAgain(number);
    number = std::visit([&](const auto& one) { return now->sendNumbered(idOf(one), one); }, request);
  }
};

// What a player's games have told and the server hasn't answered, in the order of the play. All of it is told
// at once, and again over a new line, or when the server has refused it. By the numbers the server knows what
// has counted.
class Report {
 public:
  void add(Told told) {
    unanswered.push_back(std::move(told));
    tell();
  }

  void tellOver(const std::shared_ptr<Net::ClientSocket>& now) {
    if (now && now->loginAnswered()) line = now;
    tell();
  }

  void tell() {
    const auto now = line.lock();
    if (now && now->isConnected())
      for (Told& one : unanswered) one.tell(now);
    std::erase_if(unanswered, std::mem_fn(&Told::isOver));
  }

  int costs(int activity) const {
    return int(std::ranges::count_if(unanswered, [=](const Told& one) {
      const auto* cost = std::get_if<RecoverCostReq>(&one.request);
      return cost && cost->activityid() == activity && !one.isOver();
    }));
  }

 private:
  std::list<Told> unanswered;             // a script may tell more while one of it goes out
  std::weak_ptr<Net::ClientSocket> line;  // over which the server knows this player
};

// Of each player of this device: who comes back after another one finds his own.
Report& own() {
  static std::map<int, Report> reports;
  return reports[Tarn::UserData::userId];
}

void onDataRes(MSG, const Message::MessageEvent&) {
  own().tell();
}

}  // namespace

void MiniGameTaskClient::initListener() {
  Tarn::MsgManager::AddListener(MSG::KeepAliveClientRes, &onDataRes);
  sendAgain();
}

void MiniGameTaskClient::sendTask(int activityId, TaskType taskType, int Num, int id) {
  HOTFIX(activityId, taskType, Num, id);
  SmallgameActionReq request;
  request.set_activityid(activityId);
  request.set_tasktype(taskType);
  request.set_num(Num);
  request.add_limit(id);
  own().add({request});
}

void MiniGameTaskClient::sendCost(int activityId) {
  HOTFIX(activityId);
  RecoverCostReq request;
  request.set_activityid(activityId);
  request.set_num(1);
  own().add({request});
}

void MiniGameTaskClient::sendEnd(int activityId, bool isWin, const std::string& result) {
  HOTFIX(activityId, isWin, result);
  SmallgameEndReq request;
  request.set_activityid(activityId);
  request.set_gameenddata(result);
  request.set_iswin(isWin);
  own().add({request});
}

void MiniGameTaskClient::sendAgain() {
  own().tellOver(Net::Connection::socket());
}

int MiniGameTaskClient::untoldCosts(int activityId) {
  return own().costs(activityId);
}
