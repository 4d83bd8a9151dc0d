#pragma once

#include "game/Task.names.h"
#include "ui/BaseWindow.h"

class Text;

// The recommended tasks: heroes suggest what to do next. So many a day pay, and the first ones more.
class RecommendTaskManager : public BaseWindow {
 public:
  static Ref<RecommendTaskManager> instance;
  inline static int magnific = 1;  // what the first rewards of a day are multiplied with
  inline static int spineEnd = 0;  // cells that are still to appear; nothing can be left meanwhile

  int canRewardNum = 0;  // rewards that the player can still take today
  int canUseNum = 0;     // those of them that are multiplied; below 0 when there were more
  int claims() const;    // that the server hasn't told of yet

  static void initListener();

  void close();
  void taskDataRequest();
  void askAgain() override { taskDataRequest(); }
  void updateTaskList(Shared<const TaskListRes> res);
  void UpDateRedDot(Shared<const TaskListRes> res);
  void showTaskCell(int index, int count, Action callback);  // the first so many, one after the other

  void created() override;
  static void members(Class&);

 protected:
  void stands() override;
  void closed() override;

 private:
  Bound<SceneObject> content;
  Bound<Text> reward, rewardTwo;
};
