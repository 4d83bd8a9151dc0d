#include "hero/HeroDetail.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "hero/HeroUpgrade.h"

MEMBERS(HeroDetail, BaseWindow, init, Close, HeroSpineParent, desc, starSkillText, levelSkillText, levelText,
        nameText, heroRareBoard, ShowWindow)

void HeroDetail::init(int model) {
  HOTFIX(this, model);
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

void HeroDetail::ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback,
                            bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, manager, callback, FromMainUI, RequestCallback);
  if (!initover) return;
  object().setActive(true);
  BaseWindow::ShowWindow(type, needEffect, manager, callback, FromMainUI, RequestCallback);
}

void HeroDetail::Close() {
  HOTFIX(this);
  HideWindow(true, mine([this] { portrait.putAway(); }), false);
}
