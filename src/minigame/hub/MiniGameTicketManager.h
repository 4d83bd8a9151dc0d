#pragma once

#include "game/SmallGame.names.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}

// The tasks that bring tickets: each takes goods out of the warehouse.
class MiniGameTicketManager : public ServerView {
 public:
  void Show();
  void InitListener();
  void ClearListener();
  void requestList();
  void askAgain() override { requestList(); }
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void UpdateTaskList(const SmallGameTicketTaskInfoRes& sgttiRes);
  bool UpdateTaskCell(const ShmalGameTaskInfo& taskInfo, SceneObject& content);  // whether it can be claimed
  void OnClickGet(int taskId);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  Bound<SceneObject> content, noneTip, list;
};
