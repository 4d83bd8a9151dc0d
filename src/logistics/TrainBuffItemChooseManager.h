#pragma once

#include "engine/component.h"

class EffectsManager;
class trainPrivilegeCell;

// The panel in which the player chooses what a buff brings with the next trains, or leaves it to chance.
class TrainBuffItemChooseManager : public Component {
 public:
  Ref<::trainPrivilegeCell> CurryPrivilegeCell;  // the chosen one

  void ShowBuffItemChoose(int chooseItemGroup, int buffid, int lockItemId);
  void Sure();
  void CloseBuffItemChoose();

  static void members(Class&);

 private:
  Bound<EffectsManager> buffEffect;
  Bound<SceneObject> content, trainPrivilegeCell;
  int buffid = 0, nowLockItemID = 0;
};
