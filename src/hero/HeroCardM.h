#pragma once

#include "engine/object.h"
#include "game/heroMsg.names.h"

class HeroEditManager;
class Image;
class Text;

// A hero among all of them, to be raised or to be sold.
class HeroCardM : public Component {
 public:
  void init(Shared<const HeroInfo> info, Shared<const HeroFavor> favor, int index);
  void ShowNone();                          // until it is filled
  void updateDisplayMode(int displayMode);  // one of HeroEditManager::Mode
  void checkCanUpgrade();
  void updateInfo(Shared<const HeroInfo> info);  // he has risen

  void setSelect(bool selected);  // for sale
  int AutoSelect();               // if he is an idle beginner; his id
  int getPrice() const;           // 0 unless he is for sale
  int getSellUnit() const;        // the item that is paid
  int getInfoId() const;          // -1 unless he is for sale

  void onClickCard();
  void onClickDismiss();

  static void members(Class&);

 private:
  HeroEditManager& manager() const;

  Shared<const HeroInfo> info;
  Shared<const HeroFavor> favor;
  int index = 0;  // among the cards that are shown
  int editMode = 0;
  bool selected = false;
  int price = 0, sellunit = 3;  // what he brings, and of which item
  Bound<SceneObject> secTag, stars, canUpdateTag, working;
  Bound<Image> heroIcon, typeIcon;
  Bound<Text> heroName, friendliness, workplace;
};
