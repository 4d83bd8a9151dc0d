#include "hero/HeroBaseUpdate.h"

#include <algorithm>

#include "core/LoadExcelData.h"
#include "core/tables/hero.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/WorkingSelect.h"
#include "hero/heroCellNode.h"
#include "ui/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(HeroBaseUpdate, BaseWindow, OnClickRare, OnClickRareSelect, OnClickLevel, OnClickLevelSelect,
        ShowSelect, UpdateContent, DefaultSelection, rare, rareSelect, level, levelSelect, rareTxt, levelTxt,
        sortOff, sortOn, HeroContent, workingSelect)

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
  BaseWindow::ShowWindow(type, needEffect, building, callback, FromMainUI, RequestCallback);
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
  if (!LoadExcelData::AddLockMessageDic(pointerupID)) return;
  order.on = !order.on;
  reorder();
}

void HeroBaseUpdate::turn(Order& order) {
  if (!LoadExcelData::AddLockMessageDic(pointerupID)) return;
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
    cell.init(hero);
    const bool first = i == 0 && !curryHeroMessage;
    if (first || (curryHeroMessage && curryHeroMessage->info->id() == hero->info->id())) chosen = cell;
  }
  endCells(*HeroContent, int(haslist.size()));
  if (chosen) chosen->UpdateCultivate();
}

void HeroBaseUpdate::DefaultSelection(Ref<heroCellNode> CellCard) {
  HOTFIX(this, CellCard);
  curryHeroMessage = CellCard->HeroCellMessage();
  for (heroCellNode* cell : HeroContent->inChildren<heroCellNode>()) cell->choose(cell == CellCard.get());
}
