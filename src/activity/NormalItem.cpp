/*
 * Draws one level of the pass from its row and passes on the clicks on it. init derives what is
 * shown from the level reached, the taken flags and the lock; showUnlock later lifts a lock that
 * init drew because of toUnlock. Claims go to claimPassReward, and details to the ActiveTicket
 * window, with DetailBtn turning press and release into onClickDetail calls.
 */
#include "activity/NormalItem.h"

#include "activity/ActiveTicket.h"
#include "activity/TicketEffectManager.h"
#include "core/tables/activity.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"

MEMBERS(NormalItem, Component, init, showUnlock, onClickGetReward, onClickDetail, GetCanToGet, levelText,
        numNormal, numVip, iconNormal, iconVip, btnNormalGet, btnVipGet, btnDetailNormal, btnDetailVip,
        normalObj, vipObj, normalBase, vipBase, normalOverTip, vipOverTip, lockObj, levelTip, unlockEffect)
MEMBERS(DetailBtn, Component, type, item)

void NormalItem::init(Row<ActiveTicketJsonData> info, bool toUnlock) {
  HOTFIX(this, info, toUnlock);
  this->info = info;
  // toUnlock draws the lock even when the row is no longer locked, so that showUnlock has
  // something to take away.
  const bool attained = info->nowLevel >= info->level, locked = toUnlock || info->locked;
  const bool normalOver = attained && info->normalGetOver, vipOver = attained && info->vipGetOver && !locked;
  // This leaves the lock out on purpose: at level 5 of 7 with the paid reward untaken it is true,
  // yet the button below stays hidden while locked.
  canToGet = attained && !info->vipGetOver;
  normalObj->setActive(!info->RewardNormal().empty());
  vipObj->setActive(!info->RewardVip().empty());
  levelTip->setActive(info->level == info->nowLevel);
  normalBase->setActive(!normalOver);
  normalOverTip->setActive(normalOver);
  btnNormalGet->setActive(attained && !normalOver);
  vipBase->setActive(!vipOver);
  vipOverTip->setActive(vipOver);
  btnVipGet->setActive(canToGet && !locked);
  lockObj->setActive(locked);
  unlockEffect->object().setActive(false);

  levelText->setText(str(info->level));
  numNormal->setText(countOf(info->RewardNormal()));
  numVip->setText(countOf(info->RewardVip()));
  normalReward.show(*iconNormal, info->RewardNormal(), info->rewardIcon1);
  vipReward.show(*iconVip, info->RewardVip(), info->rewardIcon2);
}

// The paid one does so from the purchase on, before its button has appeared.
bool NormalItem::waits() const {
  return btnNormalGet->active() || (canToGet && !info->locked);
}

void NormalItem::showUnlock(float delay) {
  HOTFIX(this, delay);
  lockObj->setActive(false);
  // The lock goes at once, the button waits for the callback, which reads canToGet as it is by
  // then.
  unlockEffect->show(mine([this] { btnVipGet->setActive(canToGet); }), delay);
}

void NormalItem::onClickGetReward(int type) {
  HOTFIX(this, type);
  claimPassReward(info->level, type);
}

void NormalItem::onClickDetail(int type) {
  HOTFIX(this, type);
  enum { normal, paid };
  const Ref<ActiveTicket> window = ActiveTicket::instance;
  if (!window) return;
  if (type != normal && type != paid) return window->hideDetail();
  window->showDetail(info, type == paid ? btnDetailVip : btnDetailNormal, type);
}

void DetailBtn::OnPointerDown(const PointerEvent&) {
  if (item) item->onClickDetail(type);
}

void DetailBtn::OnPointerUp(const PointerEvent&) {
  if (item) item->onClickDetail(-1);
}
