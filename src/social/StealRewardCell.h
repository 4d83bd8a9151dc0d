#pragma once

#include "engine/object.h"
#include "game/Info.names.h"

class Image;
class Text;

// Something that the thief has taken.
class StealRewardCell : public Component {
 public:
  void Init(Shared<const Item> item);
  static void members(Class&);

 private:
  Bound<Image> icon;
  Bound<Text> num;
};
