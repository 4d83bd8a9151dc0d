#include "hero/HeroBaseUpdate.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/cooldown.h"
#include "core/tables/hero.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroDetail.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroUpgrade.h"
#include "hero/WorkingSelect.h"
#include "hero/heroCellNode.h"
#include "hero/heroStars.h"
#include "main/MainButtonUi.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(HeroBaseUpdate, BaseWindow, OnClickRare, OnClickRareSelect, OnClickLevel, OnClickLevelSelect,
        ShowSelect, UpdateContent, DefaultSelection, showHeroDetail, rare, rareSelect, level, levelSelect,
        rareTxt, levelTxt, sortOff, sortOn, HeroContent, workingSelect, HeroSpineParent, detailNode,
        emptyNode, heroName, heroLevelText, lvskillDesText, starskillDesText, heroRareBoard, currStarContent,
        details, ShowWindow, HideWindow, UpdateHero)

namespace {

HeroEntry entryOf(const std::shared_ptr<const HeroInfo>& hero, int quality) {
  const auto* favor = HeroManagerPlus::heroFavors.get(hero->modelid());
  if (favor) return std::make_shared<HeroBaseMessage>(HeroBaseMessage{hero, *favor, quality});
  const auto stranger = std::make_shared<HeroFavor>();
  stranger->set_modelid(hero->modelid());
  stranger->set_level(1);
  return std::make_shared<HeroBaseMessage>(HeroBaseMessage{hero, stranger, quality});
}

}  // namespace

void HeroBaseUpdate::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                                bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  byRare = byLevel = {};
  showOrder();
  workingSelect->Init();
  details->object().setActive(false);
  BaseWindow::ShowWindow(type, needEffect, building, callback, FromMainUI, RequestCallback);
}

void HeroBaseUpdate::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  BaseWindow::HideWindow(needEffect, mine([=, this] {
                           portrait.putAway();
                           if (callback) callback();
                           if (!Guide::guiding && MainButtonUi::_instance)
                             MainButtonUi::_instance->checkCloseGuide(false);
                         }),
                         ControlBtn);
}

// --- The order ---

bool HeroBaseUpdate::comesBefore(const HeroBaseMessage& x, const HeroBaseMessage& y) const {
  const int rarer = byRare.on ? x.quality - y.quality : 0;
  if (rarer) return byRare.lower ? rarer > 0 : rarer < 0;
  const int higher = byLevel.on ? x.favor->level() - y.favor->level() : 0;
  if (higher) return byLevel.lower ? higher > 0 : higher < 0;
  return x.info->star() > y.info->star();
}

void HeroBaseUpdate::OnClickRare() {
  HOTFIX(this);
  toggle(byRare);
}
void HeroBaseUpdate::OnClickRareSelect() {
  HOTFIX(this);
  turn(byRare);
}
void HeroBaseUpdate::OnClickLevel() {
  HOTFIX(this);
  toggle(byLevel);
}
void HeroBaseUpdate::OnClickLevelSelect() {
  HOTFIX(this);
  turn(byLevel);
}

void HeroBaseUpdate::toggle(Order& order) {
  if (!tapped()) return;
  order.on = !order.on;
  reorder();
}

void HeroBaseUpdate::turn(Order& order) {
  if (!tapped()) return;
  if (order.on)
    order.lower = !order.lower;
  else
    order.on = true;
  reorder();
}

void HeroBaseUpdate::reorder() {
  showOrder();
  UpdateContent();
  ToastManager::tip("操作成功");
}

void HeroBaseUpdate::showOrder() {
  const Color chosen = utils::getColorFromString("#FFF3DD"), others = utils::getColorFromString("#962E0D");
  const auto show = [&](const Order& order, Image& button, Text& label, Image& arrow) {
    button.sprite = order.on ? sortOn : sortOff;
    label.color = order.on ? chosen : others;
    arrow.object().turn(order.lower ? 90 : -90);
  };
  show(byRare, *rare, *rareTxt, *rareSelect);
  show(byLevel, *level, *levelTxt, *levelSelect);
}

