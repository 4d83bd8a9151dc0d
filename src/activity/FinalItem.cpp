/*
 * Shows the reward of one ticket level and whether it is locked, ready or already taken. init sets
 * all of this from the row, and waits later reads the answer back from the visible claim button.
 */
#include "activity/FinalItem.h"

#include "activity/ActiveTicket.h"
#include "core/coloured.h"
#include "core/tables/activity.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "ui/GetItemId.h"

MEMBERS(FinalItem, Component, init, onClickGetReward, levelText, tip, iconVip, btnVipGet, vipObj, lockObj,
        getOverObj, levelTip, prize)

void FinalItem::init(Row<ActiveTicketJsonData> info) {
  HOTFIX(this, info);
  this->info = info;
  // At nowLevel 10 an unlocked reward of level 10 can be taken. vipGetOver then decides between
  // the button and the mark for taken, so the two never show together.
  const bool mayTake = info->nowLevel >= info->level && !info->locked;
  levelTip->setActive(info->level == info->nowLevel);
  vipObj->setActive(!info->RewardVip().empty());
  lockObj->setActive(info->locked);
  getOverObj->setActive(mayTake && info->vipGetOver);
  btnVipGet->object().setActive(mayTake && !info->vipGetOver);
  levelText->setText(str(info->level));
  tip->setText("购买" + coloured("#fff32b", ActiveTicket::getActivityName()) + ",完成所有等级即可解锁" +
               coloured("#51cc5a", info->name2));
  reward.show(*iconVip, info->RewardVip(), info->rewardIcon2);
  // An empty reward has no first entry to read, hence the 0.
  prize->InitId(info->RewardVip().empty() ? 0 : info->RewardVip().begin()->first);
}

bool FinalItem::waits() const {
  return btnVipGet->object().active();
}

void FinalItem::onClickGetReward(int type) {
  HOTFIX(this, type);
  claimPassReward(info->level, type);
}
