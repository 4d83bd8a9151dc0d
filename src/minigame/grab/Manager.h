#pragma once

#include "engine/object.h"

class GameManage;

// The buttons of a level. Each panel with such buttons has one.
class Manager : public Component {
 public:
  Ref<SceneObject> panel;  // is there while the level stands still

  void OnButtonRetry();
  void OnButtonNext();
  void End();
  void ZY();
  void Stop();
  void Keep();
  void SG();

  static void members(Class&);

 private:
  void halt(bool on);
};
