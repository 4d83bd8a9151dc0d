#include "activity/WeekPanel.h"

#include <algorithm>

#include "activity/BaseBtn.h"
#include "engine/hotfix.h"
#include "game/Welfare.pb.h"
#include "net/messageValue.h"

MEMBERS(WeekPanel, Component, weekBtnList, spinePause, UpdateWeekBtnState)

void WeekPanel::UpdateWeekBtnState(const SginGroupListRes& reply) {
  HOTFIX(this, reply);
  const int count = std::min(int(weekBtnList.size()), reply.signbasereward_size());
  for (int i = 0; i < count; ++i) weekBtnList[i]->InitBtns(reply.signbasereward(i), reply.signgroup(), i);
}

void WeekPanel::spinePause() {
  if (!weekBtnList.empty()) weekBtnList.back()->spinePause();
}
