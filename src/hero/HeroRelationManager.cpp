/*
 * Lists the rows of the bond table as cells and shows the conditions of the selected one. show
 * fills the cells, selects the first and opens the window; a click on a cell climbs to the manager
 * above it and ends in the same onSelect. The manager remembers the marked cell, so that it can
 * take the mark away when the selection moves.
 */
#include "hero/HeroRelationManager.h"

#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "hero/bonds.h"
#include "ui/itemCell.h"

MEMBERS(HeroRelationManager, Component, instance, show, Close, onSelect, currentRelation, effMang,
        listContent, skillListContent, mainSkill)
MEMBERS(HeroRelationListCell, Component, init, setSelect, onClick, getConList, getDescribe, relationId, title,
        listContent, secTag)

Ref<HeroRelationManager> HeroRelationManager::instance;

void HeroRelationManager::created() {
  instance = this;
}

void HeroRelationManager::show(Ref<EffectsManager> effMang) {
  HOTFIX(this, effMang);
  // The parameter hides the member of the same name, so the window's own effects have to be
  // fetched through this.
  if (!effMang) effMang = this->effMang;
  int count = 0;
  for (const auto& [id, relation] : HeroRelationMainJsonData::dataDic) {
    HeroRelationListCell& cell = *cellAt(*listContent, count++).get<HeroRelationListCell>();
    cell.object().setActive(true);
    cell.init(id);
    // count has already gone up above, so 1 means the first cell. It is selected after its init,
    // which would take the mark away again.
    if (count == 1) onSelect(id, cell);
  }
  endCells(*listContent, count);
  object().setActive(true);
  effMang->Open(nullptr, true, nullptr);
}

void HeroRelationManager::Close() {
  HOTFIX(this);
  effMang->Close(nullptr, false);
}

void HeroRelationManager::onSelect(int relationId, Ref<HeroRelationListCell> cell) {
  HOTFIX(this, relationId, cell);
  if (currentRelation) currentRelation->setSelect(false);
  currentRelation = cell;
  cell->setSelect(true);
  mainSkill->setText("关系条件");
  showConditions(*skillListContent, relationId);
}

// --- HeroRelationListCell ---

void HeroRelationListCell::init(int relationId) {
  HOTFIX(this, relationId);
  // The field must be set here, as onClick and both getters work from it later.
  this->relationId = relationId;
  title->setText(bondName(relationId));
  showMembers(*listContent, relationId);
  setSelect(false);
}

void HeroRelationListCell::setSelect(bool selected) {
  HOTFIX(this, selected);
  secTag->setActive(selected);
}

void HeroRelationListCell::onClick() {
  HOTFIX(this);
  object().inParents<HeroRelationManager>()->onSelect(relationId, this);
}

std::vector<std::string> HeroRelationListCell::getConList() const {
  HOTFIX_VALUE(this);
  std::vector<std::string> texts;
  // An id without an entry gives an empty list.
  if (const auto* rows = HeroRelationConditionJsonData::heroRelationConDic.get(relationId))
    for (const auto& row : *rows) texts.push_back(row->f_des);
  return texts;
}

std::string HeroRelationListCell::getDescribe() const {
  HOTFIX_VALUE(this);
  const auto relation = HeroRelationMainJsonData::getItemData(relationId);
  return relation ? std::string(relation->F_des) : "";
}
