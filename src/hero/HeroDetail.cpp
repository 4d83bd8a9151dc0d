#include "hero/HeroDetail.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroBaseUpdate.h"
#include "hero/skills.h"

MEMBERS(HeroDetail, BaseWindow, (init, void(int), void(Shared<const HeroBaseMessage>)), Close, initover,
        HeroSpineParent, desc, starSkillText, levelSkillText, levelText, nameText, heroRareBoard)

void HeroDetail::init(int itemid) {
  HOTFIX(this, itemid);
  const auto card = ItemJsonData::getItemData(itemid);
  show(card ? int(card->F_parameter) : 0);
}

void HeroDetail::init(Shared<const HeroBaseMessage> hero) {
  HOTFIX(this, hero);
  show(hero->info->modelid());
}

void HeroDetail::show(int model) {
  constexpr int highest = 5;
  const auto first = HeroStarJsonData::star(model, 1), best = HeroStarJsonData::star(model, highest);
  const int* top = HeroFavorJsonData::maxLevelDataDic.get(model);
  initover = first && best && top;
  if (!initover) return;
  portrait.show(model, *HeroSpineParent, 1.2f);
  nameText->setText(first->F_hero_name);
  heroRareBoard->sprite = AssetsManager::LoadHeroTitleSprite(first->F_quality);
  desc->setText(first->F_describe);
  starSkillText->setText(skillText(*best));
  levelText->setText(str(*top, "级"));
  levelSkillText->setText(skillText(*HeroFavorJsonData::getItemData(tableKey(model, *top))));
}

bool HeroDetail::opens(Ref<UBuilding>) {
  if (initover) object().setActive(true);
  return initover;
}

void HeroDetail::closed() {
  portrait.putAway();
}

void HeroDetail::Close() {
  HOTFIX(this);
  HideWindow(true, nullptr, false);
}
