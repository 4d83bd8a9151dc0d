#pragma once

#include "core/orderedMap.h"
#include "game/ActivityMsg.names.h"
#include "game/SmallGame.names.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}
class Text;

// What there is to do in a group of the snow season: tasks for the day and for the whole season and, where
// food is the matter, a mini game.
class SnowSeasonActivityGroup : public ServerView {
 public:
  enum GroupType : int { eating, living, playing };
  static const std::string dailyTaskUiId, termTaskUiId, gameUiId;

  std::string currentPage;
  int gameActivityId = -1, gameActivityStage = -1;
  int gameActivityVitNum = 0, gameActivityMaxVitNum = 0;
  int64_t gameActivityVitNextTime = 0;  // server seconds
  int type = eating;
  int activityNodeInfoId = -1;  // whose tasks are shown
  int group = -1;               // its node; below 0 without one
  bool initover = false;

  void show(int type, Shared<const ActivityNodeInfo> info);
  void hide();
  void askAgain() override;
  void onClickUpdateTaskInfo(int tasktype);
  void onClickIntoGame();
  void updateTaskList(const ActivityNodeFunctionInfo& info);
  void updateSmallGameInfo(const SmallgameBaseRes& base);
  void requestSmallGameInfo(int activityId);
  void requestGameData();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  void frame(float) override;
  static void members(Class&);

 private:
  std::string tag() const;
  void showTabs(bool daily);
  void askForTasks();
  void renewTasks();
  void updateNode(const ActivityNodeInfo& node);
  void updateFunctions(const ActivityNodeFunctionRes& reply);

  Bound<SceneObject> taskContent, btnDaily, btnTerm;
  Ref<Text> nowStage, vitText;  // only where there is a game
  int gameNode = 0;
  int listed = -1;  // the node whose tasks stand in the list
  OrderedMap<std::string, Shared<const ActivityNodeInfo>> subInfos;
};
