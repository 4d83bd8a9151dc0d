#include "hero/HeroCultivate.h"

#include "core/coloured.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/heroCellNode.h"
#include "hero/skills.h"

MEMBERS(HeroCultivate, Component, Init, DefaultSelection, type, levelBoard, favorExpProc, levelTip,
        levelSkill, StarSkill, exp)

void HeroCultivate::Init(Ref<SceneObject> target, int type) {
  HOTFIX(this, target, type);
  this->type = type;
  object().setActive(bool(target));
  if (target) DefaultSelection(target->get<heroCellNode>());
}

void HeroCultivate::DefaultSelection(Ref<heroCellNode> CellCard) {
  HOTFIX(this, CellCard);
  show(*CellCard->HeroCellMessage(), type);
}

void HeroCultivate::show(const HeroBaseMessage& hero, int type) {
  const HeroFavor& favor = *hero.favor;
  const auto level = HeroFavorJsonData::getItemData(tableKey(favor.modelid(), favor.level()));
  const auto star = HeroStarJsonData::star(hero.info->modelid(), hero.info->star());
  levelTip->setText(str(favor.level(), "级"));
  levelSkill->setText(level ? skillText(*level) : "");
  StarSkill->setText(star ? skillText(*star) : "");
  const int needed = level ? int(level->f_hero_favor_exp) : 0;
  levelBoard->setActive(type == 1 && needed > 0);
  exp->setText(str(coloured("#F6FF9D", favor.exp()), "/", needed));
  favorExpProc->fillAmount = needed > 0 ? float(favor.exp()) / float(needed) : 1;
}
