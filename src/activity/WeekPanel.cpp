/*
 * Shows the sign-in days of the week group. UpdateSgin asks for the group that WelfareManager
 * knows as the week's, and the reply comes back through UpdateWeekBtnState to the day buttons.
 */
#include "activity/WeekPanel.h"

#include <algorithm>

#include "activity/BaseBtn.h"
#include "activity/WelfareManager.h"
#include "engine/hotfix.h"
#include "game/Welfare.pb.h"
#include "net/messageValue.h"

MEMBERS(WeekPanel, Component, weekBtnList, spinePause, UpdateSgin, UpdateWeekBtnState, GetInstance)

Ref<WeekPanel> WeekPanel::GetInstance() {
  HOTFIX_VALUE();
  // Callers get null while there is no welfare window, and have to test for it.
  if (!WelfareManager::instance) return nullptr;
  return Ref<WeekPanel>(*WelfareManager::instance->weekPanel);
}

void WeekPanel::UpdateSgin() {
  HOTFIX(this);
  WelfareManager::ask(WelfareManager::instance->weekBaseInfo);
}

void WeekPanel::UpdateWeekBtnState(const SginGroupListRes& reply) {
  HOTFIX(this, reply);
  // Days without a button, and buttons without a day, are left alone.
  const int count = std::min(int(weekBtnList.size()), reply.signbasereward_size());
  for (int i = 0; i < count; ++i) weekBtnList[i]->InitBtns(reply.signbasereward(i), reply.signgroup(), i);
}

void WeekPanel::spinePause() {
  if (!weekBtnList.empty()) weekBtnList.back()->spinePause();
}
