#pragma once

#include "core/tables/hero.h"
#include "engine/object.h"

class ExtendButton;
class HeroLevelUp;
class Text;

// A present that a hero takes: one with a tap, many while it is held.
class heroLevelCell : public Component {
 public:
  void Init(Row<HeroItemExpJsonData> expItem, Ref<HeroLevelUp> heroLevelUp);
  void UpDateitemNum();
  void OnClick();
  void onLongPress();
  void OnPressCancel();
  void ClearSelectButton();  // from then on it takes no touch

  static void members(Class&);

 private:
  bool add();

  Ref<HeroLevelUp> heroLevelUp;  // its panel
  int itemId = -1, itemNum = 0;  // so many are left
  Bound<ExtendButton> select;
  Bound<SceneObject> favor;  // the hero likes it best
  Bound<Text> gain;
};
