#pragma once

#include "engine/sprite.h"
#include "production/FactoryItemManagerPlus.h"

class Text;

// A place of production that tells everything by itself, wherever a template has one: what is made, waits or
// is finished, how long it takes and what it costs to have it at once. A touch collects or unlocks.
class FactoryItemManager : public FactoryItemManagerPlus {
 public:
  static constexpr int Finished = 1;  // one state more

  void init(int id, int state, int buildingId);
  void initState(int index, int state, int64_t startTime, int64_t endTime);
  void timeCal(int64_t lefttime);  // writes it as "01 : 02 : 05"
  void ShowEffects(int state, std::function<void()> callback);
  void CloseAllEffects();
  void onClickSpeedUp();

  void OnPointerDown(const PointerEvent& event) override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showLook(int state);
  void updateTime();

  int index = 0, buildingId = 0;
  int64_t startTime = -1, endTime = -1;  // server seconds
  bool checkstatuslock = false;          // its end was told to the server
  int unitId = 0, price = 0;             // what time costs

  Bound<Image> mask, statusBoard, speedUpUnitImg;
  Bound<Text> timeUI, statusTip, speedUpPriceNum;
  Bound<SceneObject> timeBoard, completeTip, speedUpNode;
  Bound<SceneObject> effectParent;  // for what is finished, what is being made, and the unlocking
  std::vector<Sprite> basePlate;    // finished, waiting, making, locked
};
