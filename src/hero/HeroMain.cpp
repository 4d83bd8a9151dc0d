#include "hero/HeroMain.h"

#include <set>

#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroModelCard.h"
#include "hero/HeroWorkingSite.h"
#include "hero/bonds.h"
#include "hero/skills.h"
#include "net/messageValue.h"
#include "ui/itemCell.h"

MEMBERS(HeroMain, Component, UpdateHeroRelationList, onSelectCard, currentModel, relationContent,
        DoingContent, detailNode, emptyNode, skillObj, skillTip, relationSkillTip)

void HeroMain::UpdateHeroRelationList(std::shared_ptr<const HeroRelationBuildingRes> reply) {
  HOTFIX(this, reply);
  const int before = currentModel ? currentModel->ModelId() : -1;
  UpdateDoing(*reply);
  Ref<HeroModelCard> chosen;
  std::set<std::string> shown;
  for (const HeroRelationInfo& relation : reply->relations()) {
    if (!HeroRelationMainJsonData::getItemData(relation.relationid()) ||
        !shown.insert(relation.SerializeAsString()).second)
      continue;
    SceneObject& panel = cellAt(*relationContent, int(shown.size()) - 1);
    panel.setActive(true);
    showRelation(panel, relation);
    for (HeroModelCard* card : panel.inChildren<HeroModelCard>())
      if (card->ModelId() > 0 && (!chosen || card->ModelId() == before)) chosen = card;
  }
  endCells(*relationContent, int(shown.size()));
  onSelectCard(chosen);
}

// Each place keeps its number, also where the one before it is not known.
void HeroMain::UpdateDoing(const HeroRelationBuildingRes& reply) {
  inBuildingHero.clear();
  for (int place = 0; place < DoingContent->childCount(); ++place) {
    const auto* hero =
        place < reply.heroid_size() ? HeroManagerPlus::heroInfos.get(reply.heroid(place)) : nullptr;
    const auto row = hero ? HeroStarJsonData::star((*hero)->modelid(), 1) : nullptr;
    if (row) inBuildingHero[(*hero)->modelid()] = *hero;
    HeroModelCard& card = *DoingContent->child(place).get<HeroModelCard>();
    card.init(row, ModelType::Worker, {});
    card.chosen = mine(
        [this, id = row ? (*hero)->id() : -1] { object().inParents<HeroWorkingSite>()->onClickDoing(id); });
  }
}

// Those who are missing leave their cards empty.
void HeroMain::showRelation(SceneObject& panel, const HeroRelationInfo& relation) {
  panel.find("ListTitle/TitleName")->get<Text>()->setText(bondName(relation.relationid()));
  SceneObject& content = *panel.find("content");
  const std::vector<int> met(relation.conditionid().begin(), relation.conditionid().end());
  const auto members = membersOf(relation.relationid());
  for (size_t i = 0; i < members.size(); ++i) {
    HeroModelCard& card = *cellAt(content, int(i)).get<HeroModelCard>();
    card.object().setActive(true);
    card.init(hasModel(members[i]->f_hero_id) ? members[i] : nullptr, ModelType::Introduce, met);
    card.chosen = mine([this, one = Ref(card)] { onSelectCard(one); });
  }
  endCells(content, int(members.size()));
}

void HeroMain::onSelectCard(Ref<HeroModelCard> target) {
  HOTFIX(this, target);
  if (currentModel) currentModel->setSelect(false);
  currentModel = target;
  if (target) target->setSelect(true);
  const auto worker = inBuildingHero.find(target ? target->ModelId() : -1);
  const bool known = worker != inBuildingHero.end();
  detailNode->setActive(!inBuildingHero.empty());
  emptyNode->setActive(inBuildingHero.empty());
  skillObj->init(known ? HeroStarJsonData::star(worker->first, 1) : nullptr, ModelType::Icon, {});
  skillTip->setText(known ? skillsOf(*worker->second) : "");
  const std::string gain = known ? bondText(target->RelationId(), target->ConditionId()) : "";
  relationSkillTip->setText(known && gain.empty() ? "再来一位有默契的伙伴，就能得到加成" : gain);
}
