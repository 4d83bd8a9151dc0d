/*
 * Turns an order into the look of its cell on the map and asks for a new list once its cooldown is
 * over. checkData hands the order over and resets the cell, checkCanFinish then picks board and
 * head, and updateState repeats that choice. A tap makes the cell Express's selection, while each
 * frame looks at the cooldown.
 */
#include "logistics/ExpressCell.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/Express.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "task/Guide.h"

MEMBERS(ExpressCell, Component, checkData, checkCanFinish, getInfo, setSecState, onClick, updateCD,
        updateState, headIcon, baseBoard, secTag, boardCanFinish, boardCannotFinish, boardCD, cdHeadSprite,
        headSprites, info, sendtag)

namespace {

enum State { Open = 0, Cooling = 1 };

}  // namespace

// The order must not be null, as its id is read at once. The mark of the chosen cell goes, so
// Express has to select anew, and clearing sendtag lets the next cooldown ask again.
void ExpressCell::checkData(Shared<const ExpressInfo> info) {
  HOTFIX(this, info);
  sendtag = false;
  setSecState(false);
  this->info = info;
  object().setTag(info->id() == 1 ? "GUIDE_express_1_order" : "Untagged");
  checkCanFinish();
}

Shared<const ExpressInfo> ExpressCell::getInfo() const {
  HOTFIX_VALUE(this);
  return info;
}

// An order without costs counts as in store. An item that itemDic doesn't hold counts as missing.
bool ExpressCell::inStore(const ExpressInfo& info) {
  return std::ranges::all_of(info.cost(), [](const Item& item) {
    const double* held = InventoryManager::itemDic.get(item.itemid());
    return held && *held >= item.num();
  });
}

bool ExpressCell::checkCanFinish() {
  HOTFIX_VALUE(this);
  const bool open = info && info->state() == Open, ready = open && inStore(*info);
  // Without an order the cell gets the board of one that can't be finished; a state other than
  // open gets the cooldown board.
  baseBoard->sprite = info && !open ? boardCD : ready ? boardCanFinish : boardCannotFinish;
  if (open) showHead();
  if (info && !open) {
    headIcon->object().setActive(true);
    headIcon->sprite = cdHeadSprite;
  }
  return ready;
}

void ExpressCell::showHead() {
  const int hero = info->showheromodelid();
  const auto row = hero > 0 ? HeroStarJsonData::star(hero, 1) : nullptr;
  // A positive hero without a table row has no head to show, so the icon is hidden rather than
  // left with the last customer's.
  headIcon->object().setActive(hero <= 0 || row);
  if (row)
    headIcon->sprite = AssetsManager::LoadHeroHeadSprite(std::string(row->F_hero_icon));
  else if (hero <= 0 && !headSprites.empty())
    headIcon->sprite = headSprites.front();
}

void ExpressCell::setSecState(bool on) {
  HOTFIX(this, on);
  secTag->setActive(on);
}

void ExpressCell::onClick() {
  HOTFIX(this);
  if (Express::instance) Express::instance->selectCell(this);
  Guide::touched(object());
}

void ExpressCell::frame(float) {
  updateCD();
}

void ExpressCell::updateCD() {
  HOTFIX(this);
  if (!info || info->state() != Cooling || sendtag) return;
  // Waits until more than a second past the end: a cd of 100000 is second 100, and the clock has
  // to pass 101.
  if (Net::Connection::now() <= info->cd() / 1000 + 1) return;
  // Set before asking, or each following frame would send the request again. Only checkData takes
  // it back.
  sendtag = true;
  if (Express::instance) Express::instance->requestListUpdate(nullptr);
}

void ExpressCell::updateState() {
  HOTFIX(this);
  checkCanFinish();
}
