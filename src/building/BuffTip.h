#pragma once

#include "building/BuffManager.h"
#include "engine/object.h"

// Tells of the buffs in force, or of a single one, and how long they last. The status bar holds it, and it
// goes with the next tap elsewhere: it lies above all windows.
class BuffTip : public Component {
 public:
  inline static BuffManager::Buffs showingBuffList;

  void show();
  void showSingleBuff(Shared<BuffManager::Buff> buff);
  void hide();
  void UpDateContent();
  static void Clear();

  void created() override;
  static void members(Class&);

 private:
  Bound<SceneObject> buffContent, buffPrefab;
};
