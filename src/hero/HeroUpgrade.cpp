/*
 * Fills the window of one hero with his stars, skills, favour and the price of the next star, and
 * a second window that celebrates a star. show does the main work: it remembers the hero and his
 * place in the list, and refresh calls it again with the current data. The upgrade button only
 * makes a request, and the arrows leave the change of hero to HeroEditManager. The celebration is
 * filled by both show and celebrate, but only celebrate opens it.
 */
#include "hero/HeroUpgrade.h"

#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/coloured.h"
#include "core/ids.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroEditManager.h"
#include "hero/HeroManagerPlus.h"
#include "hero/heroStars.h"
#include "hero/skills.h"
#include "net/messageValue.h"
#include "ui/EffectsManager.h"

MEMBERS(HeroUpgrade, Component, show, onClickUpgrade, clickArrow, onClickClose, celebrate, showUpgradeMsg,
        closeUpgradeMsg, parseSkillDescribe, currentInfo, index, blocktoclose, effMang, upgradeEffMang, stars,
        upgradeStars, costContent, btnUpgrade, btnFull, lbtn, rbtn, heroIcon, upgradeIcon, favorExpProc,
        heroName, skillTip, favorLevel, favorExp, favorAttr, upgradeName, upgradeAttrTip, starAttrs)

void HeroUpgrade::show(Shared<const HeroInfo> info, Shared<const HeroFavor> favor, int index) {
  HOTFIX(this, info, favor, index);
  const auto row = HeroStarJsonData::star(info->modelid(), info->star());
  // Without a row for this star the window keeps the hero and index it had.
  if (!row) return;
  // Has to come before currentInfo is replaced, as it compares the old star with the new one.
  if (currentInfo && currentInfo->star() != info->star()) meansAnew(*btnUpgrade);  // at another price
  currentInfo = info;
  this->index = index;
  lbtn->setActive(index > 0);
  // With five cards, index 0 hides the left arrow and index 4 the right one; a single card hides
  // both.
  rbtn->setActive(index < HeroEditManager::instance->getCardCount() - 1);
  heroName->setText(row->F_hero_name);
  heroIcon->sprite = AssetsManager::LoadHeroSprite(row->F_hero_model);
  skillTip->setText(skillsOf(*info));
  showStars(*stars, info->star());
  showFavor(*favor);
  showStarSkills();
  const ItemCounts cost = starCost(info->modelid(), info->star());
  showStarCost(*costContent, cost);
  // An empty price is taken to mean that no star is left to buy, so either the button or the full
  // sign shows.
  btnUpgrade->setActive(!cost.empty());
  btnFull->setActive(cost.empty());
  fillUpgradeMsg(*info);
  // refresh comes through here too, and a window that is open already must not be opened again.
  if (!isOpen()) effMang->Open(nullptr, true, nullptr);
}

void HeroUpgrade::showFavor(const HeroFavor& favor) {
  const auto row = HeroFavorJsonData::getItemData(tableKey(favor.modelid(), favor.level()));
  // A missing row and one that asks for 0 both count as full. Otherwise the bar shows the share:
  // 30 of 120 gives 0.25.
  const int needed = row ? int(row->f_hero_favor_exp) : 0;
  favorLevel->setText(str("等级", favor.level()));
  favorExp->setText(needed > 0 ? str(coloured("#E8633E", favor.exp()), "/", needed) : "已满");
  favorExpProc->fillAmount = needed > 0 ? float(favor.exp()) / float(needed) : 1;
  favorAttr->setText(row ? skillText(*row) : "");
}

// Stars to come don't tell yet what they bring.
void HeroUpgrade::showStarSkills() {
  // Stars count from 1, the texts from 0. For a hero with three stars, texts 0 to 2 are solid and
  // the others half transparent.
  for (int star = 1; star <= int(starAttrs.size()); ++star) {
    const auto row = HeroStarJsonData::star(currentInfo->modelid(), star);
    const bool reached = star <= currentInfo->star();
    Text& skill = *starAttrs[size_t(star - 1)];
    skill.setText(!row ? "" : reached ? skillText(*row) : str(star, "星解锁属性"));
    skill.color.a = reached ? 1 : 0.5f;
  }
}

void HeroUpgrade::onClickUpgrade() {
  HOTFIX(this);
  if (currentInfo) HeroManagerPlus::requestStar(*currentInfo);
}

void HeroUpgrade::clickArrow(int deltaId) {
  HOTFIX(this, deltaId);
  if (deltaId) HeroEditManager::instance->checkNextSec(index + deltaId);
}

void HeroUpgrade::onClickClose() {
  HOTFIX(this);
  effMang->Close(nullptr, false);
}

void HeroUpgrade::hide() {
  // Turns both windows off directly instead of going through Close.
  for (const auto& window : {effMang, upgradeEffMang}) window->Node->setActive(false);
}

void HeroUpgrade::refresh() {
  // Looked up again by id, because currentInfo is still the object from the last show. There must
  // have been one before this call.
  const auto* info = HeroManagerPlus::heroInfos.get(currentInfo->id());
  if (!info) return onClickClose();
  show(*info, HeroManagerPlus::favorOf((*info)->modelid()), index);
}

bool HeroUpgrade::isOpen() const {
  return effMang->Plan->activeInScene();
}

bool HeroUpgrade::isOpenFor(int hero) const {
  // show sets currentInfo before it opens the window, so asking isOpen first keeps an unset one
  // from being read.
  return isOpen() && currentInfo->id() == hero;
}

// --- The celebration ---

void HeroUpgrade::celebrate(const HeroInfo& info) {
  HOTFIX(this, info);
  fillUpgradeMsg(info);
  showUpgradeMsg();
}

void HeroUpgrade::fillUpgradeMsg(const HeroInfo& info) {
  const auto row = HeroStarJsonData::star(info.modelid(), info.star());
  if (!row) return;
  upgradeName->setText(row->F_hero_name);
  upgradeIcon->sprite = AssetsManager::LoadHeroSprite(row->F_hero_model);
  upgradeAttrTip->setText(skillsOf(info));
  showStars(*upgradeStars, info.star());
}

void HeroUpgrade::showUpgradeMsg() {
  HOTFIX(this);
  constexpr float least = 1;
  upgradeEffMang->Open(mine([this] {
                         blocktoclose = least;
                         MusicManager::play(Sound::starUp);
                       }),
                       true, nullptr);
}

void HeroUpgrade::frame(float seconds) {
  // May end a little below 0, hence the test for <= 0 below. Frames of 0.25 seconds take four
  // steps from 1 to 0.
  if (blocktoclose > 0) blocktoclose -= seconds;
}

void HeroUpgrade::closeUpgradeMsg() {
  HOTFIX(this);
  // A tap that comes too early is dropped, not kept for later.
  if (blocktoclose <= 0) upgradeEffMang->Close(nullptr, false);
}
