#pragma once

#include "core/tables/item.h"
#include "engine/object.h"

class Image;
class Text;

// Offers to finish at once what a factory's machine is making: for jewels, for vouchers that save time, or
// for a video.
class SpeedUpTip : public Component {
 public:
  void show(int itemId, int buildingType, int64_t endTime, int buildingId);
  void close();
  void onClickSpeedUp(bool repay);  // with vouchers
  void onClickVideoSpeedUp();

  void frame(float seconds) override;
  static void members(Class&);

 private:
  void updateTime();

  int64_t endTime = 0;  // in server seconds
  int buildingId = 0;
  int speedUpUnit = 0, speedUpCostNum = 0;
  Row<ItemTimeRepayJsonData> repay;  // the vouchers that count here
  int repayUnit = 0, repayCostNum = 0;

  Bound<Text> nameText, timeText, speedUpUnitCost, repayCost;
  Bound<Image> icon, speedUpUnitIcon, repayIcon;
  Bound<SceneObject> repayObj;
};
