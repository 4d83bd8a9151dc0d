#include "minigame/hub/MiniGameTaskClient.h"

#include <optional>

#include "engine/hotfix.h"
#include "game/SmallGame.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"

MEMBERS(MiniGameTaskClient, void, sendTask, sendEnd)

namespace {

std::optional<SmallgameEndReq> untold;  // not answered yet

void heard(MSG, const Message::MessageEvent&) {
  untold.reset();
}

}  // namespace

void MiniGameTaskClient::initListener() {
  untold.reset();
  Tarn::MsgManager::RemoveListener(MSG::SmallgameEndRes, &heard);
  Tarn::MsgManager::AddListener(MSG::SmallgameEndRes, &heard);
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

void MiniGameTaskClient::sendEnd(int activityId, bool isWin, const std::string& result) {
  HOTFIX(activityId, isWin, result);
  SmallgameEndReq request;
  request.set_activityid(activityId);
  request.set_gameenddata(result);
  request.set_iswin(isWin);
  untold = request;
  Net::send(request);
}

// A stage counts once, however often its end is told.
void MiniGameTaskClient::sendAgain() {
  if (untold) Net::send(*untold);
}
