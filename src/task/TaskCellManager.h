#pragma once

#include <vector>

#include "core/tables/shop.h"
#include "engine/component.h"
#include "game/Exchange.names.h"
#include "game/Task.names.h"
#include "task/taskGoals.h"

class Image;
class TaskCellBonus;
class Text;

// A row of the task window: a task with its progress and rewards, or what a neighbour offers to exchange.
class TaskCellManager : public Component {
 public:
  inline static bool canVideo = false;  // shows the button for the double reward wherever it may be hidden

  float initTask(const TaskInfo& data, TaskTargets targetList, std::vector<std::string> describe, int model,
                 std::string title);  // answers how much of it is done
  void initExchange(const ExchangeInfo& data, Row<ExchangeJsonData> row, std::string title);

  int TaskStatus() const { return taskStatus; }
  float TotalRate() const { return totalrate; }

  void onClickGet();
  void onClickGetDouble();  // after a video
  void callback(int64_t hash);
  void onClickExchange();
  void OnClickSkip();  // to where the task is done

  void frame(float) override;
  static void members(Class&);

 private:
  void begin(int model, const std::string& title);
  void showCount(const std::string& text, double have, int needed);
  void showRewards(const ItemCounts& rewards);
  void showButtons();
  void updateRefreshTime();
  void take(bool doubled);

  int taskModel = 0, taskStatus = 0, taskId = 0;
  float totalrate = 0;
  Row<TaskCompJsonData> currentComp;  // the first goal, which is the one shown
  int exchangeIndex = 0;
  bool exchangable = false;
  bool incdtime = false;        // the offer comes again
  bool renewed = false;         // and the list was asked for
  int64_t nextRefreshTime = 0;  // then, in server seconds

  Bound<Text> taskTitleText, detailTipText, detailNumText, nextRefreshLeft;
  Bound<Image> derailProgress, taskTypeIcon;
  std::vector<Ref<TaskCellBonus>> bonusCell;
  Bound<SceneObject> btnGoto, btnGet, btnVideo, btnExchange, btnGetUnable, btnExchangeUnable, finishedTag;
  Bound<SceneObject> baseNode, cdNode;
};
