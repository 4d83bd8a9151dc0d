#include "minigame/hub/MiniGameTaskClient.h"

#include "engine/hotfix.h"
#include "game/SmallGame.pb.h"
#include "net/send.h"

MEMBERS(MiniGameTaskClient, void, sendTask, sendEnd)

void MiniGameTaskClient::sendTask(int activityId, TaskType taskType, int Num, int id) {
  HOTFIX(activityId, taskType, Num, id);
  SmallgameActionReq request;
  request.set_activityid(activityId);
  request.set_tasktype(taskType);
  request.set_num(Num);
  request.add_limit(id);
  Net::send(MSG::SmallgameActionReq, request);
}

void MiniGameTaskClient::sendEnd(int activityId, bool isWin, const std::string& result) {
  HOTFIX(activityId, isWin, result);
  SmallgameEndReq request;
  request.set_activityid(activityId);
  request.set_gameenddata(result);
  request.set_iswin(isWin);
  Net::send(MSG::SmallgameEndReq, request);
}
