#pragma once

#include "hero/HeroSpineManager.h"
#include "ui/BaseWindow.h"

class Image;
class Text;
struct HeroBaseMessage;

// What a hero is like at his best.
class HeroDetail : public BaseWindow {
 public:
  void init(int itemid);  // the card of a hero
  void init(Shared<const HeroBaseMessage> hero);
  void Close();

  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void closed() override;

 private:
  void show(int model);

  HeroPortrait portrait;
  bool initover = false;  // without a hero there is nothing to show
  Bound<SceneObject> HeroSpineParent;
  Bound<Text> desc, starSkillText, levelSkillText, levelText, nameText;
  Bound<Image> heroRareBoard;
};
