/*
 * Shows one box of the sign-in count and claims it. SourceInit sets the look from the server's
 * state and keeps the count and group, which ClickSourceBtn sends back as the claim.
 */
#include "activity/SourceBtn.h"

#include "activity/WelfareManager.h"
#include "core/parse.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Welfare.pb.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/sendOnce.h"
#include "ui/GetItemId.h"

MEMBERS(SourceBtn, Component, sourceNum, SourceGroup, ClickSourceBtn, canReceiveImage, picture, button, days,
        boxSprite, boxOpenSprite, SourceInit)

using State = WelfareManager::WELFARE_STATE;

void SourceBtn::SourceInit(const SignInfo& box, int groupNum) {
  HOTFIX(this, box, groupNum);
  sourceNum = box.num();
  SourceGroup = groupNum;
  // A box whose time is over looks open like a claimed one; only canSign lights the mark and
  // enables the button.
  const bool open = box.state() == State::hasSign || box.state() == State::timeOver;
  picture->sprite = open ? boxOpenSprite : boxSprite;
  canReceiveImage->setActive(box.state() == State::canSign);
  button->setEnabled(box.state() == State::canSign);
  days->setText(str(sourceNum, "天"));
  get<GetItemId>()->InitId(box.reward_size() ? box.reward(0).itemid() : 0);
}

void SourceBtn::ClickSourceBtn() {
  HOTFIX(this);
  if (!WelfareManager::mayClaim(MSG::SginSourceRewardReq)) return;
  SginSourceRewardReq request;
  request.set_signgroup(SourceGroup);
  request.set_signnum(sourceNum);
  if (!Net::sendOnce(request, {MSG::SginGroupListRes})) return;
  picture->sprite = boxOpenSprite;
  // The picture above was changed ahead of any answer. The list asked for here comes back through
  // SourcePanel to SourceInit, which sets the state the server really holds.
  WelfareManager::requestSignList(SourceGroup);
}
