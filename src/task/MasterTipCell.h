#pragma once

#include "core/tables/task.h"
#include "engine/component.h"
#include "game/Task.names.h"

class Text;

// What the bubble beside the mayor's button says: the next thing to do for him, or that he waits.
class MasterTipCell : public Component {
 public:
  static constexpr int pointerupID = 324154000;  // for taps that come too soon after each other

  Bound<Text> detailTipText;

  void initTask(const TaskInfo& task, Row<TaskCompJsonData> goal, std::string description,
                const TaskCount& count);
  void initTaskOver(const TaskInfo& task, Row<TaskCompJsonData> goal);
  void OnClick();

  static void members(Class&);

 private:
  void show(Row<TaskCompJsonData> goal, bool done);

  bool canReceive = false;
  Row<TaskCompJsonData> currentComp;
  Bound<SceneObject> Over;
};
