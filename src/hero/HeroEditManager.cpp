#include "hero/HeroEditManager.h"

#include "core/AssetsManager.h"
#include "core/cooldown.h"
#include "core/tables/hero.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroCardM.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroUpgrade.h"
#include "hero/heroStars.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "toast/ask.h"
#include "ui/itemCell.h"

MEMBERS(HeroEditManager, Component, instance, show, Close, updateHeroList, onClickEdit, onClickMenuType,
        getCardCount, checkNextSec, showHeroTrain, updateHeroInfo, showHeroUpdateMsg, onClickAutoSelect,
        askToSell, onClickSell, updateSellState, SelectHero, UpdateHeroCard, editMode, menuType, currentInfos,
        cardList, currentCard, secList, trainNode, effMang, heroListContent, transferNode, btnAutoSec,
        emptyNode, transferPrice, editText, hint, transferUnitIcon, editImg, typebtnImg, editSpr, btnTypeSec,
        btnTypeUnSec)

Ref<HeroEditManager> HeroEditManager::instance;

void HeroEditManager::created() {
  instance = this;
}

void HeroEditManager::show() {
  HOTFIX(this);
  editMode = train;
  menuType = 0;
  currentCard = nullptr;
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
  constexpr int most = 300;
  if (getCardCount() == most) return false;
  const auto row = HeroStarJsonData::star(hero.modelid(), hero.star());
  return row && (!menuType || row->F_hero_type == menuType);
}

void HeroEditManager::updateHeroList(List heroInfosRes, bool selectType) {
  HOTFIX(this, heroInfosRes, selectType);
  currentInfos = heroInfosRes;
  if (!object().activeInScene() || !currentInfos) return;
  std::erase_if(secList, [](int hero) { return !HeroManagerPlus::heroInfos.contains(hero); });
  for (size_t i = 0; i < typebtnImg.size(); ++i) {
    const bool chosen = int(i) == menuType;
    typebtnImg[i]->sprite = chosen ? btnTypeSec : btnTypeUnSec;
    typebtnImg[i]->object().child(0).get<Text>()->color =
        utils::getColorFromString(chosen ? "#FFF3DD" : "#962E0D");
  }
  stopCor.stop();
  const bool raises = trainNode->isOpen();
  if ((selectType && menuType) || raises)
    SelectHero();
  else
    stopCor = UpdateHeroCard(currentInfos);
  if (raises) trainNode->refresh();
  updateSellState(-1);
}

// A long list is made card by card, or the window would stand still.
Routine HeroEditManager::UpdateHeroCard(List heroInfosRes) {
  HOTFIX_ROUTINE(this, heroInfosRes);
  cardList.clear();
  for (const HeroInfo& hero : heroInfosRes->heros()) {
    if (!listed(hero)) continue;
    co_await nextFrame();
    addCard(heroInfosRes, hero);
  }
  endCards();
}

void HeroEditManager::SelectHero() {
  HOTFIX(this);
  if (!currentInfos) return;
  cardList.clear();
  for (const HeroInfo& hero : currentInfos->heros())
    if (listed(hero)) addCard(currentInfos, hero);
  endCards();
}

void HeroEditManager::addCard(const List& list, const HeroInfo& hero) {
  HeroCardM& card = *cellAt(*heroListContent, getCardCount()).get<HeroCardM>();
  card.object().setActive(true);
  card.init({list, &hero}, HeroManagerPlus::favorOf(hero.modelid()), getCardCount());
  card.updateDisplayMode(editMode);
  cardList.push_back(card);
}

void HeroEditManager::endCards() {
  endCells(*heroListContent, getCardCount());
  emptyNode->setActive(cardList.empty());
}

void HeroEditManager::onClickMenuType(int type) {
  HOTFIX(this, type);
  if (type == std::exchange(menuType, type)) return;
  if (!type) selectNone();
  updateHeroList(currentInfos, true);
}

void HeroEditManager::onClickEdit() {
  HOTFIX(this);
  editMode = editMode == train ? sell : train;
  showMode();
  updateHeroList(currentInfos, false);
}

void HeroEditManager::showMode() {
  selectNone();
  transferNode->setActive(editMode == sell);
  btnAutoSec->setActive(editMode == sell);
  editImg->sprite = editSpr.at(size_t(editMode));
  editText->setText(editMode == sell ? "退出编辑" : "编辑");
  hint->setActive(editMode == train);
}

// --- Raising ---

void HeroEditManager::showHeroTrain(Shared<const HeroInfo> info, Shared<const HeroFavor> favor,
                                    Ref<HeroCardM> obj, int index) {
  HOTFIX(this, info, favor, obj, index);
  currentCard = obj;
  trainNode->show(info, favor, index);
}

int HeroEditManager::getCardCount() const {
  HOTFIX_VALUE(this);
  return int(cardList.size());
}

void HeroEditManager::checkNextSec(int index) {
  HOTFIX(this, index);
  if (index >= 0 && index < getCardCount()) cardList[size_t(index)]->onClickCard();
}

void HeroEditManager::updateHeroInfo(Shared<const HeroInfoUpdataRes> heroInfoUpdataRes) {
  HOTFIX(this, heroInfoUpdataRes);
  if (!heroInfoUpdataRes || heroInfoUpdataRes->heros().empty() || !currentCard) return;
  currentCard->updateInfo({heroInfoUpdataRes, &heroInfoUpdataRes->heros(0)});
}

bool HeroEditManager::trains(int hero) const {
  return currentCard && trainNode->isOpenFor(hero);
}

void HeroEditManager::showHeroUpdateMsg() {
  HOTFIX(this);
  trainNode->showUpgradeMsg();
}

// --- Selling ---

void HeroEditManager::select(int hero, bool selected) {
  if (selected)
    secList.insert(hero);
  else
    secList.erase(hero);
}

void HeroEditManager::selectNone() {
  secList.clear();
  for (HeroCardM* card : heroListContent->inChildren<HeroCardM>()) card->ShowNone();
}

void HeroEditManager::updateSellState(int cardId) {
  HOTFIX(this, cardId);
  int total = 0;
  for (const HeroInfo& hero : currentInfos->heros())
    for (const auto& [item, count] : salePrice(hero)) {
      transferUnitIcon->sprite = AssetsManager::LoadItemIcon(item);
      if (isSelected(hero.id())) total += count;
    }
  transferPrice->setText(str(total));
}

void HeroEditManager::onClickAutoSelect() {
  HOTFIX(this);
  if (editMode == train || !currentInfos) return;
  for (const Ref<HeroCardM>& card : cardList) card->AutoSelect();
  updateSellState(-1);
}

void HeroEditManager::askToSell() {
  HOTFIX(this);
  if (secList.empty()) return;
  askPlayer(str("是否出售这", secList.size(), "位伙伴？\n卖出后就找不回来了"),
            mine([this] { onClickSell(); }));
}

void HeroEditManager::onClickSell() {
  HOTFIX(this);
  if (secList.empty() || !mayAsk(MSG::HeroDeleteReq)) return;
  HeroDeleteReq request;
  for (const int id : secList) request.add_heroid(id);
  if (sale.send(request, {MSG::HeroInfoDeleteRes})) secList.clear();
}