void HeroBaseUpdate::ShowSelect() {
  HOTFIX(this);
  workingSelect->Show();
}

// --- The cells ---

void HeroBaseUpdate::UpdateContent() {
  HOTFIX(this);
  haslist.clear();
  // Whoever has been sold is chosen no more; whom the filter leaves out still is.
  if (curryHeroMessage && !HeroManagerPlus::heroInfos.contains(curryHeroMessage->info->id()))
    curryHeroMessage = nullptr;
  for (const auto& [id, hero] : HeroManagerPlus::heroInfos)
    if (const auto row = HeroStarJsonData::star(hero->modelid(), 1); row && workingSelect->lists(*row))
      haslist.push_back(entryOf(hero, row->F_quality));
  std::ranges::stable_sort(haslist,
                           [this](const HeroEntry& x, const HeroEntry& y) { return comesBefore(*x, *y); });

  Ref<heroCellNode> chosen;
  for (int i = 0; i < int(haslist.size()); ++i) {
    heroCellNode& cell = *cellAt(*HeroContent, i).get<heroCellNode>();
    const HeroEntry& hero = haslist[size_t(i)];
    cell.object().setActive(true);
    cell.init(hero, heroCellType);
    const bool first = i == 0 && !curryHeroMessage;
    if (first || (curryHeroMessage && curryHeroMessage->info->id() == hero->info->id())) chosen = cell;
  }
  endCells(*HeroContent, int(haslist.size()));
  if (chosen) chosen->UpdateCultivate();
  detailNode->setActive(bool(curryHeroMessage));
  emptyNode->setActive(!curryHeroMessage);
}

void HeroBaseUpdate::listAll() {
  workingSelect->Init();
  UpdateContent();
}

// --- The chosen hero ---

void HeroBaseUpdate::choose(int hero) {
  for (heroCellNode* cell : HeroContent->inChildren<heroCellNode>())
    if (cell->HeroCellMessage()->info->id() == hero) return cell->UpdateCultivate();
}

void HeroBaseUpdate::DefaultSelection(Ref<heroCellNode> CellCard) {
  HOTFIX(this, CellCard);
  curryHeroMessage = CellCard->HeroCellMessage();
  for (heroCellNode* cell : HeroContent->inChildren<heroCellNode>()) cell->choose(cell == CellCard.get());
  const HeroInfo& hero = *curryHeroMessage->info;
  const HeroFavor& favor = *curryHeroMessage->favor;
  const auto level = HeroFavorJsonData::getItemData(tableKey(favor.modelid(), favor.level()));
  const auto star = HeroStarJsonData::star(hero.modelid(), hero.star());
  heroLevelText->setText(str(favor.level(), "级"));
  lvskillDesText->setText(level ? skillText(*level) : "");
  starskillDesText->setText(star ? skillText(*star) : "");
}

void HeroBaseUpdate::UpdateHero(HeroEntry heroCellMessage) {
  HOTFIX(this, heroCellMessage);
  const HeroInfo& hero = *heroCellMessage->info;
  const auto row = HeroStarJsonData::star(hero.modelid(), 1);
  if (!object().active() || !row) return;
  if (portrait.model() != hero.modelid()) portrait.show(hero.modelid(), *HeroSpineParent, 1.25f);
  heroName->setText(row->F_hero_name);
  heroRareBoard->sprite = AssetsManager::LoadHeroTitleSprite(row->F_quality);
  showStars(*currStarContent, hero.star());
}

void HeroBaseUpdate::showHeroDetail() {
  HOTFIX(this);
  constexpr int type = 10003;
  details->init(curryHeroMessage->info->modelid());
  details->ShowWindow(type, true, {}, nullptr, false, nullptr);
}
