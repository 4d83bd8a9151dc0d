#pragma once

#include "engine/object.h"
#include "game/heroMsg.names.h"

class Text;

// A group of things that can be drawn, with its chance.
class CardPool : public Component {
 public:
  void InIt(const DrawRewardPoolInfo& info);

  static void members(Class&);

 private:
  Bound<Text> cardPoolName, cardPoolProbability;
  Bound<SceneObject> Content;
};

// A thing in such a group.
class previewCell : public Component {
 public:
  void Init(int itemid);
  void onClickMessage();

  static void members(Class&);

 private:
  int itemid = 0;
  Bound<Text> heroName;
  Bound<SceneObject> iconBoard;
};
