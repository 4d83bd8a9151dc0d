#pragma once

#include <vector>

#include "engine/sprite.h"
#include "protocol/messages.h"
#include "ui/BaseWindow.h"

class Image;
class WorkingSelect;
class heroCellNode;

// A hero as the lists show it. The level belongs to all heroes of the same model.
struct HeroBaseMessage {
  std::shared_ptr<const HeroInfo> info;
  std::shared_ptr<const HeroFavor> favor;
  int quality = 0;
};
using HeroEntry = std::shared_ptr<const HeroBaseMessage>;

// A window with the player's heroes in cells, sorted and filtered. One of them is chosen.
class HeroBaseUpdate : public BaseWindow {
 public:
  static constexpr int pointerupID = 314156000;  // the lock of the buttons that sort
  inline static std::vector<HeroEntry> haslist;  // as they stand in the window that was filled last

  HeroEntry curryHeroMessage;  // the chosen one

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;

  // By quality, by level, or by both; the arrows turn the order round.
  virtual void OnClickRare();
  virtual void OnClickRareSelect();
  virtual void OnClickLevel();
  virtual void OnClickLevelSelect();
  void ShowSelect();  // the filter

  virtual void UpdateContent();
  virtual void DefaultSelection(Ref<heroCellNode> CellCard);
  virtual void UpdateHero(HeroEntry heroCellMessage) = 0;  // shows the chosen one at large

  static void members(Class&);

 private:
  struct Order {
    bool on = true, lower = true;  // the best first
  };
  bool comesBefore(const HeroBaseMessage& x, const HeroBaseMessage& y) const;
  void toggle(Order& order);
  void turn(Order& order);
  void reorder();
  void showOrder();

  Order byRare, byLevel;
  Bound<Image> rare, rareSelect, level, levelSelect;  // the buttons and their arrows
  Bound<Text> rareTxt, levelTxt;
  Sprite sortOff, sortOn;
  Bound<SceneObject> HeroContent;
  Bound<WorkingSelect> workingSelect;
};
