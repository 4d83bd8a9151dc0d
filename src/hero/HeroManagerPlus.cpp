#include "hero/HeroManagerPlus.h"

#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "core/cooldown.h"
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
#include "hero/heroCellNode.h"
#include "hero/heroStars.h"
#include "main/MainButtonUi.h"
#include "market/InventoryManager.h"
#include "market/stock.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/itemCell.h"

MEMBERS(HeroManagerPlus, HeroBaseUpdate, instance, initListener, clearListener, requestHeroList, updateInfos,
        updateRedDot, Clear, hide, onClickHelp, onClickEmploy, onClickModels, onClickRelation, onClickEdit,
        showHeroTrain, showLevelUpNode, showStarUpNode, CloseStarUpNode, onClickUpgrade, btnLevelUp,
        btnLevelMax, btnStarUp, btnStarMax, reddot, LevelUpNode, modelNode, relationNode, editNode,
        canUpgrade, starUpNode, starUpContent, starUpItem, StarEffMang, starUpNum, starNowSkill,
        starNextSkill, ShowWindow, HideWindow, DefaultSelection, onDataRes)

Ref<HeroManagerPlus> HeroManagerPlus::instance;

void HeroManagerPlus::created() {
  instance = this;
  initListener();
}

void HeroManagerPlus::destroyed() {
  clearListener();
}

// --- Opening and closing ---

void HeroManagerPlus::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                                 bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  for (const Ref<SceneObject>& panel :
       {Ref<SceneObject>(starUpNode), Ref(LevelUpNode->object()), Ref(modelNode->object()),
        Ref(relationNode->object()), Ref(editNode->object())})
    panel->setActive(false);
  HeroBaseUpdate::ShowWindow(type, needEffect, building, callback, FromMainUI, mine([this] {
                               UpdateContent();  // as it was known last
                               requestHeroList(0);
                             }));
}

void HeroManagerPlus::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  HeroBaseUpdate::HideWindow(needEffect, &freeMain, ControlBtn);
}

void HeroManagerPlus::hide() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::Hero, nullptr);
}

void HeroManagerPlus::onClickHelp() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->showHelp(Tarn::Ids::TipType::helpHero);
}

void HeroManagerPlus::onClickEmploy() {
  HOTFIX(this);
  hide();
  if (MainButtonUi::_instance) MainButtonUi::_instance->openEmploy();
}

void HeroManagerPlus::showLevelUpNode() {
  HOTFIX(this);
  LevelUpNode->Show();
}

void HeroManagerPlus::onClickModels() {
  HOTFIX(this);
  modelNode->show(curryHeroMessage ? curryHeroMessage->info->modelid() : 0);
}

void HeroManagerPlus::onClickRelation() {
  HOTFIX(this);
  relationNode->show();
}

void HeroManagerPlus::onClickEdit() {
  HOTFIX(this);
  listAll();
  editNode->show();
}

void HeroManagerPlus::showHeroTrain(int hero) {
  HOTFIX(this, hero);
  choose(hero);
  if (starCost(curryHeroMessage->info->modelid(), curryHeroMessage->info->star()).empty())
    return ToastManager::tip("已达到最高星级");
  showStarUpNode();
}

void HeroManagerPlus::refresh() {
  UpdateContent();
  if (LevelUpNode->object().activeInScene()) LevelUpNode->Init();
  editNode->updateHeroList(lastRes, false);
}

// --- The chosen hero ---

void HeroManagerPlus::DefaultSelection(Ref<heroCellNode> CellCard) {
  HOTFIX(this, CellCard);
  HeroBaseUpdate::DefaultSelection(CellCard);
  const HeroInfo& hero = *curryHeroMessage->info;
  const HeroFavor& favor = *curryHeroMessage->favor;
  const auto level = HeroFavorJsonData::getItemData(tableKey(favor.modelid(), favor.level()));
  const bool learns = level && level->f_hero_favor_exp > 0;
  btnLevelUp->setActive(learns);
  btnLevelMax->setActive(!learns);
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  btnStarUp->setActive(!cost.empty());
  btnStarMax->setActive(cost.empty());
  reddot->setActive(holds(cost));
}

// --- The next star ---

void HeroManagerPlus::showStarUpNode() {
  HOTFIX(this);
  const HeroInfo& hero = *curryHeroMessage->info;
  const auto now = HeroStarJsonData::star(hero.modelid(), hero.star()),
             next = HeroStarJsonData::star(hero.modelid(), hero.star() + 1);
  if (!now || !next) return;
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  canUpgrade = holds(cost);
  for (const auto& [item, needed] : cost) {
    const int held = InventoryManager::inquireAmount(item);
    showItem(*starUpItem, item, "");
    starUpNum->setText((held < needed ? coloured(Tarn::CommonVariable::fontcolor_red, held) : str(held)) +
                       str("/", needed));
    if (held < needed) break;  // what is missing is what counts
  }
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
  if (!canUpgrade) return ToastManager::tip(Tip::itemsMissing);
  if (!mayAsk(MSG::HeroStarUpgradeReq)) return;
  HeroStarUpgradeReq request;
  request.set_id(curryHeroMessage->info->id());
  Net::send(MSG::HeroStarUpgradeReq, request);
}
