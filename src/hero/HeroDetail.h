#pragma once

#include "hero/HeroSpineManager.h"
#include "ui/BaseWindow.h"

class Image;
class Text;

// What a hero is like at his best.
class HeroDetail : public BaseWindow {
 public:
  void init(int model);
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void Close();

  static void members(Class&);

 private:
  HeroPortrait portrait;
  bool initover = false;  // without a hero there is nothing to show
  Bound<SceneObject> HeroSpineParent;
  Bound<Text> desc, starSkillText, levelSkillText, levelText, nameText;
  Bound<Image> heroRareBoard;
};
