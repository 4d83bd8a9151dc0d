#pragma once

#include <map>
#include <vector>

#include "game/BuildingMsg.names.h"
#include "production/WorkplaceWindow.h"

class BreedItemManager;
class BreedProduceIcon;
class BreedSwitch;
class Image;
class Text;

// The window of the animal farms: the player drags feed over the pens, the animals eat, and what they give is
// swept up. The server decides; what it tells is drawn.
class BreedManager : public WorkplaceWindow {
 public:
  static Ref<BreedManager> instance;
  inline static Ref<BreedProduceIcon> currentProduce;  // the feed, while it follows the player's finger
  inline static std::map<int, int> breedDic;           // to 1, the pens in which something is made

  Ref<BreedItemManager> currentSelect;  // the pen that offers to buy time
  Bound<BreedSwitch> breedSwitch;
  Bound<SceneObject> breedBoxes;  // in each a pen; feed is recognised by touching them

  void init(Ref<UBuilding> building) override;
  void onClose() override;
  void endDrag() override;  // of the feed, because the window has to go

  // --- Asking the server; boxes are counted from 0, pens in messages from 1 ---
  void requestDataUpdate();                                     // how the animals are
  bool requestSynthesis(int produceBoxIndex, int synthesisId);  // false while that pen waits for an answer
  void requestCollectData(int index);                           // a pen

  // --- The pens ---
  bool knowsPens() const { return bool(state); }  // before that they only look empty
  BreedItemManager& pen(int index) const;
  void updateBreed(Shared<const BuildingHusbandryRes> res);
  void updateBreedItem(int itemId, int index, int state, const SynthesisData& synthesisData);
  void onBuildingUpgrade(bool islevelUp) override;
  void showItemGet(Shared<const BuildingSynthesisCollectRes> res);
  void ShowFlyItem(int itemId, int itemNum, int posId);

  // --- The feed ---
  void UpdateFeedContant();          // something has been bought
  void updateItemInfo();             // how much is left
  void addNewWork(int synthesisId);  // takes its cost off before the server has heard of it

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  Ref<Text> title() override { return buildingName; }
  Ref<Image> worker() override { return heroWorkSite; }
  Sprite nobody() const override;

 private:
  void draw();

  Shared<const BuildingHusbandryRes> state;  // as told last
  std::vector<int> requestList;              // pens that were fed and have not been heard of since

  Bound<BreedProduceIcon> feed;
  int FeedItemId = 0, FeedId = 0, FeedsynthesisId = 0;  // the feed, what it leads to, and the recipe
  Bound<SceneObject> guidetarget;
  Bound<Image> heroWorkSite;
  Bound<Text> buildingName;
};
