#pragma once

#include "engine/object.h"
#include "game/Welfare.names.h"

class BaseBtn;
class Image;
class SourceBtn;

// Signing in adds up: a present each time, and boxes that open at certain counts.
class SourcePanel : public Component {
 public:
  std::vector<Ref<BaseBtn>> baseBtnList;
  std::vector<Ref<SourceBtn>> sourceBtnList;
  int sourceNum = 0;  // days so far

  void UpdateSgin();  // asks how its days stand
  void UpdateMonthBtnState(const SginGroupListRes& reply);

  static void members(Class&);

 private:
  Bound<Image> fillImage;
};
