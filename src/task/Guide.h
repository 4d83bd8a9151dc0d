#pragma once

#include <map>

#include "engine/component.h"
#include "net/msg.h"

namespace Message {
class MessageEvent;
}

// Leads new players by the hand. There is no guide yet.
class Guide : public Component {
 public:
  static Ref<Guide> instance;
  inline static bool guiding = false;  // a step is shown
  inline static int operanum = 0;      // what the player has collected meanwhile

  // Steps done, by group. Until there is a guide, every player counts as having done some.
  inline static std::map<int, int> guidelist;
  static bool hasGuide() { return true; }
  static bool checkNeedGuide(int /*group*/, int /*step*/) { return false; }
  static bool checkNeedLevelGuide(bool /*force*/) { return false; }
  static void initListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void Clear();

  int GuideId = 0, GuideStep = 0;           // what is shown
  Ref<SceneObject> TargetStart;             // what the player is to touch
  inline static bool speedUpGuide = false;  // he is to learn how time is bought
  static bool isAt(int group, int step);    // this step is shown
  static bool pointsAt(const Ref<SceneObject>& object);

  void onStepOver(bool needPause, bool force, int Step);  // the player has done it
  void StepOver();                                        // on to the next one
  void finishStep();
  void hide();  // steps back behind something that is celebrated
  void reshow();
  void lockOperation();  // the player's clicks do nothing
  void unlockOperation();

  static void members(Class&);

 private:
  inline static bool told = false;  // that its list has come, once for each login
};
