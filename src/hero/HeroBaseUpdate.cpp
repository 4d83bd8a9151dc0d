/*
 * Fills a window with the player's heroes, sorted and filtered, and shows the chosen one at large.
 * Each change of the order ends in UpdateContent(), which rebuilds the shared list haslist from
 * HeroManagerPlus, fills the cells and settles who is chosen. choose() then marks the cell and
 * updates the panels, while UpdateHero() handles the portrait, name and stars. The chosen hero
 * (curryHeroMessage) and the one last drawn at large (currentHeroMessage) are kept apart, so that
 * the portrait is renewed only when something visible has changed.
 */
#include "hero/HeroBaseUpdate.h"

#include <algorithm>
#include <tuple>

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/cooldown.h"
#include "core/tables/hero.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroCultivate.h"
#include "hero/HeroDetail.h"
#include "hero/HeroManagerPlus.h"
#include "hero/WorkingSelect.h"
#include "hero/heroCellNode.h"
#include "hero/heroStars.h"
#include "net/messageValue.h"
#include "toast/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(HeroBaseUpdate, BaseWindow, OnClickRare, OnClickRareSelect, OnClickLevel, OnClickLevelSelect,
        ShowSelect, UpdateContent, DefaultSelection, showHeroDetail, rare, rareSelect, level, levelSelect,
        rareTxt, levelTxt, sortOff, sortOn, haslist, curryHeroMessage, currentHeroMessage, heroCellType,
        HeroContent, workingSelect, HeroSpineParent, growth, emptyNode, heroName, heroRareBoard,
        currStarContent, details, UpdateHero)
MEMBERS(HeroBaseMessage, void, info, favor, quality)

bool HeroBaseUpdate::opens(Ref<UBuilding>) {
  // Each opening starts again with both criteria on and the best first. showOrder() has to follow,
  // or the buttons would still show the last state.
  byRare = byLevel = {};
  showOrder();
  workingSelect->Init();
  details->object().setActive(false);
  return true;
}

void HeroBaseUpdate::appears() {
  UpdateContent();  // as it was known last
}

void HeroBaseUpdate::closed() {
  portrait.putAway();
}

// --- The order ---

bool HeroBaseUpdate::comesBefore(const HeroBaseMessage& x, const HeroBaseMessage& y) const {
  // Quality decides before level, and level before stars; a criterion that is switched off counts
  // as a tie. With qualities 5 and 4 and lower set, the 5 comes first. More stars always come
  // first, whichever way the arrows point.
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

// The arrow of a criterion that is off only switches it on and keeps its direction; the next tap
// turns it round.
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
  // A hero who has been sold can't stay chosen; one whom the filter hides can.
  const int before = curryHeroMessage ? curryHeroMessage->info->id() : 0;
  curryHeroMessage = nullptr;
  haslist.clear();
  for (const auto& [id, hero] : HeroManagerPlus::heroInfos) {
    // The row for one star supplies the quality and the data for the filter, whatever stars the
    // hero has. Without such a row the hero is left out and can't stay chosen either.
    const auto row = HeroStarJsonData::star(hero->modelid(), 1);
    if (!row) continue;
    const auto entry = std::make_shared<HeroBaseMessage>(
        HeroBaseMessage{hero, HeroManagerPlus::favorOf(hero->modelid()), row->F_quality});
    // Has to come before the filter, or hiding the chosen hero would also drop the choice.
    if (id == before) curryHeroMessage = entry;
    if (workingSelect->lists(*row)) haslist.push_back(entry);
  }
  // Stable, so heroes who tie in everything stay in the order of heroInfos.
  std::ranges::stable_sort(haslist,
                           [this](const HeroEntry& x, const HeroEntry& y) { return comesBefore(*x, *y); });
  if (!curryHeroMessage && !haslist.empty()) curryHeroMessage = haslist.front();

  Ref<heroCellNode> chosen;
  for (int i = 0; i < int(haslist.size()); ++i) {
    heroCellNode& cell = *cellAt(*HeroContent, i).get<heroCellNode>();
    cell.object().setActive(true);
    cell.init(haslist[size_t(i)], heroCellType);
    if (haslist[size_t(i)] == curryHeroMessage) chosen = cell;
  }
  endCells(*HeroContent, int(haslist.size()));
  growth->object().setActive(bool(curryHeroMessage));
  emptyNode->setActive(!curryHeroMessage);
  // If the chosen hero has a cell, that cell takes over from here. If the filter hides him there
  // is no cell to do it, so the panels and the portrait are updated directly below.
  if (chosen) return chosen->UpdateCultivate();
  if (!curryHeroMessage) return;
  choose(curryHeroMessage);
  UpdateHero(curryHeroMessage);
}

// --- The chosen hero ---

void HeroBaseUpdate::DefaultSelection(Ref<heroCellNode> CellCard) {
  HOTFIX(this, CellCard);
  choose(CellCard->HeroCellMessage());
}

// Needs a real entry, since it is dereferenced for the panels. The portrait isn't touched here;
// that is left to UpdateHero().
void HeroBaseUpdate::choose(const HeroEntry& hero) {
  curryHeroMessage = hero;
  for (heroCellNode* cell : HeroContent->inChildren<heroCellNode>())
    cell->choose(cell->HeroCellMessage() == hero);
  growth->show(*hero, heroCellType);
  showChoice(*hero->info);
}

// The portrait makes its entrance again for another hero, and for a new star, level or workplace.
void HeroBaseUpdate::UpdateHero(HeroEntry heroCellMessage) {
  HOTFIX(this, heroCellMessage);
  // What the portrait depends on. Comparing the entries themselves wouldn't do, because
  // UpdateContent() makes new ones each time: sorting leaves the portrait alone, but a rise from
  // level 3 to 4 shows it again.
  const auto state = [](const HeroBaseMessage& hero) {
    return std::tuple(hero.info->id(), hero.info->star(), hero.info->buildingid(), hero.favor->level());
  };
  const HeroInfo& hero = *heroCellMessage->info;
  const auto row = HeroStarJsonData::star(hero.modelid(), 1);
  // Leaves before currentHeroMessage is set, so a change that arrives while the window is inactive
  // still counts as new at the next call.
  if (!object().active() || !row) return;
  if (!portrait.model() || !currentHeroMessage || state(*currentHeroMessage) != state(*heroCellMessage))
    portrait.show(hero.modelid(), *HeroSpineParent, 1.25f);
  // Only after the comparison above, which needs the hero who was shown before.
  currentHeroMessage = heroCellMessage;
  heroName->setText(row->F_hero_name);
  heroRareBoard->sprite = AssetsManager::LoadHeroTitleSprite(row->F_quality);
  showStars(*currStarContent, hero.star());
}

void HeroBaseUpdate::showHeroDetail() {
  HOTFIX(this);
  constexpr int type = 10003;
  details->init(curryHeroMessage);
  details->ShowWindow(type, true, {}, nullptr, false, nullptr);
}
