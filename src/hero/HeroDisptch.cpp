#include "hero/HeroDisptch.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroModelCard.h"
#include "hero/HeroUpgrade.h"
#include "hero/bonds.h"
#include "hero/dispatch.h"
#include "hero/heroStars.h"
#include "hero/skills.h"
#include "net/messageValue.h"
#include "ui/itemCell.h"

MEMBERS(HeroDisptch, Component, instance, show, Close, showModelSelect, onSelectCard, requestHeroList,
        updateCardList, updateRelationList, currentModel, currentCard, effMang, modelRect, modelContent,
        cardContent, emptyNode, rdesContent, relationIcons, cardAttrDes, cardSkill, cardRelationName)

Ref<HeroDisptch> HeroDisptch::instance;

void HeroDisptch::created() {
  instance = this;
}

void HeroDisptch::show(int modelId, std::vector<int> exlist, bool update) {
  HOTFIX(this, modelId, exlist, update);
  std::vector<Row<HeroStarJsonData>> models;
  for (const auto& [model, stars] : HeroStarJsonData::dataDic)
    if (const auto row = HeroStarJsonData::star(model, 1);
        row && (model == modelId || !std::ranges::count(exlist, model)))
      models.push_back(row);
  std::stable_partition(models.begin(), models.end(), [](const Row<HeroStarJsonData>& row) {
    return HeroManagerPlus::heroModels.contains(row->f_hero_id);
  });
  Ref<HeroModelCard> chosen;
  for (size_t i = 0; i < models.size(); ++i) {
    HeroModelCard& card = *cellAt(*modelContent, int(i)).get<HeroModelCard>();
    card.object().setActive(true);
    card.init(models[i], ModelType::Introduce, {});
    card.chosen = mine([this, one = Ref(card)] { showModelSelect(one); });
    if (i == 0 || models[i]->f_hero_id == modelId) chosen = card;
  }
  endCells(*modelContent, int(models.size()));
  object().setActive(true);
  if (chosen) showModelSelect(chosen);
  if (!update) modelRect->toStart();
  if (chosen) modelRect->reveal(chosen->object());
  effMang->Open(nullptr, true, nullptr);
}

void HeroDisptch::Close() {
  HOTFIX(this);
  effMang->Close(nullptr, false);
}

void HeroDisptch::showModelSelect(Ref<HeroModelCard> target) {
  HOTFIX(this, target);
  if (currentModel) currentModel->setSelect(false);
  currentModel = target;
  target->setSelect(true);
  const auto row = HeroStarJsonData::star(target->ModelId(), 1);
  const auto skill = SkillDescribeJsonData::getItemData(row->F_skill_id);
  cardAttrDes->setText(skill ? std::string(skill->F_skill_title) : "");
  cardSkill->setText(skillText(*row));
  updateCardList();
  updateRelationList(target->RelationId());
}

// --- The player's own ---

void HeroDisptch::requestHeroList() {
  HOTFIX(this);
  HeroManagerPlus::requestHeroList(1);
}

void HeroDisptch::updateCardList() {
  HOTFIX(this);
  onSelectCard(nullptr, nullptr);
  int count = 0;
  for (const auto& [id, hero] : HeroManagerPlus::heroInfos) {
    if (hero->modelid() != currentModel->ModelId() || !HeroStarJsonData::star(hero->modelid(), hero->star()))
      continue;
    SceneObject& card = cellAt(*cardContent, count++);
    showCard(card, hero);
    if (count == 1) onSelectCard(hero, card);
  }
  endCells(*cardContent, count);
  emptyNode->setActive(count == 0);
}

void HeroDisptch::showCard(SceneObject& card, const Shared<const HeroInfo>& hero) {
  const auto row = HeroStarJsonData::star(hero->modelid(), hero->star());
  const std::string work = workplaceOf(*hero);
  card.setActive(true);
  card.find("board/secMask/icon")->get<Image>()->sprite = AssetsManager::LoadHeroHeadSprite(row->F_hero_icon);
  card.find("board/name")->get<Text>()->setText(row->F_hero_name);
  card.find("attr")->get<Text>()->setText(
      HeroUpgrade::parseSkillDescribe({row->f_property}, row->F_skill_id, 1, ""));
  card.find("board/sectag")->setActive(false);
  card.find("board/building")->setActive(!work.empty());
  card.find("board/building/buildingname")->get<Text>()->setText(work);
  showStars(*card.find("board/starboard"), hero->star());
  Button& board = *card.find("board")->get<Button>();
  board.click.clear();
  board.click.add(mine([this, hero, one = Ref(card)] { onSelectCard(hero, one); }));
}

void HeroDisptch::onSelectCard(Shared<const HeroInfo> info, Ref<SceneObject> target) {
  HOTFIX(this, info, target);
  if (currentCard) currentCard->find("board/sectag")->setActive(false);
  currentCard = target;
  if (!target) return;
  target->find("board/sectag")->setActive(true);
  cardSkill->setText(skillsOf(*info));
}

// --- The bond ---

void HeroDisptch::updateRelationList(int relationId) {
  HOTFIX(this, relationId);
  cardRelationName->setText(bondName(relationId));
  showMembers(*relationIcons, relationId);
  showConditions(*rdesContent, relationId);
}
