/*
 * Lists the heroes who can be sent to one place of a building and shows the skills and the bond of
 * the one picked. UpdateHeroList opens the window, fills the cards and ends in onSelectCard, which
 * moves the mark and calls show for the details. refresh takes the same path again for the
 * remembered place. CloseDispatch drops the selection, so the next opening starts at the first
 * card.
 */
#include "hero/HeroRealationDispatch.h"

#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroMain.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroModelCard.h"
#include "hero/HeroWorkingSite.h"
#include "hero/bonds.h"
#include "hero/dispatch.h"
#include "hero/heroCard.h"
#include "hero/skills.h"
#include "ui/itemCell.h"

MEMBERS(HeroRealationDispatch, Component, instance, UpdateHeroList, onSelectCard, show, CloseDispatch,
        currentCard, HeroContent, relationSkillContent, emptyNode, skillObj, skillTip, relationSkillTip)

Ref<HeroRealationDispatch> HeroRealationDispatch::instance;

void HeroRealationDispatch::created() {
  instance = this;
}

// Lists the hero who works at this place, then all who could be sent: a building takes one hero of each
// model.
void HeroRealationDispatch::UpdateHeroList(int infoId) {
  HOTFIX(this, infoId);
  place = infoId;
  object().setActive(true);
  // The window has to hang below a HeroWorkingSite, whose building and models decide who is left
  // out.
  const HeroWorkingSite& site = *object().inParents<HeroWorkingSite>();
  std::vector<Shared<const HeroInfo>> haslist;
  if (const auto* there = HeroManagerPlus::heroInfos.get(infoId)) haslist.push_back(*there);
  for (const auto& [id, hero] : HeroManagerPlus::heroInfos)
    if (id != infoId && !worksIn(*hero, site.currentBuilding) && !site.hasModel(hero->modelid()) &&
        HeroStarJsonData::star(hero->modelid(), 1))
      haslist.push_back(hero);

  // Read before the loop, because the cards are given their heroes anew there and currentCard may
  // then hold another one.
  const int before = currentCard ? currentCard->info()->id() : -1;
  Ref<heroCard> chosen;
  for (size_t i = 0; i < haslist.size(); ++i) {
    heroCard& card = *cellAt(*HeroContent, int(i)).get<heroCard>();
    card.object().setActive(true);
    card.show(haslist[i]);
    if (i == 0) card.dispatch->object().setTag("GUIDE_breeding_1_btn_dispatch");
    // The first card is the fallback and a later match replaces it: with ids 7, 9, 4 and 9
    // selected before, chosen goes from the card of 7 to that of 9.
    if (i == 0 || haslist[i]->id() == before) chosen = card;
  }
  endCells(*HeroContent, int(haslist.size()));
  emptyNode->setActive(haslist.empty());
  onSelectCard(chosen);
}

void HeroRealationDispatch::refresh() {
  // A closed window is left alone, since UpdateHeroList would open it.
  if (object().activeInScene()) UpdateHeroList(place);
}

void HeroRealationDispatch::onSelectCard(Ref<heroCard> target) {
  HOTFIX(this, target);
  // The old mark goes first, so that picking the same card again leaves it marked.
  if (currentCard) currentCard->setSelect(false);
  currentCard = target;
  if (target) target->setSelect(true);
  show(target);
}

void HeroRealationDispatch::show(Ref<heroCard> target) {
  HOTFIX(this, target);
  const auto row = target ? HeroStarJsonData::star(target->info()->modelid(), 1) : nullptr;
  const int relation = row ? int(row->F_hero_relation_main) : 0;
  skillObj->init(row, ModelType::Icon, {});
  skillTip->setText(row ? skillsOf(*target->info()) : "");
  relationSkillTip->setText(bondName(relation));
  showMembers(*relationSkillContent, relation);
}

void HeroRealationDispatch::CloseDispatch() {
  HOTFIX(this);
  object().setActive(false);
  currentCard = nullptr;
}
