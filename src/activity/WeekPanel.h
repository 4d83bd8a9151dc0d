#pragma once

#include "engine/object.h"
#include "game/Welfare.names.h"

class BaseBtn;

// Seven days, each with a present; a missed one can be made up for with a video.
class WeekPanel : public Component {
 public:
  std::vector<Ref<BaseBtn>> weekBtnList;

  static Ref<WeekPanel> GetInstance();
  void UpdateSgin();  // asks how its days stand
  void UpdateWeekBtnState(const SginGroupListRes& reply);
  void spinePause();  // the hero of the last day rests

  static void members(Class&);
};
