#pragma once

#include <map>
#include <vector>

#include "engine/sprite.h"
#include "game/ActivityMsg.names.h"
#include "game/Exchange.names.h"
#include "game/Task.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class Image;
class Text;

// The window with the daily tasks, the achievements and what the neighbours exchange. It also hands the
// replies about tasks to the other windows that show some.
class TaskManager : public BaseWindow {
 public:
  static Ref<TaskManager> taskInstance;                       // the one that opened last
  enum taskType : int { main = 0, daily = 1, exchange = 2 };  // tabs; the first has the achievements

  int menutype = daily;
  int getModelId() const { return modelId; }

  void onClickMenu(int type);
  void onClickHelp();
  void onClickClose();
  void onClickAchieveMentClose();
  void close();  // whichever of the two windows it is

  void taskDataRequest();
  void askAgain() override;
  void requestReward(int taskId, bool doubleGet);
  void requestExchange(int exchangeId);
  void updateTaskList(Shared<const TaskListRes> res);
  void updateExchangeList(Shared<const ExchangeListRes> res);

  // --- The bar of the daily score, in TaskManager.score.cpp ---
  void RequestScoreInfo();
  void updateScoreInfo(Shared<const ScoreInfoRes> res);

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);

  void created() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void stands() override;

 private:
  bool isOpenTo(int tab) const;
  void updateMenuState();  // and asks for the score, where it has a bar
  void showTab();
  void clearList();
  void addTask(const TaskInfo& task, int module);
  void sortTasks();
  static void rewarded(int module);

  int modelId = 0;    // the module of the shown list
  Net::Awaited list;  // is on its way
  std::map<int, Net::Awaited> exchanges;

  Bound<SceneObject> taskContent, taskCellPrefab;
  std::vector<Ref<Image>> secTag;  // the tabs, if there are any, and their texts
  std::vector<Ref<Text>> btnTip;
  Sprite secBoard, unsecBoard;

  Ref<SceneObject> bonusProcNode, bonusContent, reward;  // the bar stands over the daily tasks alone
  Ref<Image> scoreProgress;
  std::vector<float> stepList;  // how full each part of it is
};
