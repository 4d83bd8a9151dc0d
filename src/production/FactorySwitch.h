#pragma once

#include "engine/assets.h"
#include "engine/object.h"
#include "engine/sprite.h"

class Image;
class UBuilding;

// Dresses the window of the factories for the one that is shown: all of them share it. Seasons may bring a
// theme of their own.
class FactorySwitch : public Component {
 public:
  Ref<SceneObject> machineObject;
  Ref<SceneObject> hookPerfab;  // the template of the claw
  Sprite WplXia;                // for the cells of the products
  Sprite top, bottom;           // the far and the near side of the queue's crates
  Sprite GoToWorkShop;          // invites to send somebody to work here

  void SwitchAtlas(Ref<UBuilding> building);
  // The atlas, and templates by their addresses unless they are given.
  void LoadSwitchAsset(Ref<SceneObject> curryMachine, Ref<SceneObject> curryHook, std::string sapath,
                       std::string objpath, std::string spinePath);
  void SwitchImage(Shared<const Atlas> factoryAtlas);
  void switchHook(Ref<SceneObject> hook, int type);  // takes away a claw in the scene

  static void members(Class&);

 private:
  std::string themeStr;  // stands behind the names of what the theme changes: "_03"
  std::string atlasPath;
  Shared<const Atlas> factoryAtlas;
  Bound<Image> board, Top, titleBoard, chuansong, quit;
  Bound<SceneObject> machineNode;
};
