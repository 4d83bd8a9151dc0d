#pragma once

#include "engine/component.h"
#include "game/ActivityMsg.names.h"

class Button;
class Image;
class Text;

// A step of the daily score's bar, with its reward.
class TaskBonusPoint : public Component {
 public:
  void init(int index, const ScoreReward& score);

  static void members(Class&);

 private:
  void claim(int score);

  int itemId = 0;
  Bound<Text> itemNum;
  Bound<Image> itemIcon;
  Bound<Button> button;
  Bound<SceneObject> select, shadow, completed;  // marks: can be claimed, is ahead, has been claimed
};
