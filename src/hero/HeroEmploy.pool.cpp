// What can be drawn, and how often.
#include "hero/HeroEmploy.h"

#include "core/AssetsManager.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/CardPool.h"
#include "hero/HeroDetail.h"
#include "net/messageValue.h"
#include "toast/ask.h"
#include "ui/EffectsManager.h"
#include "ui/itemCell.h"

// Both cell types are filled from above: the window fills a CardPool for each group of rewards,
// and this fills a previewCell for each item in the group.
MEMBERS(CardPool, Component, InIt, cardPoolName, cardPoolProbability, Content)
MEMBERS(previewCell, Component, Init, onClickMessage, itemid, heroName, iconBoard)

void HeroEmploy::showPreView() {
  HOTFIX(this);
  previewNode->setActive(true);
  previewEffMang->Open(nullptr, true, nullptr);
}

void HeroEmploy::closePreview() {
  HOTFIX(this);
  previewEffMang->Close(nullptr, false);
}

void HeroEmploy::UpdatePreView(Shared<const HeroDrawPoolRes> PoolRes) {
  HOTFIX(this, PoolRes);
  constexpr float gap = 20;
  previewText->setText(PoolRes->drawpooltxt());
  Box& list = previewView->needBox();  // hangs by its upper edge
  // The text has to be set first, since its height decides where the list begins. A text 100 high
  // gives -120 for both values: the list starts 120 lower and loses as much height, so its lower
  // edge stays in place.
  list.at.y = list.extra.y = -previewText->preferredHeight() - gap;
  previewView->reshape();
  for (int i = 0; i < PoolRes->rewardpool_size(); ++i)
    cellAt(*previewContent, i).get<CardPool>()->InIt(PoolRes->rewardpool(i));
  endCells(*previewContent, PoolRes->rewardpool_size());
}

void CardPool::InIt(const DrawRewardPoolInfo& info) {
  HOTFIX(this, info);
  cardPoolName->setText(info.rewardname());
  // The probability comes as text and is shown unrounded: "2.5" becomes "2.5%".
  cardPoolProbability->setText(info.probability() + "%");
  for (int i = 0; i < info.items_size(); ++i) cellAt(*Content, i).get<previewCell>()->Init(info.items(i));
  endCells(*Content, info.items_size());
  object().setActive(true);
}

// Keeps the id for a later click. The name comes from the preview table if it has the item, else
// from the item table; an item in neither gets an empty name and the board of quality 1.
void previewCell::Init(int item) {
  HOTFIX(this, item);
  itemid = item;
  const auto row = ItemJsonData::getItemData(item);
  const auto preview = HeroDrawPreviewJsonData::getItemData(item);
  showItem(object(), item, "");
  heroName->setText(preview ? preview->name : row ? row->F_name : "");
  iconBoard->get<Image>()->sprite = AssetsManager::LoadItemBoardIcon(row ? row->quality : 1);
}

void previewCell::onClickMessage() {
  HOTFIX(this);
  // A cell holds no link to its window but looks for it among its parents, and does nothing if
  // there is none.
  if (HeroEmploy* window = object().inParents<HeroEmploy>()) window->showItemDetail(itemid);
}

// Only hero cards, items of type 21, open the detail window. Other known items show their
// description in a pop-up, and an unknown id is ignored.
void HeroEmploy::showItemDetail(int itemid) {
  constexpr int heroCard = 21, type = 10002;
  const auto row = ItemJsonData::getItemData(itemid);
  if (!row) return;
  if (row->F_type != heroCard) return tellPlayer(row->F_describe, nullptr, row->F_name);
  details->init(itemid);
  details->ShowWindow(type, true, {}, nullptr, false, nullptr);
}
