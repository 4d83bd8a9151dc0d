#include "hero/HeroDrawCard.h"

#include "core/AssetsManager.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "main/MainButtonUi.h"
#include "ui/itemCell.h"

MEMBERS(HeroDrawCard, Component, initCard, switchItemEffect, openMessage, hero, itemid, back, face, backlight,
        burst, itemBoard)

void HeroDrawCard::initCard(int item, int num) {
  HOTFIX(this, item, num);
  itemid = item;
  const auto row = ItemJsonData::getItemData(item);
  showItem(object(), item, num > 1 ? str("x", num) : "");
  itemBoard->sprite = AssetsManager::LoadItemBoardIcon(row ? row->quality : 1);
  Tween::stop(back);
  Tween::stop(face);
  back->setScale(1);
  back->setActive(true);
  face->setActive(false);
  backlight->setActive(false);
  burst->setActive(false);
}

// The card's back gets narrow, then its face gets wide.
Tween HeroDrawCard::turnOver() {
  constexpr float half = 0.13f;
  Sequence turning(*this);
  turning.append(Tween::scale(back, {0, 1.08f, 1}, half).ease(Ease::InQuad))
      .call([this] {
        back->setActive(false);
        face->setScale({0, 1.08f, 1});
        face->setActive(true);
        backlight->setActive(hero() != 0);
        burst->setActive(true);
      })
      .append(Tween::scale(face, 1, 2 * half).ease(Ease::OutBack));
  return turning;
}

void HeroDrawCard::switchItemEffect(int index) {
  HOTFIX(this, index);
  for (int i = 0; i < backlight->childCount(); ++i) backlight->child(i).setActive(i == index);
}

int HeroDrawCard::hero() const {
  constexpr int card = 21;
  const auto row = ItemJsonData::getItemData(itemid);
  return row && row->F_type == card ? row->F_parameter : 0;
}

void HeroDrawCard::openMessage() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openItemMessage(itemid, object(), 0);
}
