#pragma once

#include <map>
#include <vector>

#include "core/tables/production.h"
#include "engine/routine.h"
#include "game/BuildingMsg.names.h"
#include "production/WorkplaceWindow.h"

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
class FactoryManager : public WorkplaceWindow {
 public:
  static Ref<FactoryManager> instance;
  inline static Ref<FactoryProduceIcon> currentProduce;        // follows the player's finger
  inline static Shared<const BuildingFactoryRes> currentData;  // as drawn last

  Bound<FactorySwitch> factorySwitch;
  Bound<SceneObject> factoryBoxes;  // where products can be dropped

  void init(Ref<UBuilding> building) override;
  void onClose() override;
  void endDrag() override;  // of a product, because the window has to go
  void showSpeedUpTip(int itemId, int64_t endTime);
  void showCreateStuff(int id);  // what a product is made of

  // --- Asking the server ---
  void requestDataUpdate(bool autoNext);  // what has become of the factory; by itself, not for the player
  void requestSynthesis(int synthesisId);
  void requestCollectData(int index);
  bool requestSpeedUp(bool video, bool repay, int itemId);  // for what is in the machine; whether it went out
  bool mayHurry() const;  // not before the server has told of it, nor when it is all but ready

  // --- The list of products, in FactoryManager.products.cpp ---
  void updateProduceList(bool reset);
  std::vector<Row<SynthesisJsonData>> getItemList();  // what can be made, and what comes next
  static int getCanMakeInfo(int synthesisId);         // how often, with what the player has
  void updateItemInfo();                              // how often for all of them
  void OnClickArrow(int direct);

  // --- The machine, its queue and the shelf, in FactoryManager.slots.cpp ---
  void updateFactory(Shared<const BuildingFactoryRes> data);
  void updateFactory();
  void updateFactoryItem(int itemId, int index, int state, const SynthesisData* synthesisData);
  void updateFactoryItem(const BuildingFactoryItem& info, int index);
  bool checkFull();
  bool addNewWork(int synthesisId);  // shows it before the server has heard of it

  // --- One more place, which a claw brings; in FactoryManager.claw.cpp ---
  inline static int UnlockAnimationNum = 0;  // places on their way
  static bool refusesNow();                  // meanwhile nothing else can be done, which a toast says
  void onBuildingUpgrade(bool islevelUp) override;

  // --- Sweeping up what is finished, in FactoryManager.shelf.cpp ---
  void take(FactoryOverItem& product);  // under the player's finger
  void showItemGet(int index);
  void ShowFlyItem(int itemId, int itemNum, int posId);

  void onClickWorkingSite() override;

  static void Clear();

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  void stands() override;
  bool closes() override;
  Ref<Text> title() override { return factoryName; }
  Ref<Image> worker() override { return heroImage; }
  Sprite nobody() const override;

 private:
  void addProduct(SceneObject& cell, const SynthesisJsonData& recipe);
  void showArrows();

  FactoryItemManagerPlus& slot(int index);  // 0 is the machine
  void draw();
  void drawShelf();
  void drawOrder(const Order& order, int index);
  void tellSavedTime(FactoryItemManagerPlus& machine, const SynthesisData& job);
  void arrangeSlots(int occupied);

  Routine bring(int index);
  void dropClaws();

  FactoryOverItem* onShelf(int index);
  void watchSweep();
  void endSweep();

  bool timeCheck = false;                          // the player has just started something
  bool autoNext = false;                           // time was bought, or has run out by itself
  int finishNum = 0;                               // finished products, as drawn last
  Shared<const BuildingFactoryRes> seen;           // what is drawn, before a script has changed it
  std::vector<Ref<FactoryItemManagerPlus>> slots;  // behind the machine
  // Time that was paid, by the factory and the end of what it was paid for.
  std::map<std::pair<int, int64_t>, Net::Awaited> hurried;

  std::vector<int> getIndexList;   // taken from the shelf since the finger came down
  std::map<int, int> IndexNumDic;  // how many units are in each
  bool bagMax = false;             // no more fits into the warehouse

  // What the server is still to hand over, in this order. Each place is that without those before.
  struct Leaving {
    int index, count;  // place and units
    Net::Awaited request;
  };
  std::vector<Leaving> leaving;

  Bound<SceneObject> content, left, right;  // the products, and the arrows beside them
  Bound<ScrollView> scrollRect;
  Bound<SceneObject> OverContent, makingContent, pawNode;
  Bound<Animator> belt;
  Bound<Image> heroImage;
  Bound<Text> factoryName;
  Bound<SpeedUpTip> speedUpFlowTip;
};
