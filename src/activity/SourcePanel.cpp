/*
 * Shows the cumulative sign-in: a bar, the days and the boxes. UpdateSgin sends the request, and
 * WelfareManager hands the reply to UpdateMonthBtnState, which passes each entry to its button.
 */
#include "activity/SourcePanel.h"

#include <algorithm>

#include "activity/BaseBtn.h"
#include "activity/SourceBtn.h"
#include "activity/WelfareManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/Welfare.pb.h"
#include "net/messageValue.h"

MEMBERS(SourcePanel, Component, baseBtnList, sourceBtnList, sourceNum, fillImage, UpdateSgin,
        UpdateMonthBtnState)

void SourcePanel::UpdateSgin() {
  HOTFIX(this);
  // Needs a living WelfareManager; a group not yet known sends nothing.
  WelfareManager::ask(WelfareManager::instance->monthBaseInfo);
}

void SourcePanel::UpdateMonthBtnState(const SginGroupListRes& reply) {
  HOTFIX(this, reply);
  constexpr float allDays = 7;
  sourceNum = reply.signsource();
  // Three days of seven fill about 0.43 of the bar.
  fillImage->fillAmount = float(sourceNum) / allDays;
  // The shorter of the two lists sets the limit, so neither is read past its end; surplus buttons
  // keep their state.
  const int days = std::min(int(baseBtnList.size()), reply.signbasereward_size());
  for (int i = 0; i < days; ++i) {
    const SignInfo& day = reply.signbasereward(i);
    baseBtnList[i]->InitBtns(day, reply.signgroup(), i, sourceNum);
    if (day.state() == WelfareManager::WELFARE_STATE::canSign)
      baseBtnList[i]->object().setTag("GUIDE_sign_1_btn_get");
  }
  const int boxes = std::min(int(sourceBtnList.size()), reply.signsourcereward_size());
  for (int i = 0; i < boxes; ++i) sourceBtnList[i]->SourceInit(reply.signsourcereward(i), reply.signgroup());
}
