/*
 * Turns the table of relations into cards and sentences. membersOf resolves the heroes of a
 * relation and showMembers draws them, while bondText and showConditions leave the wording to
 * HeroUpgrade::parseSkillDescribe. Unknown relations give empty results.
 */
#include "hero/bonds.h"

#include "core/parse.h"
#include "engine/text.h"
#include "hero/HeroModelCard.h"
#include "hero/HeroUpgrade.h"
#include "ui/itemCell.h"

std::vector<Row<HeroStarJsonData>> membersOf(int relation) {
  std::vector<Row<HeroStarJsonData>> members;
  if (const auto row = HeroRelationMainJsonData::getItemData(relation))
    for (const std::string& model : split(row->f_hero_ids, ':'))
      if (const auto hero = HeroStarJsonData::star(wholeNumber(model).value_or(0), 1))
        members.push_back(hero);
  return members;
}

void showMembers(SceneObject& row, int relation) {
  const auto members = membersOf(relation);
  for (size_t i = 0; i < members.size(); ++i) {
    SceneObject& card = cellAt(row, int(i));
    card.setActive(true);
    card.get<HeroModelCard>()->init(members[i], ModelType::Introduce, {});
  }
  // Tells the row how many cells are in use now, as an earlier relation may have had more members.
  endCells(row, int(members.size()));
}

std::string bondName(int relation) {
  const auto row = HeroRelationMainJsonData::getItemData(relation);
  return row ? std::string(row->f_name) : "";
}

std::string bondText(int relation, const std::vector<int>& conditions) {
  const auto* rows = HeroRelationConditionJsonData::heroRelationConDic.get(relation);
  std::vector<std::string> properties;
  // Conditions without a row or a property add nothing; if none is left, the result is empty.
  for (const int id : conditions)
    if (const auto row = HeroRelationConditionJsonData::getItemData(id); row && !row->f_property.empty())
      properties.push_back(row->f_property);
  if (!rows || properties.empty()) return "";
  // The second condition's sentence describes all of them together.
  const int description = rows->at(std::min<size_t>(1, rows->size() - 1))->F_skill_describe_id;
  return HeroUpgrade::parseSkillDescribe(properties, description, -1, "");
}

void showConditions(SceneObject& rows, int relation) {
  const auto* conditions = HeroRelationConditionJsonData::heroRelationConDic.get(relation);
  const int count = conditions ? int(conditions->size()) : 0;
  // Unlike bondText, each line has its own sentence and only its own values, not the sum.
  for (int i = 0; i < count; ++i) {
    const HeroRelationConditionJsonData& row = *conditions->at(size_t(i));
    SceneObject& line = cellAt(rows, i);
    line.setActive(true);
    line.find("condition")->get<Text>()->setText(row.f_des);
    line.find("gain")->get<Text>()->setText(
        HeroUpgrade::parseSkillDescribe({row.f_property}, row.F_skill_describe_id, -1, ""));
  }
  endCells(rows, count);
}
