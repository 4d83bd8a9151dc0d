#pragma once

#include "engine/object.h"

class Text;
class UBuilding;

// The town's name, over the sign that stands in it.
class TownTip : public Component {
 public:
  Ref<UBuilding> baseBuilding;
  Vec2 offset;  // in the world

  void init(Ref<UBuilding> building);
  void updateName(std::string name);

  void lateFrame() override;
  static void members(Class&);

 private:
  Bound<Text> nameText;
};
