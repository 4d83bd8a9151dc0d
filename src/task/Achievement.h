#pragma once

#include <vector>

#include "engine/object.h"
#include "game/Item.names.h"

// The pop-up that celebrates a task, a new level or more land, on a panel for each. One thing is celebrated
// at a time; what comes meanwhile waits for its turn.
class Achievement : public Component {
 public:
  static Ref<Achievement> instance;

  enum AchieveType { AchieveTask, DailyTask, LevelUp, Expand };
  int achType = AchieveTask;  // what is celebrated

  // `Tip` is the task's text, or the new level.
  void show(int type, std::string Tip, Shared<const ItemShowRes> itemChangeRes);
  void onClose();

  // After one of the pop-ups has closed: the next thing that waits. After the last one the land that a new
  // level opens, its buttons and the guide have their turn.
  static void celebrateNext();
  static void checkButton();  // the buttons that the present level has unlocked fly to their places
  static void checkButton(Ref<SceneObject> button);  // this one appears out of its own picture

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  static void allCelebrated();

  std::vector<Ref<SceneObject>> panel;  // by AchieveType
};
