#pragma once

#include "engine/component.h"
#include "game/Buff.names.h"

class Image;
class Text;

// A buff that brings a reward with the next trains: which one, and how often still.
class PrivilegeNodeCell : public Component {
 public:
  void Init(const BuildingBuffsRewardLockInfo& info);
  void ShowBuffItemChoose();

  static void members(Class&);

 private:
  int buffid = 0, lockItemId = 0, useNum = 0, chooseItemGroup = 0;
  Bound<Text> times;
  Bound<SceneObject> add;  // while nothing is chosen
  Bound<Image> item;
};
