#pragma once

#include <string>
#include <vector>

#include "engine/object.h"
#include "game/heroMsg.names.h"

class EffectsManager;
class Image;
class Text;

// The window in which a hero gets his next star: what each star brings him, and what the next one costs. And
// the pop-up that celebrates him when he has got it.
class HeroUpgrade : public Component {
 public:
  void show(Shared<const HeroInfo> info, Shared<const HeroFavor> favor, int index);
  void onClickUpgrade();
  void clickArrow(int deltaId);  // to the card before or after
  void onClickClose();
  void hide();     // at once, the pop-up too
  void refresh();  // there is a new list of heroes
  bool isOpen() const;
  bool isOpenFor(int hero) const;

  void celebrate(const HeroInfo& info);  // who has just risen
  void showUpgradeMsg();
  void closeUpgradeMsg();

  // The sentence of a skill, with the values of all these properties added up. `destype` 0 leaves the numbers
  // out, above 0 gives the first number alone. The color is that of the values, such as "#17BF53".
  static std::string parseSkillDescribe(std::vector<std::string> datalist, int skilldesid, int destype,
                                        std::string color);

  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showFavor(const HeroFavor& favor);
  void showStarSkills();
  void fillUpgradeMsg(const HeroInfo& info);

  Shared<const HeroInfo> currentInfo;
  int index = 0;           // of his card among those that are shown
  float blocktoclose = 0;  // seconds for which the pop-up stays at least

  Bound<EffectsManager> effMang, upgradeEffMang;
  Bound<SceneObject> stars, upgradeStars, costContent, btnUpgrade, btnFull, lbtn, rbtn;
  Bound<Image> heroIcon, upgradeIcon, favorExpProc;
  Bound<Text> heroName, skillTip, favorLevel, favorExp, favorAttr, upgradeName, upgradeAttrTip;
  std::vector<Ref<Text>> starAttrs;
};
