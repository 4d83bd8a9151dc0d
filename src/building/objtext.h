#pragma once

#include <string>

#include "engine/object.h"
#include "net/awaited.h"

class Camera;
class Image;
class Text;
class UBuilding;

// The label that follows a building on the screen: how long it is still built, or its crop grows, the ways to
// have that at once, and in the end the button that finishes it.
class objtext : public Component {
 public:
  Ref<SceneObject> _TargetObj;  // the building's
  Bound<Text> _Text, buildingName;
  Bound<SceneObject> btnOverTip;  // finishes the work
  Bound<SceneObject> speedUpNode, tag;
  float offsetY = 1.5f;  // above the building's middle, in the world

  void init(Ref<SceneObject> target, Ref<Camera> UICamera);
  void updateTime(std::string time, std::string name, int unitid, int price, float rate, float progress,
                  int64_t lefttime);
  void setText(std::string text);
  void show();
  void hide();
  void showOver(std::string name);
  bool isCurrentGuideObject();

  void onClickOver();
  void onClickToSpeedUp();
  void onClickSpeedUp(bool repay);
  void onClickVideo();

  // Whoever taps from field to field means the next one, and not what has just opened over it.
  bool IsRaycastLocationValid(Vec2) override;

  void started() override;
  void shown() override;
  void lateFrame() override;
  static void members(Class&);

 private:
  UBuilding* building() const;
  Rect box() const;  // in the interface
  void Pos();
  void keepApart();
  void updateRepay(int64_t lefttime);
  void request(int repayType, int repayOption);

  Bound<Text> speedUpPrice, repayNum;
  Bound<Image> unitIcon, repayIcon, progressImg;
  Bound<SceneObject> repayObj;
  int unitId = 0, speedUpPriceCost = 0;
  int repayUnit = 0, repayCost = 0;  // an item that stands for time, where there is one for the building
  int repayRow = 0;                  // of the table; 0 for none
  bool repayCheck = false;           // it has been looked for
  double since = 0;                  // when it came
  Net::Awaited paid;                 // the time, until the server has answered
};
