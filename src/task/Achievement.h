#pragma once

#include "engine/text.h"
#include "protocol/messages.h"

// The pop-up that celebrates a task, a new level or more land.
class Achievement : public Component {
 public:
  enum AchieveType { AchieveTask, DailyTask, LevelUp, Expand };

  int achType = AchieveTask;  // what is celebrated

  // `Tip` is the task's text, or the new level.
  void show(int type, std::string Tip, std::shared_ptr<const ItemShowRes> itemChangeRes);
  void onClose();

  static void checkButton();  // the buttons that the present level has unlocked fly to their places

  static void members(Class&);

 private:
  void showReward(const ItemInfo& item);

  Bound<Text> text;
  Bound<SceneObject> rewards, reward;  // the row of cells, and the one that the others are made from
};
