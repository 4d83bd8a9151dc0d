#pragma once

#include "engine/component.h"
#include "game/BuildingMsg.names.h"

class Image;

// A finished product on the shelf of a factory. The finger takes it by passing over it.
class FactoryOverItem : public Component {
 public:
  int index = 0;  // its place on the shelf
  int itemId = 0, itemNum = 0, rewardExp = 0;

  void init(const BuildingFactoryItem& info);
  void initState(int index);
  void OnClickGet();  // asks for this one alone

  void OnPointerEnter(const PointerEvent& event) override;  // a press on it, too
  static void members(Class&);

 private:
  Bound<Image> ItemIcon;
};
