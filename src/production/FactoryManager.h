#pragma once

#include <vector>

#include "building/BuffManager.h"
#include "core/tables/production.h"
#include "engine/routine.h"
#include "ui/BaseWindow.h"

class Animator;
class FactoryItemManagerPlus;
class FactoryOverItem;
class FactoryProduceIcon;
class FactorySwitch;
class Image;
class ScrollView;
class SpeedUpTip;
class Text;

// The window of the factories: the player drags products onto the machine or its queue, sees them being made,
// and sweeps up what is finished. The server decides; what it tells is drawn, and what the player starts is
// shown until then.
class FactoryManager : public BaseWindow {
 public:
  static Ref<FactoryManager> instance;
  inline static Ref<FactoryProduceIcon> currentProduce;                 // follows the player's finger
  inline static std::shared_ptr<const BuildingFactoryRes> currentData;  // as drawn last

  Ref<UBuilding> operaBuilding;  // the factory shown; kept when the window closes
  Bound<FactorySwitch> factorySwitch;
  Bound<SceneObject> factoryBoxes;  // where products can be dropped

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void init(Ref<UBuilding> building);
  void onClickClose();
  void endDrag() override;  // of a product, because the window has to go
  void showSpeedUpTip(int itemId, int64_t endTime);
  void showCreateStuff(int id);  // what a product is made of

  // --- Asking the server ---
  void requestDataUpdate(bool autoNext);  // what has become of the factory; by itself, not for the player
  void requestSynthesis(int synthesisId);
  void requestCollectData(int index);
  void requestSpeedUp(bool video, bool repay, int itemId);
  void requestUpgrade();  // one more place in the queue

  // --- The list of products, in FactoryManager.products.cpp ---
  void updateProduceList(bool reset);
  std::vector<Row<SynthesisJsonData>> getItemList();  // what can be made, and what comes next
  static int getCanMakeInfo(int synthesisId);         // how often, with what the player has
  void updateItemInfo();                              // how often for all of them
  void OnClickArrow(int direct);

  // --- The machine, its queue and the shelf, in FactoryManager.slots.cpp ---
  void updateFactory(std::shared_ptr<const BuildingFactoryRes> data);
  void updateFactory();
  void checkLevelInfo();
  bool checkFull();
  bool addNewWork(int synthesisId);  // shows it before the server has heard of it
  void resetCheckFlag() override { recheckLevelInfo = true; }

  // --- One more place, which a claw brings; in FactoryManager.claw.cpp ---
  inline static int UnlockAnimationNum = 0;  // places on their way
  static bool refusesNow();                  // meanwhile nothing else can be done, which a toast says
  void onBuildingUpgrade(bool islevelUp) override;

  // --- Sweeping up what is finished, in FactoryManager.shelf.cpp ---
  void take(FactoryOverItem& product);  // under the player's finger
  void showItemGet(int index);
  void ShowFlyItem(int itemId, int itemNum, int posId);

  // --- Who works here, and what helps ---
  void requestSiteList();
  void onClickWorkingSite();
  static void onDataRes(MSG id, const Message::MessageEvent& event);
  void UpdateBtnWorkSite(std::shared_ptr<const HeroRelationBuildingRes> workers);
  void updateBuffList(const BuffManager::Buffs& list);

  static void Clear();

  void created() override;
  void frame(float seconds) override;
  void hidden() override;
  void destroyed() override;
  static void members(Class&);

 private:
  void addProduct(SceneObject& cell, const SynthesisJsonData& recipe);
  void showArrows();

  FactoryItemManagerPlus& slot(int index);  // 0 is the machine
  void draw(const BuildingFactoryRes& data);
  void redraw();
  void updateFactoryItem(int itemId, int index, int state, const SynthesisData* job);
  void tellSavedTime(FactoryItemManagerPlus& machine, const SynthesisData& job);
  void arrangeSlots(int occupied);

  Routine bring(int index);
  void dropClaws();

  FactoryOverItem* onShelf(int index);
  void watchSweep();
  void endSweep();

  int maxcount = 0, nowcount = 0;  // places at the top level, and now; the machine counts
  int upgradeUnit = 0, upgradePrice = 0;
  bool recheckLevelInfo = false;  // they may have changed
  bool timeCheck = false;         // the player has just started something
  bool autoNext = false;          // time was bought, or has run out by itself
  std::vector<Ref<FactoryItemManagerPlus>> slots;

  std::vector<int> getIndexList;  // taken from the shelf since the finger came down
  int taken = 0;                  // units in them
  bool bagMax = false;            // no more fits into the warehouse

  BuffManager::Buffs shownBuffs;

  Bound<SceneObject> content, left, right;  // the products, and the arrows beside them
  Bound<ScrollView> scrollRect;
  Bound<SceneObject> OverContent, makingContent, pawNode;
  Bound<Animator> belt;
  Bound<SceneObject> btnClose, btnWorkSite, buffListContent;
  Bound<Image> heroImage;
  Bound<Text> factoryName;
  Bound<SpeedUpTip> speedUpFlowTip;
};
