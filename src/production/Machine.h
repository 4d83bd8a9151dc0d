#pragma once

#include "production/FactoryItemManagerPlus.h"

class Figure;
class Text;

// The machine of a factory. It shows in its window what it is making, how long that still takes, and what it
// costs to have it at once.
class Machine : public FactoryItemManagerPlus {
 public:
  void init(int id, int state) override;
  void initState(int state, int64_t startTime, int64_t endTime) override;
  void showTextTip() override;
  void onClickSpeedUp();
  bool works() const { return animation == "making"; }

  void frame(float seconds) override;
  static void members(Class&);

 private:
  void updateTime();
  void finish();
  void play(const std::string& name, bool loop);
  void checkGuide();

  int itemId = 0;
  int64_t startTime = -1, endTime = -1;  // server seconds
  int64_t askedFor = -1;                 // the end after which the server was asked
  int64_t shownTime = -1;                // that is left
  int unitId = -1;                       // what time costs
  std::string animation;

  Bound<Image> mask;  // over what is still to be done
  Bound<Text> timeUI;
  Bound<SceneObject> speedUpNode, btnSpeedUp, idleTip;
  Bound<Image> speedUpUnitImg;
  Bound<Text> speedUpPriceNum;
  Bound<Figure> machineAnim;
};
