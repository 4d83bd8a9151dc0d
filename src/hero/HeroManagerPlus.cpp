/*
 * Runs the window of the player's heroes and the panels opened from it, for levels, stars, models,
 * bonds and cards. created() starts listening for the server's messages; their handler updates the
 * static roster and then calls refresh(), which brings the open panels in line with the hero now
 * chosen. showChoice() decides which buttons that hero gets. Requests change nothing on the screen
 * by themselves: a new star or level appears when the server's answer has come through the roster.
 */
#include "hero/HeroManagerPlus.h"

#include "building/UBuilding.h"
#include "core/ids.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroDisptch.h"
#include "hero/HeroEditManager.h"
#include "hero/HeroLevelUp.h"
#include "hero/HeroRelationManager.h"
#include "hero/HeroUpgrade.h"
#include "hero/heroStars.h"
#include "hero/skills.h"
#include "inventory/stock.h"
#include "main/MainButtonUi.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "ui/EffectsManager.h"
#include "ui/Help.h"

MEMBERS(HeroManagerPlus, HeroBaseUpdate, instance, initListener, clearListener, requestHeroList, updateInfos,
        updateRedDot, updateLastRes, Clear, heroInfos, heroFavors, heroModels, lastRes, hide, onClickHelp,
        onClickEmploy, onClickModels, onClickRelation, onClickEdit, showLevelUpNode, showStarUpNode,
        CloseStarUpNode, onClickUpgrade, btnLevelUp, btnLevelMax, btnStarUp, btnStarMax, reddot, LevelUpNode,
        modelNode, relationNode, editNode, starUpNode, starUpContent, starUpItem, StarEffMang, starNowSkill,
        starNextSkill, onDataRes)

Ref<HeroManagerPlus> HeroManagerPlus::instance;

void HeroManagerPlus::created() {
  instance = this;
  initListener();
}

void HeroManagerPlus::destroyed() {
  clearListener();
}

// --- Opening and closing ---

bool HeroManagerPlus::opens(Ref<UBuilding> building) {
  // Panels left from the last visit are switched off before the base class opens the window, so it
  // starts with none of them in front.
  for (const Ref<SceneObject>& panel :
       {Ref<SceneObject>(starUpNode), Ref(LevelUpNode->object()), Ref(modelNode->object()),
        Ref(relationNode->object()), Ref(editNode->object())})
    panel->setActive(false);
  editNode->trainNode->hide();
  return HeroBaseUpdate::opens(building);
}

void HeroManagerPlus::hide() {
  HOTFIX(this);
  close();
}

void HeroManagerPlus::onClickHelp() {
  HOTFIX(this);
  showHelp(Tarn::Ids::TipType::helpHero);
}

void HeroManagerPlus::onClickEmploy() {
  HOTFIX(this);
  // This window closes in either case; the draw window follows only if the main buttons exist.
  hide();
  if (MainButtonUi::_instance) MainButtonUi::_instance->openEmploy();
}

void HeroManagerPlus::showLevelUpNode() {
  HOTFIX(this);
  LevelUpNode->Show();
}

void HeroManagerPlus::onClickModels() {
  HOTFIX(this);
  // 0 stands for no chosen hero.
  modelNode->show(curryHeroMessage ? curryHeroMessage->info->modelid() : 0, {}, false);
}

void HeroManagerPlus::onClickRelation() {
  HOTFIX(this);
  relationNode->show(nullptr);
}

void HeroManagerPlus::onClickEdit() {
  HOTFIX(this);
  editNode->show();
}

// Panels close when their hero has gone: their buttons would mean another one.
void HeroManagerPlus::refresh() {
  // before is a copy and now a reference to the same member. UpdateContent() may change that
  // member, and then the two differ.
  const HeroEntry before = curryHeroMessage, &now = curryHeroMessage;
  UpdateContent();
  const bool same = before && now && before->info->id() == now->info->id();
  const bool feeds = LevelUpNode->object().activeInScene();
  // Starts over with the new values only if nothing is picked or under way; otherwise the player
  // would lose the choice in the middle of feeding.
  if (feeds && same && !LevelUpNode->isAhead()) LevelUpNode->Init();
  if (feeds && !same) LevelUpNode->Close();
  // The test of same comes first, because before and now may be null when it is false. For the
  // same hero a changed star closes the panel, since its price and skills belong to the old one.
  if (!same || before->info->star() != now->info->star()) starUpNode->setActive(false);
  if (modelNode->object().activeInScene()) modelNode->updateCardList();
  editNode->updateHeroList(lastRes, false);
}

// --- The chosen hero ---

void HeroManagerPlus::showChoice(const HeroInfo& hero) {
  // favorOf() returns level 1 for a model without stored favor, so there is a level to look up for
  // a hero never fed.
  const int level = favorOf(hero.modelid())->level();
  const auto row = HeroFavorJsonData::getItemData(tableKey(hero.modelid(), level));
  const bool learns = row && row->f_hero_favor_exp > 0;
  btnLevelUp->setActive(learns);
  btnLevelMax->setActive(!learns);
  // An empty cost means that there is no further star to buy. The button then gives way to the
  // maximum sign, and the red dot stays off whatever the player owns.
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  btnStarUp->setActive(!cost.empty());
  btnStarMax->setActive(cost.empty());
  reddot->setActive(!cost.empty() && holds(cost));
}

// --- The next star ---

void HeroManagerPlus::showStarUpNode() {
  HOTFIX(this);
  // Needs a chosen hero.
  const HeroInfo& hero = *curryHeroMessage->info;
  const auto now = HeroStarJsonData::star(hero.modelid(), hero.star()),
             next = HeroStarJsonData::star(hero.modelid(), hero.star() + 1);
  // Leaves before the panel is touched: a hero at star 5 without a row for star 6 doesn't open it.
  if (!now || !next) return;
  showStarCost(*starUpItem, starCost(hero.modelid(), hero.star()));
  starNowSkill->setText(skillText(*now));
  starNextSkill->setText(skillText(*next, "#17BF53"));
  showStars(*starUpContent, hero.star());
  starUpNode->setActive(true);
  StarEffMang->Open(nullptr, true, nullptr);
}

void HeroManagerPlus::CloseStarUpNode() {
  HOTFIX(this);
  StarEffMang->Close(nullptr, false);
}

void HeroManagerPlus::onClickUpgrade() {
  HOTFIX(this);
  // requestStar() checks the price itself. The panel stays open until refresh() sees the new star,
  // so a refused request leaves it as it was.
  requestStar(*curryHeroMessage->info);
}

// The pop-up comes wherever the star was asked for: in the small panel or in the window behind the cards.
void HeroManagerPlus::celebrate(const HeroInfo& hero) {
  // While the window is out of sight, the rise passes without a pop-up here; the roster is updated
  // all the same.
  if (!object().activeInScene()) return;
  if (!editNode->trains(hero.id())) return editNode->trainNode->celebrate(hero);
  // updateHeroInfo() takes a server reply, so the single hero is copied into a new one of that
  // type.
  const auto risen = std::make_shared<HeroInfoUpdataRes>();
  *risen->add_heros() = hero;
  editNode->updateHeroInfo(risen);
}
