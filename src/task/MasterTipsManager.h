#pragma once

#include <vector>

#include "engine/component.h"
#include "game/Task.names.h"

class MasterTipCell;

// The bubble beside the mayor's button on the main screen. A tap leads to what is to be done for him, or
// takes his reward.
class MasterTipsManager : public Component {
 public:
  static Ref<MasterTipsManager> current();  // the main menu's

  int masterTaskState = -1;

  void Init(Shared<const TaskListRes> list);
  void Init(Shared<const TaskSingleRes> changed);
  void UpdateTaskContent(const TaskInfo& task);
  void UpdateItemList(const TaskInfo& task);
  void onClickGet();

  static void members(Class&);

 private:
  Ref<SceneObject> btnMaster;  // rewards fly from here
  Bound<MasterTipCell> masterTipCell;
  Bound<SceneObject> masterTipsBoard;
  std::vector<std::pair<int, int>> itemList;  // what the task gives
};
