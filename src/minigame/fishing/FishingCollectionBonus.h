#pragma once

#include "game/Task.names.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}
class Image;
class Text;

// What the fisher is paid for: the next step of the collection, and the tasks of the day.
class FishingCollectionBonus : public ServerView {
 public:
  void Show();
  void Hide();
  void RequestTaskList(int moduleId);
  void askAgain() override;
  void UpdateTaskList(Shared<const TaskListRes> tlRes);
  void UpdateAchieveTask(Shared<const TaskInfo> task);  // none when there is none left
  void OnClickGet();
  void OnClickToFinish();

  void InitListener();
  void ClearListener();
  void OnDataRes(MSG msg, const Message::MessageEvent& event);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  Bound<Image> bonusIcon, progressImg;
  Bound<Text> bonusName, progressNum, progressTip;
  Bound<SceneObject> progressNode, btnGet, btnToFinish, achieveNoneTip;
  Bound<SceneObject> taskContent, taskItemPrefab, taskListNoneTip;
  int currentTaskId = 0;
};
