#pragma once

#include "game/Task.names.h"
#include "ui/BaseWindow.h"

class Text;

// The window with the mayor's task, which is the main line of the game: one task after the other.
class MasterStrokeManager : public BaseWindow {
 public:
  static Ref<MasterStrokeManager> instance;
  int masterTaskId = -1, masterTaskState = -1;

  void Close();

  void RequestTaskList();
  void askAgain() override { RequestTaskList(); }
  void updateTaskList(Shared<const TaskListRes> list);
  void onClickGet();
  bool requestReward();  // false when it has just been asked for

  void created() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;

 private:
  Bound<SceneObject> content, rewardContent, btnGet, btnUnOver;
  Bound<Text> taskTxt;  // a hint for the game
};
