/*
 * Fills one entry of the build menu from a table row and, on a click, asks the server to build
 * that kind. Init copies into fields what OnClickBuild later sends, so the entry must be
 * initialised before it is clicked.
 */
#include "market/MarketFurnitureButton.h"

#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "market/MarketConfig.h"
#include "net/msg.h"

MEMBERS(MarketFurnitureButton, Component, canBuild, locked, groupId, type, unlockLevel, coord, costUnit,
        costPrice, nameText, numText, lockTip, costPriceText, icon, costIcon, costNode, numNode, cover, Init,
        OnClickBuild, CanBuild, Locked, GroupId, UnlockLevel)

void MarketFurnitureButton::Init(Row<FurnitureJsonData> data, bool canBuild, bool locked, Cell num) {
  HOTFIX(this, data, canBuild, locked, num);
  // An entry without a row is hidden, and its old fields stay untouched.
  object().setActive(bool(data));
  if (!data) return;
  this->canBuild = canBuild;
  this->locked = locked;
  groupId = data->container_group;
  type = data->container_group_type;
  unlockLevel = data->container_unlock_lv;
  coord = {data->coordinate_x, data->coordinate_y};
  costUnit = costPrice = 0;
  // Takes the first cost entry as unit and price; with no entry both stay 0.
  if (!data->costDic.empty()) std::tie(costUnit, costPrice) = *data->costDic.begin();

  numNode->setActive(num.x > 0);
  // The total is in x and the count in y: {3, 1} reads "1/3". A total of 0 hides the node.
  numText->setText(str(num.y, "/", num.x));
  nameText->setText(data->container_group_name);
  icon->sprite = MarketConfig::LoadIcon(data->container_icon);
  cover->setActive(false);
  costNode->setActive(canBuild);
  lockTip->object().setActive(!canBuild);
  lockTip->setText(str(unlockLevel, "级解锁"));
  costIcon->sprite = AssetsManager::LoadLitterItemIcon(costUnit);
  costPriceText->setText(str(costPrice));
}

void MarketFurnitureButton::OnClickBuild() {
  HOTFIX(this);
  // A kind that cannot be built stops here before mayAsk is consulted.
  if (!canBuild || !mayAsk(MSG::MarketFurnitureCreateReq)) return;
  OrlDebug::Log(str("build market furniture of type ", type, ", group ", groupId));
  MarketFurnitureCreateReq request;
  request.set_furnituretype(type);
  request.set_containergroup(groupId);
  request.set_x(coord.x);
  request.set_y(coord.y);
  builds[groupId].send(request, {MSG::MarketFurnitureCreateRes});
}
