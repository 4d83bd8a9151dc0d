#pragma once

#include "core/timeText.h"
#include "engine/component.h"

class Image;
class Text;
class UBuilding;

// A place of a factory's queue: a crate with the product that waits in it, or the price of one more place.
class FactoryItemManagerPlus : public Component {
 public:
  static constexpr TimeUnits units{nullptr, " 小时", " 分钟", " 秒"};  // of what is made here
  enum State : int { Making = 0, Waiting = 2, Locked = 3, Empty = 4 };

  int statusValue = Empty;

  virtual void init(int id, int state);                                   // an item, or -1 for none
  virtual void initState(int state, int64_t startTime, int64_t endTime);  // server seconds, or -1
  void UpdatePlate(Ref<UBuilding> building);                              // as the factory's skin says
  void updateUnlockdata(int upgradeUnit, int upgradePrice);
  void addTipCall(std::string content);  // a text rises from it, once for each init()
  virtual void showTextTip();

  void OnPointerDown(const PointerEvent& event) override;
  static void members(Class&);

 protected:
  Bound<Image> icon;
  std::string tipcontent;
  Ref<SceneObject> lockNode;
  int upgradeUnit = 0, upgradeNum = 0;  // what one more place costs

 private:
  Ref<SceneObject> mainNode;
  Ref<Image> lockIcon, topPlate, bottomPlate;
  Ref<Text> lockPrice;
  bool showTipOver = false;
};
