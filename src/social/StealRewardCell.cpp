/*
 * Fills in the icon and amount of one item, then activates the cell's object, which may have been
 * inactive until then.
 */
#include "social/StealRewardCell.h"

#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Info.pb.h"
#include "net/messageValue.h"

MEMBERS(StealRewardCell, Component, Init, icon, num)

void StealRewardCell::Init(Shared<const Item> item) {
  HOTFIX(this, item);
  icon->sprite = AssetsManager::LoadItemIcon(item->itemid());
  num->setText(str(item->num()));
  object().setActive(true);
}
