#include "hero/HeroManagerPlus.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/coloured.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroDetail.h"
#include "hero/HeroLevelUp.h"
#include "hero/HeroUpgrade.h"
#include "hero/heroCellNode.h"
#include "hero/heroStars.h"
#include "market/InventoryManager.h"
#include "market/stock.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "task/Guide.h"
#include "ui/EffectsManager.h"
#include "ui/MainButtonUi.h"
#include "ui/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(HeroManagerPlus, HeroBaseUpdate, instance, initListener, clearListener, requestHeroList, updateInfos,
        updateRedDot, Clear, hide, onClickHelp, onClickEmploy, showLevelUpNode, showHeroDetail,
        showStarUpNode, CloseStarUpNode, onClickUpgrade, UpdateHero, HeroSpineParent, detailNode, emptyNode,
        heroName, heroLevelText, lvskillDesText, starskillDesText, heroRareBoard, currStarContent, btnLevelUp,
        btnLevelMax, btnStarUp, btnStarMax, reddot, details, LevelUpNode, canUpgrade, starUpNode,
        starUpContent, starUpItem, StarEffMang, starUpNum, starNowSkill, starNextSkill)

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
       {Ref<SceneObject>(starUpNode), Ref(LevelUpNode->object()), Ref(details->object())})
    panel->setActive(false);
  HeroBaseUpdate::ShowWindow(type, needEffect, building, callback, FromMainUI, mine([this] {
                               UpdateContent();  // as it was known last
                               requestHeroList(0);
                             }));
}

void HeroManagerPlus::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  const auto closed = [] {
    freeMain();
    if (!Guide::guiding && MainButtonUi::_instance) MainButtonUi::_instance->checkCloseGuide(false);
  };
  BaseWindow::HideWindow(needEffect, mine([=, this] {
                           portrait.putAway();
                           closed();
                         }),
                         ControlBtn);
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

void HeroManagerPlus::refreshLevelUp() {
  if (LevelUpNode->object().activeInScene()) LevelUpNode->Init();
}

void HeroManagerPlus::showHeroDetail() {
  HOTFIX(this);
  constexpr int type = 10003;
  details->init(curryHeroMessage->info->modelid());
  details->ShowWindow(type, true, {}, nullptr, false, nullptr);
}

// --- The chosen hero ---

void HeroManagerPlus::UpdateContent() {
  HOTFIX(this);
  HeroBaseUpdate::UpdateContent();
  detailNode->setActive(bool(curryHeroMessage));
  emptyNode->setActive(!curryHeroMessage);
}

void HeroManagerPlus::DefaultSelection(Ref<heroCellNode> CellCard) {
  HOTFIX(this, CellCard);
  HeroBaseUpdate::DefaultSelection(CellCard);
  heroLevelText->setText(str(curryHeroMessage->favor->level(), "级"));
  showLevelSkill();
  showStarSkill();
}

void HeroManagerPlus::showLevelSkill() {
  const HeroFavor& favor = *curryHeroMessage->favor;
  const auto row = HeroFavorJsonData::getItemData(tableKey(favor.modelid(), favor.level()));
  const bool goesOn = row && row->f_hero_favor_exp > 0;
  lvskillDesText->setText(row ? skillText(*row) : "");
  btnLevelUp->setActive(goesOn);
  btnLevelMax->setActive(!goesOn);
}

void HeroManagerPlus::showStarSkill() {
  const HeroInfo& hero = *curryHeroMessage->info;
  const auto row = HeroStarJsonData::star(hero.modelid(), hero.star());
  const ItemCounts cost = starCost(hero.modelid(), hero.star());
  starskillDesText->setText(row ? skillText(*row) : "");
  btnStarUp->setActive(!cost.empty());
  btnStarMax->setActive(cost.empty());
  reddot->setActive(holds(cost));
}

void HeroManagerPlus::UpdateHero(HeroEntry heroCellMessage) {
  HOTFIX(this, heroCellMessage);
  const HeroInfo& hero = *heroCellMessage->info;
  const auto row = HeroStarJsonData::star(hero.modelid(), 1);
  if (!object().active() || !row) return;
  if (portrait.model() != hero.modelid()) portrait.show(hero.modelid(), *HeroSpineParent, 1.25f);
  heroName->setText(row->F_hero_name);
  heroRareBoard->sprite = AssetsManager::LoadHeroTitleSprite(row->F_quality);
  showStars(*currStarContent, hero.star());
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
  constexpr int tooFew = 70711;
  if (!canUpgrade) return ToastManager::tip(tooFew);
  if (!LoadExcelData::AddLockMessageDic(MSG::HeroStarUpgradeReq)) return;
  HeroStarUpgradeReq request;
  request.set_id(curryHeroMessage->info->id());
  Net::send(MSG::HeroStarUpgradeReq, request);
}
