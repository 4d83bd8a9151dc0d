#pragma once

#include "core/tables/item.h"
#include "engine/component.h"
#include "game/BuildingMsg.names.h"
#include "net/awaited.h"

class Animal;
class Image;
class Text;

// A pen of a farm with its animal: how long that will eat, and what it costs to have it finish at once. A
// finger that passes over it collects what is finished. A locked one can be bought.
class BreedItemManager : public Component {
 public:
  enum Status : int { Making = 0, Done = 1, Locked = 3, Idle = 4 };

  int statusValue = Idle;
  int itemNum = -1, rewardExp = 0;  // what will be collected
  Net::Awaited asked;               // to begin, to end at once, or to give what is ready

  void init(int itemId, int state, int type, int buildingId);  // type is that of the building
  void initState(int index, int state, int itemid, const SynthesisData& synthesisData);
  void updateUnlockdata(int upgradeUnit, int upgradePrice);
  void addTipCall(std::string content);  // a text rises from it, once for each init()
  void showTextTip();
  void onSelect();
  void unSelect();

  void onClickSpeedUp(bool repay);  // with vouchers
  void onClickVideoSpeedUp();
  void requestSpeedUp(bool video, bool repay, int itemId);
  void timeCal();  // writes the time that is left as on a clock

  void frame(float seconds) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  static void members(Class&);

 private:
  void bringAnimal(int type);
  void showWork();
  void updateTime();
  void showTime(const std::string& text);
  void updatePrices(int64_t left);
  void collect();
  void CheckGuide();

  int itemId = -1, index = 0, buildingId = -1, breedtype = -1;
  int64_t startTime = -1, endTime = -1;  // server seconds
  int64_t shownTime = -1;                // that is left
  bool checkstatuslock = false;          // the server was asked what has become of it
  bool showTipOver = false;              // there was a text
  std::string tipcontent;
  int currentTime = 0;      // seconds that timeCal writes
  bool chooseThis = false;  // a finger is on it that has not collected here yet
  Ref<Animal> animal;

  int unitId = -1, price = 0;            // what time costs,
  Row<ItemTimeRepayJsonData> repayData;  // and the vouchers that save it
  int repayCost = 0;

  Bound<SceneObject> animalRoot, timeboard, btnSpeedUp, locknode, priceNode, repayObj;
  Bound<SceneObject> timeUI;  // its first child is the text
  Bound<Text> priceText, speedUpPriceNum, repayNumText;
  Bound<Image> trough, priceIcon, speedUpUnitImg, repayIcon;
};
