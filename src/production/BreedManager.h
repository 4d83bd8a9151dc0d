#pragma once

#include <set>

#include "building/BuffManager.h"
#include "ui/BaseWindow.h"

class BreedItemManager;
class BreedProduceIcon;
class BreedSwitch;
class Image;
class Text;

// The window of the animal farms: the player drags feed over the pens, the animals eat, and what they give is
// swept up. The server decides; what it tells is drawn.
class BreedManager : public BaseWindow {
 public:
  static Ref<BreedManager> instance;
  inline static Ref<BreedProduceIcon> currentProduce;  // the feed, while it follows the player's finger

  Ref<UBuilding> operaBuilding;         // the farm shown; kept when the window closes
  Ref<BreedItemManager> currentSelect;  // the pen that offers to buy time
  Bound<BreedSwitch> breedSwitch;
  Bound<SceneObject> breedBoxes;  // in each a pen; feed is recognised by touching them

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void init(Ref<UBuilding> building);
  void onClickClose();
  void endDrag() override;  // of the feed, because the window has to go

  // --- Asking the server; boxes are counted from 0, pens in messages from 1 ---
  void requestDataUpdate();  // how the animals are
  void requestSynthesis(int produceBoxIndex, int synthesisId);
  void requestCollectData(int index);  // a pen
  void requestUpgrade();               // one more pen

  // --- The pens ---
  BreedItemManager& pen(int index) const;
  void updateBreed(std::shared_ptr<const BuildingHusbandryRes> res);
  void checkLevelInfo();
  void onBuildingUpgrade(bool islevelUp) override;
  void resetCheckFlag() override { recheckLevelInfo = true; }
  void showItemGet(std::shared_ptr<const BuildingSynthesisCollectRes> res);
  void ShowFlyItem(int itemId, int itemNum, int posId);

  // --- The feed ---
  void UpdateFeedContant();
  void addNewWork(int synthesisId);  // takes its cost off before the server has heard of it

  // --- Who works here, and what helps ---
  void requestSiteList();
  void onClickWorkingSite();
  static void onDataRes(MSG id, const Message::MessageEvent& event);
  void UpdateBtnWorkSite(std::shared_ptr<const HeroRelationBuildingRes> workers);
  void updateBuffList(const BuffManager::Buffs& list);

  void created() override;
  void frame(float seconds) override;
  void hidden() override;
  void destroyed() override;
  static void members(Class&);

 private:
  void draw();
  void updateBreedItem(int index, const SynthesisData& job);

  int maxcount = 0, nowcount = 0;  // pens at the top level, and now
  int upgradeUnit = 0, upgradePrice = 0;
  bool recheckLevelInfo = false;  // they may have changed
  bool outdated = false;          // the server is to be asked as soon as that is allowed
  std::shared_ptr<const BuildingHusbandryRes> told;
  std::set<int> requestList;  // pens that were fed and have not been heard of since

  BuffManager::Buffs shownBuffs;

  Bound<BreedProduceIcon> feed;
  Bound<SceneObject> guidetarget, btnClose, btnWorkSite, buffListContent;
  Bound<Image> heroWorkSite;
  Bound<Text> buildingName;
};
