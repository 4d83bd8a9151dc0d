#pragma once

#include "game/Item.names.h"
#include "task/UpMessage.h"

class Text;

// The player has reached a new level: what he gets for it, and what he can make and build from now on.
class UpLevel : public UpMessage {
 public:
  void Show(std::string level, Shared<const ItemShowRes> itemChangeRes);

  static void members(Class&);

 private:
  void showUnlocked(int level);

  Bound<Text> tip;
  Bound<SceneObject> content, UnlockContent;  // rows of cells
  Bound<SceneObject> newThings;               // around the second one
};
