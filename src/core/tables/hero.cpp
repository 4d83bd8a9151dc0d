/*
 * Files the hero tables and builds the indexes that join a hero with a star, a level or an item. A
 * hero's star rows share one inner map, and the row at its front also settles whether the hero
 * recommends tasks. Levels and items use joined text keys instead, and a second row for the same
 * hero and item is refused.
 */
#include "core/tables/hero.h"

#include "core/parse.h"

FILED_BY(HeroRelationMainJsonData, id)
FILED_BY(HeroDrawConfigJsonData, id)
FILED_BY(HeroDrawInfoJsonData, id)
FILED_BY(HeroDrawPreviewJsonData, f_reward_id)
FILED_BY(SkillDescribeJsonData, id)

ROW_MEMBERS(HeroStarJsonData, Actions, Scale, RecommendTaskdataDic, getItemData, star)
ROW_MEMBERS(HeroFavorJsonData, maxLevelDataDic, getItemData)
ROW_MEMBERS(HeroItemExpJsonData, HeroItemDic)
ROW_MEMBERS(HeroRelationConditionJsonData, heroRelationConDic, getItemData)

LOOKED_UP_BY(HeroFavorJsonData, const std::string&)
LOOKED_UP_BY(HeroRelationConditionJsonData, int)

void HeroStarJsonData::init() {
  HOTFIX(this);
  Row<HeroStars>& stars = dataDic[f_hero_id];
  // This must be settled before the map is made, since begin() of an empty map has no row to
  // compare. The comparison lets the front row count as first again when it is filed once more.
  const bool first = !stars || stars->begin()->second == self();
  if (!stars) stars = std::make_shared<HeroStars>();
  (*stars)[F_hero_star] = self();
  if (first) recommend();
  actions = threeNames(F_action);
}

void HeroStarJsonData::recommend() {
  // Only a column that is present but empty means that the hero recommends nothing; an absent one
  // goes on to given().
  if (!F_recommend_proportion.absent() && F_recommend_proportion.empty()) return;
  addOnce(RecommendTaskdataDic, f_hero_id);
  const auto pieces = split(F_recommend_proportion.given(), ',');
  if (pieces.size() < 2) throw std::invalid_argument("\"" + F_recommend_proportion + "\" are no two numbers");
  scale = {needDecimalNumber(pieces[0]), needDecimalNumber(pieces[1])};
}

Row<const HeroStars> HeroStarJsonData::getItemData(int heroId) {
  HOTFIX_VALUE(heroId);
  return lookUp(dataDic, heroId);
}

Row<HeroStarJsonData> HeroStarJsonData::star(int heroId, int star) {
  const auto stars = getItemData(heroId);
  return stars ? lookUp(*stars, star) : nullptr;
}

void HeroFavorJsonData::init() {
  HOTFIX(this);
  dataDic[tableKey(f_hero_id, f_favor_lv)] = self();
  // Insert leaves a known top level alone, so levels 1, 3, 2 end with 3 in whatever order they
  // come.
  int& top = maxLevelDataDic.insert({f_hero_id, f_favor_lv}).first->second;
  top = std::max(top, f_favor_lv);
}

void HeroItemExpJsonData::init() {
  HOTFIX(this);
  addOnce(dataDic[f_hero_id], self());
  const auto [place, first] = HeroItemDic.insert({tableKey(f_hero_id, f_item_id), self()});
  // The same row may be filed again; only a different row under the key is an error.
  if (!first && place->second != self())
    throw std::invalid_argument("hero and item " + tableKey(f_hero_id, f_item_id) + " are there already");
}

void HeroRelationConditionJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  addOnce(heroRelationConDic[f_relation_id], self());
}
