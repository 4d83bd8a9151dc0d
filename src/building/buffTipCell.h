#pragma once

#include "building/BuffManager.h"
#include "engine/object.h"

class Image;
class Text;

// A buff with the time that it still lasts.
class buffTipCell : public Component {
 public:
  Shared<BuffManager::Buff> buff;

  void Init(Shared<BuffManager::Buff> buff);
  void UpDateTime();

  void frame(float seconds) override;
  static void members(Class&);

 private:
  Bound<Text> buffDes, Time;
  Bound<Image> buffIcon;
};
