#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

class Image;
class UBuilding;

// Dresses the window of the factories for the one that is shown: all of them share it. Seasons may bring a
// theme of their own.
class FactorySwitch : public Component {
 public:
  Ref<SceneObject> machineObject;
  const SceneObject* hookPerfab = nullptr;  // the template of the claw
  Sprite WplXia;                            // for the cells of the products
  Sprite top, bottom;                       // the far and the near side of the queue's crates
  Sprite GoToWorkShop;                      // invites to send somebody to work here

  void SwitchAtlas(Ref<UBuilding> building);

  static void members(Class&);

 private:
  void SwitchImage(const std::string& atlas);
  void LoadSwitchAsset(int number);

  std::string themeStr;  // stands behind the names of what the theme changes: "_03"
  std::string factoryAtlas;
  Bound<Image> board, Top, titleBoard, chuansong, quit;
  Bound<SceneObject> machineNode;
};
