/*
 * Shows who works in a building, which bonds the building's heroes can form and what the chosen
 * hero contributes. A reply from the server first fills the two maps, by model and by place,
 * because the cards and texts built afterwards read them. The bond panels come next, and then one
 * card is chosen, which leads through onSelectCard() and show() to the places and the skill texts.
 * A click on a bond card enters that path at onSelectCard(), while a click on a place hands over
 * to heroRealationDispatch.
 */
#include "hero/HeroMain.h"

#include <set>

#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroModelCard.h"
#include "hero/HeroRealationDispatch.h"
#include "hero/bonds.h"
#include "hero/skills.h"
#include "net/messageValue.h"
#include "ui/itemCell.h"

MEMBERS(HeroMain, Component, instance, heroRealationDispatch, UpdateHeroRelationList, onSelectCard, show,
        UpdateDoing, DefaultSelection, onClickDoing, inBuildingHero, inBuildingHeroList, currentModel,
        relationContent, DoingContent, detailNode, emptyNode, skillObj, skillTip, relationSkillTip)

Ref<HeroMain> HeroMain::instance;

void HeroMain::created() {
  instance = this;
}

// Places keep their numbers, also when the list names a hero who isn't known.
void HeroMain::UpdateHeroRelationList(Shared<const HeroRelationBuildingRes> reply) {
  HOTFIX(this, reply);
  // The model is remembered, not the card: cells are filled anew below, so the same card may soon
  // show somebody else.
  const int before = currentModel ? currentModel->ModelId() : -1;
  inBuildingHero.clear();
  inBuildingHeroList.clear();
  for (int place = 0; place < reply->heroid_size(); ++place) {
    const auto* hero = HeroManagerPlus::heroInfos.get(reply->heroid(place));
    // Skipping leaves a gap and doesn't move the others up: for ids 7, 99, 8 with 99 unknown,
    // places 0 and 2 are taken and 1 stays empty.
    if (!hero || !HeroStarJsonData::star((*hero)->modelid(), 1)) continue;
    // Should a model occur twice, both places are kept, but the lookup by model holds the later
    // hero.
    inBuildingHero[(*hero)->modelid()] = inBuildingHeroList[place] = *hero;
  }

  Ref<HeroModelCard> chosen;
  std::set<std::string> shown;
  for (const HeroRelationInfo& relation : reply->relations()) {
    // Relations with the same content are shown once, recognised by their serialized bytes. An
    // unknown relation fails the first test and never enters the set, so the size of the set
    // always gives the next free cell: A, B, A, C fill cells 0, 1 and 2.
    if (!HeroRelationMainJsonData::getItemData(relation.relationid()) ||
        !shown.insert(relation.SerializeAsString()).second)
      continue;
    SceneObject& panel = cellAt(*relationContent, int(shown.size()) - 1);
    panel.setActive(true);
    showRelation(panel, relation);
    // The first card with a hero is the fallback; a card of the model chosen before replaces it.
    // If that model appears in several bonds, the last of its cards wins.
    for (HeroModelCard* card : panel.inChildren<HeroModelCard>())
      if (card->ModelId() > 0 && (!chosen || card->ModelId() == before)) chosen = card;
  }
  endCells(*relationContent, int(shown.size()));
  // Also called when no card was found, to clear the old selection and its texts.
  onSelectCard(chosen);
}

void HeroMain::UpdateDoing() {
  HOTFIX(this);
  // The number of places is fixed by the children of DoingContent. A place without a hero is still
  // set up, so that it can be clicked to bring somebody in.
  for (int place = 0; place < DoingContent->childCount(); ++place) {
    const auto hero = inBuildingHeroList.find(place);
    const bool taken = hero != inBuildingHeroList.end();
    HeroModelCard& card = *DoingContent->child(place).get<HeroModelCard>();
    card.init(taken ? HeroStarJsonData::star(hero->second->modelid(), 1) : nullptr, ModelType::Worker, {});
    // The id is copied into the handler, which therefore doesn't depend on the maps when the click
    // comes.
    card.chosen = mine([this, id = taken ? hero->second->id() : -1] { onClickDoing(id); });
  }
}

void HeroMain::onClickDoing(int infoId) {
  HOTFIX(this, infoId);
  heroRealationDispatch->UpdateHeroList(infoId);
}

// A member who doesn't work here leaves his card empty.
void HeroMain::showRelation(SceneObject& panel, const HeroRelationInfo& relation) {
  panel.find("ListTitle/TitleName")->get<Text>()->setText(bondName(relation.relationid()));
  SceneObject& content = *panel.find("content");
  // All cards of a bond get the same list of fulfilled conditions.
  const std::vector<int> met(relation.conditionid().begin(), relation.conditionid().end());
  const auto members = membersOf(relation.relationid());
  for (size_t i = 0; i < members.size(); ++i) {
    HeroModelCard& card = *cellAt(content, int(i)).get<HeroModelCard>();
    card.object().setActive(true);
    card.init(hasModel(members[i]->f_hero_id) ? members[i] : nullptr, ModelType::Introduce, met);
    // Set again on each refill, because the cell may have served another bond before.
    card.chosen = mine([this, one = Ref(card)] { onSelectCard(one); });
  }
  endCells(content, int(members.size()));
}

void HeroMain::onSelectCard(Ref<HeroModelCard> target) {
  HOTFIX(this, target);
  // The old card is released before the new one is marked. When both are the same card, the other
  // order would leave it unmarked.
  if (currentModel) currentModel->setSelect(false);
  currentModel = target;
  if (target) target->setSelect(true);
  show(target);
}

void HeroMain::show(Ref<HeroModelCard> target) {
  HOTFIX(this, target);
  UpdateDoing();
  detailNode->setActive(!inBuildingHero.empty());
  emptyNode->setActive(inBuildingHero.empty());
  // The check must come before DefaultSelection(), whose lookup with at() throws for a model that
  // isn't in the building.
  if (target && hasModel(target->ModelId())) return DefaultSelection(target);
  skillObj->init(nullptr, ModelType::Icon, {});
  skillTip->setText("");
  relationSkillTip->setText("");
}

void HeroMain::DefaultSelection(Ref<HeroModelCard> card) {
  HOTFIX(this, card);
  const std::string gain = bondText(card->RelationId(), card->ConditionId());
  skillObj->init(HeroStarJsonData::star(card->ModelId(), 1), ModelType::Icon, {});
  // The picture uses the row of the first star, but the skills are those of the hero who really
  // works here.
  skillTip->setText(skillsOf(*inBuildingHero.at(card->ModelId())));
  // An empty bond text means that no bonus applies yet, so a hint takes its place.
  relationSkillTip->setText(gain.empty() ? "再来一位有默契的伙伴，就能得到加成" : gain);
}
