#include "hero/HeroEditManager.h"

#include "core/AssetsManager.h"
#include "core/cooldown.h"
#include "core/tables/hero.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "hero/dispatch.h"
#include "hero/heroStars.h"
#include "market/stock.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "ui/itemCell.h"

MEMBERS(HeroEditManager, Component, show, Close, updateHeroList, onClickEdit, onClickMenuType,
        onClickAutoSelect, onClickSell, updateSellState, editMode, menuType, effMang, heroListContent,
        transferNode, btnAutoSec, emptyNode, transferPrice, editText, hint, transferUnitIcon, editImg,
        typebtnImg, editSpr, btnTypeSec, btnTypeUnSec)
MEMBERS(HeroCardM, Component, init, setSelect, onClickCard, onClickDismiss, secTag, stars, canUpdateTag,
        working, heroIcon, typeIcon, heroName, friendliness, workplace)

void HeroEditManager::show() {
  HOTFIX(this);
  editMode = train;
  menuType = 0;
  object().setActive(true);
  effMang->Open(nullptr, true, nullptr);
  showMode();
  updateHeroList(HeroManagerPlus::lastRes, false);
}

void HeroEditManager::Close() {
  HOTFIX(this);
  effMang->Close(nullptr, false);
}

// --- The cards ---

bool HeroEditManager::listed(const HeroInfo& hero) const {
  const auto row = HeroStarJsonData::star(hero.modelid(), hero.star());
  return row && (!menuType || row->F_hero_type == menuType);
}

void HeroEditManager::updateHeroList(List heroInfosRes, bool selectType) {
  HOTFIX(this, heroInfosRes, selectType);
  currentInfos = heroInfosRes;
  if (!object().activeInScene() || !currentInfos) return;
  const bool filtered = selectType && menuType;
  if (!filtered) secList.clear();
  for (size_t i = 0; i < typebtnImg.size(); ++i) {
    const bool chosen = int(i) == menuType;
    typebtnImg[i]->sprite = chosen ? btnTypeSec : btnTypeUnSec;
    typebtnImg[i]->object().child(0).get<Text>()->color =
        utils::getColorFromString(chosen ? "#FFF3DD" : "#962E0D");
  }
  stopCor.stop();
  stopCor = UpdateHeroCard(currentInfos, filtered);
  updateSellState();
}

// A long list is made card by card, or the window would stand still.
Routine HeroEditManager::UpdateHeroCard(List heroInfosRes, bool atOnce) {
  constexpr int most = 300;
  int count = 0;
  for (const HeroInfo& hero : heroInfosRes->heros()) {
    if (!listed(hero) || count == most) continue;
    if (!atOnce) co_await nextFrame();
    SceneObject& card = cellAt(*heroListContent, count++);
    card.setActive(true);
    card.get<HeroCardM>()->init({heroInfosRes, &hero}, editMode, secList.contains(hero.id()));
  }
  endCells(*heroListContent, count);
  emptyNode->setActive(count == 0);
}

void HeroEditManager::onClickMenuType(int type) {
  HOTFIX(this, type);
  if (type == std::exchange(menuType, type)) return;
  updateHeroList(currentInfos, true);
}

void HeroEditManager::onClickEdit() {
  HOTFIX(this);
  editMode = editMode == train ? sell : train;
  showMode();
  updateHeroList(currentInfos, false);
}

void HeroEditManager::showMode() {
  transferNode->setActive(editMode == sell);
  btnAutoSec->setActive(editMode == sell);
  editImg->sprite = editSpr.at(size_t(editMode));
  editText->setText(editMode == sell ? "退出编辑" : "编辑");
  hint->setActive(editMode == train);
}

// --- Selling ---

void HeroEditManager::choose(HeroCardM& card) {
  const int id = card.info().id();
  if (editMode == train) return object().inParents<HeroManagerPlus>()->showHeroTrain(id);
  if (!secList.erase(id)) secList.insert(id);
  card.setSelect(secList.contains(id));
  updateSellState();
}

void HeroEditManager::updateSellState() {
  HOTFIX(this);
  int total = 0;
  for (const HeroInfo& hero : currentInfos->heros()) {
    const auto row = HeroStarJsonData::star(hero.modelid(), hero.star());
    ItemCounts price;
    if (row) readCostWithoutFailures(row->F_hero_sell, price);
    for (const auto& [item, count] : price) {
      transferUnitIcon->sprite = AssetsManager::LoadItemIcon(item);
      if (secList.contains(hero.id())) total += count;
    }
  }
  transferPrice->setText(str(total));
}

void HeroEditManager::onClickAutoSelect() {
  HOTFIX(this);
  constexpr int beginner = 2;  // stars
  if (editMode == train || !currentInfos) return;
  for (const HeroInfo& hero : currentInfos->heros())
    if (listed(hero) && hero.star() <= beginner && hero.buildingid() <= 0) secList.insert(hero.id());
  for (HeroCardM* card : heroListContent->inChildren<HeroCardM>())
    card->setSelect(secList.contains(card->info().id()));
  updateSellState();
}

void HeroEditManager::onClickSell() {
  HOTFIX(this);
  if (secList.empty() || !mayAsk(MSG::HeroDeleteReq)) return;
  HeroDeleteReq request;
  for (const int id : secList) request.add_heroid(id);
  Net::send(MSG::HeroDeleteReq, request);
  secList.clear();
}

// --- HeroCardM ---

void HeroCardM::init(std::shared_ptr<const HeroInfo> info, int displayMode, bool selected) {
  HOTFIX(this, info, displayMode, selected);
  hero = info;
  const auto row = HeroStarJsonData::star(info->modelid(), info->star());
  const auto* favor = HeroManagerPlus::heroFavors.get(info->modelid());
  const ItemCounts cost = starCost(info->modelid(), info->star());
  const bool sells = displayMode != 0;
  heroIcon->sprite = AssetsManager::LoadHeroHeadSprite(row->F_hero_icon);
  typeIcon->sprite = AssetsManager::LoadHeroTypeSprite(row->F_hero_mark);
  heroName->setText(row->F_hero_name);
  friendliness->setText(str(favor ? (*favor)->level() : 1));
  showStars(*stars, info->star());
  canUpdateTag->setActive(!sells && !cost.empty() && holds(cost));
  working->setActive(sells && info->buildingid() > 0);
  workplace->setText(workplaceOf(*info));
  setSelect(selected);
}

void HeroCardM::setSelect(bool selected) {
  HOTFIX(this, selected);
  secTag->setActive(selected);
}

void HeroCardM::onClickCard() {
  HOTFIX(this);
  object().inParents<HeroEditManager>()->choose(*this);
}

void HeroCardM::onClickDismiss() {
  HOTFIX(this);
  requestLeaveBuilding(*hero);
}
