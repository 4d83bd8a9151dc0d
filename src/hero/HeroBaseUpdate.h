#pragma once

#include <vector>

#include "engine/sprite.h"
#include "game/heroMsg.names.h"
#include "hero/HeroSpineManager.h"
#include "ui/BaseWindow.h"

class heroCellNode;
class HeroCultivate;
class HeroDetail;
class Image;
class Text;
class WorkingSelect;

// A hero as the lists show it. The level belongs to all heroes of the same model.
struct HeroBaseMessage {
  Shared<const HeroInfo> info;
  Shared<const HeroFavor> favor;
  int quality = 0;

  static void members(Class&);
};
using HeroEntry = Shared<const HeroBaseMessage>;

// A window with the player's heroes in cells, sorted and filtered. One of them is chosen and shown at large.
class HeroBaseUpdate : public BaseWindow {
 public:
  static constexpr int pointerupID = 314156000;  // the lock of the buttons that sort
  inline static std::vector<HeroEntry> haslist;  // as they stand in the window that was filled last

  HeroEntry curryHeroMessage;    // the chosen one
  HeroEntry currentHeroMessage;  // as he is shown at large

  // By quality, by level, or by both; the arrows turn the order round.
  virtual void OnClickRare();
  virtual void OnClickRareSelect();
  virtual void OnClickLevel();
  virtual void OnClickLevelSelect();
  void ShowSelect();  // the filter

  virtual void UpdateContent();
  virtual void DefaultSelection(Ref<heroCellNode> CellCard);
  void UpdateHero(HeroEntry heroCellMessage);
  void showHeroDetail();  // what he is like at his best

  static void members(Class&);

 protected:
  int heroCellType = 1;  // 0: the cells say where the heroes work, not what they are called
  virtual void showChoice(const HeroInfo& hero) = 0;  // what can be done for him

  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  void closed() override;

 private:
  struct Order {
    bool on = true, lower = true;  // the best first
  };
  bool comesBefore(const HeroBaseMessage& x, const HeroBaseMessage& y) const;
  void toggle(Order& order);
  void turn(Order& order);
  void reorder();
  void showOrder();
  void choose(const HeroEntry& hero);

  Order byRare, byLevel;
  Bound<Image> rare, rareSelect, level, levelSelect;  // the buttons and their arrows
  Bound<Text> rareTxt, levelTxt;
  Sprite sortOff, sortOn;
  Bound<SceneObject> HeroContent;
  Bound<WorkingSelect> workingSelect;

  HeroPortrait portrait;
  Bound<HeroCultivate> growth;
  Bound<SceneObject> HeroSpineParent, emptyNode, currStarContent;
  Bound<Text> heroName;
  Bound<Image> heroRareBoard;
  Bound<HeroDetail> details;
};
