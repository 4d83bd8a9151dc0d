#pragma once

#include "game/Fishing.names.h"
#include "game/Item.names.h"
#include "ui/BaseWindow.h"

class Image;
class Text;

// The pop-up with what the player has just been given or has given back, or with the fish that he has caught.
class BonusTip : public BaseWindow {
 public:
  enum Mode : int { caught, gained, takenBack };
  int mode = gained;

  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void show(Shared<const ItemShowRes> itemChangeRes);
  void show(Shared<const FishingResultRes> fishingResultRes);
  void onClick();
  void close();
  void Dofly();  // what is shown flies to where it will be found

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  void open(int mode);

  Shared<const ItemShowRes> itemChangeRes;
  Bound<SceneObject> listContent;  // the cells
  Bound<Text> title;
  Bound<SceneObject> fishContent, NewTag;
  Bound<Image> fishIcon;
  Bound<Text> fishName;
};
