#pragma once

#include <vector>

#include "core/tables/task.h"
#include "engine/object.h"
#include "game/Task.names.h"

class Image;
class Text;

// A task of the fisher's day.
class FishingTaskItem : public Component {
 public:
  void Init(const TaskInfo& task);
  void OnClickGet();
  void OnClickToFinish();

  // How far a task is, by its first goal, which is the answer; none when the task has no such goal.
  static Row<TaskCompJsonData> showProgress(const TaskInfo& task, Text& tip, Text& number, Image& bar);
  static void members(Class&);

 private:
  Bound<Text> taskTip, progressNum;
  Bound<Image> progressImg;
  Bound<SceneObject> btnToFinish, btnGet, finishTag, bonusContent;
  std::vector<Ref<SceneObject>> bonusNodes;  // the rewards that are shown
  std::vector<int> bonusId, bonusNum;
  Row<TaskCompJsonData> taskComp;
  int taskId = 0;
};
