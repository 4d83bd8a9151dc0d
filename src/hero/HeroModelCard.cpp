/*
 * Fills one card from a hero's table row, or as an empty place when there is no row, and passes
 * taps on. init sets the ids, the picture and the signs that fit the mode, and a tap goes to the
 * chosen callback or to the dispatch window.
 */
#include "hero/HeroModelCard.h"

#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "hero/HeroRealationDispatch.h"

MEMBERS(HeroModelCard, Component, init, setSelect, onClickModel, onClickSite, ModelId, RelationId,
        ConditionId, modelId, relationId, conditionId, heroicon, add, Null, kuang, secTag, heroName)

void HeroModelCard::init(Row<HeroStarJsonData> info, ModelType modeType, std::vector<int> condition) {
  HOTFIX(this, info, modeType, condition);
  modelId = info ? int(info->f_hero_id) : -1;
  relationId = info ? int(info->F_hero_relation_main) : -1;
  conditionId = std::move(condition);
  heroicon->object().setActive(bool(info));
  // Without a row the sprite of an earlier hero stays loaded, but its object is already off.
  if (info) heroicon->sprite = AssetsManager::LoadHeroHeadSprite(info->F_hero_icon);
  heroName->setText(info ? std::string(info->F_hero_name) : "");
  setSelect(false);
  kuang->setActive(modeType != ModelType::Icon);
  // Without a row exactly one of the two shows: add for Worker, Null for the other modes. With a
  // row neither does.
  add->setActive(modeType == ModelType::Worker && !info);
  Null->setActive(modeType != ModelType::Worker && !info);
}

void HeroModelCard::setSelect(bool selected) {
  HOTFIX(this, selected);
  secTag->setActive(selected);
}

void HeroModelCard::onClickModel() {
  HOTFIX(this);
  if (chosen) chosen();
}

void HeroModelCard::onClickSite() {
  HOTFIX(this);
  if (HeroRealationDispatch::instance) HeroRealationDispatch::instance->show(nullptr);
}
