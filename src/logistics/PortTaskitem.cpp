/*
 * Shows one order of the port in its place on the board and turns presses into requests.
 * PortManager hands in the order through updateState, which chooses between a closed place, the
 * crates with their rewards, and the countdown until the next order. The stored info is the common
 * ground: slots, stock texts and the send check all read it, and much of the code returns early
 * without it. Requests go out through PortManager::instance, and nothing here marks a crate as
 * full or an order as sent; that shows when a new info arrives.
 */
#include "logistics/PortTaskitem.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/TextMsgManager.h"
#include "inventory/stock.h"
#include "logistics/PortManager.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"
#include "ui/WindowManager.h"

MEMBERS(PortTaskitem, Fillable, updateState, getInfo, checkInfo, getItemPosition, onClickFill, onClickSend,
        onClickRefresh, updateTime, btnGo, btnRefresh, costNode, bonusNode, taskNode, cdNode, closeBoardd,
        cdtimeText, info, cdtime, waitforrequest)

namespace {

enum State { Open = 1, Away = 2 };

// Crates and rewards share one layout: the icon is the cell's first child and the text its second.
// The prefabs must keep that order.
Image& iconOf(SceneObject& cell) {
  return *cell.child(0).get<Image>();
}
Text& textOf(SceneObject& cell) {
  return *cell.child(1).get<Text>();
}

std::string waitText(int64_t left) {
  // The seconds appear only on the last day: 93784 gives 1 day, 2 hours and 3 minutes, while 3725
  // gives 1 hour, 2 minutes and 5 seconds.
  const int64_t days = left / 86400, hours = left / 3600 % 24, minutes = left / 60 % 60;
  if (days > 0) return str("下次刷新还需 ", days, "天", hours, "时", minutes, "分");
  return str("下次刷新还需 ", hours, "时", minutes, "分", left % 60, "秒");
}

}  // namespace

// --- What is seen ---

void PortTaskitem::updateState(Shared<const PortInfo> info) {
  HOTFIX(this, info);
  // The old and the new order must be compared before the member is overwritten. flyRewards also
  // needs the old one, since it reads the rewards from the member and their places from cells that
  // are still shown.
  const bool sails = this->info && this->info->state() == Open && info && info->state() == Away;
  if (sails && object().activeInScene()) flyRewards();
  this->info = info;
  // A new state arms the countdown again, so that updateTime may ask once more when it runs out.
  waitforrequest = false;
  const bool open = info && info->state() == Open;
  closeBoardd->setActive(!info);
  taskNode->setActive(open);
  bonusNode->setActive(open);
  cdNode->setActive(info && !open);
  if (open) return showCrates();
  if (!info) return;
  // The order's time is in milliseconds, the clock that updateTime compares it with in seconds.
  cdtime = info->cd() / 1000;
  updateTime();
}

void PortTaskitem::showCrates() {
  // This is a pointer into the dictionary and is null when no such building is known; the crates
  // then get their icons but no item message.
  const Ref<UBuilding>* port = UBuildingManager::buildingforTypeDic.get(BuildingType::gangkou);
  // Both rows are fitted to the same number of items, so a crate and its reward share an index.
  // With three items, cells from index 3 on are hidden.
  for (SceneObject* row : {&*costNode, &*bonusNode})
    for (int i = 0; i < row->childCount(); ++i) row->child(i).setActive(i < info->items_size());
  for (int i = 0; i < std::min(info->items_size(), costNode->childCount()); ++i) {
    const PortItem& item = info->items(i);
    iconOf(costNode->child(i)).sprite = AssetsManager::LoadItemIcon(item.itemid());
    if (port)
      costNode->child(i).get<TextMsgManager>()->Init(item.itemid(), item.num(), *port, 0, WindowType::SkipUI);
  }
  for (int i = 0; i < std::min(info->items_size(), bonusNode->childCount()); ++i) {
    if (!info->items(i).reward_size()) continue;
    // A cell has room for one reward, so the first one stands for the crate.
    const Item& reward = info->items(i).reward(0);
    iconOf(bonusNode->child(i)).sprite = AssetsManager::LoadItemIcon(reward.itemid());
    textOf(bonusNode->child(i)).setText(str(reward.num()));
  }
  showStock();
}

void PortTaskitem::showStock() {
  // A change in the store can come while the place is closed or the ship is away, when there are
  // no crates to label.
  if (!info || info->state() != Open) return;
  for (int i = 0; i < std::min(info->items_size(), costNode->childCount()); ++i) {
    const PortItem& item = info->items(i);
    textOf(costNode->child(i)).setText(item.isfull() ? "已装满" : stockText(item.itemid(), item.num()));
  }
}

void PortTaskitem::frame(float) {
  updateTime();
  // The state is polled in each frame, so the buttons come back by themselves once the order no
  // longer waits, without a call from PortManager.
  const bool waits = info && PortManager::instance && PortManager::instance->waits(info->id());
  for (SceneObject* button : {&*btnGo, &*btnRefresh}) button->get<Button>()->interactable = !waits;
}

void PortTaskitem::updateTime() {
  HOTFIX(this);
  if (!info || info->state() != Away) return;
  const int64_t left = std::max<int64_t>(cdtime - Net::Connection::now(), 0);
  cdtimeText->setText(waitText(left));
  // The flag is set by the first update that finds no time left, and later ones see it and stay
  // quiet. Testing the time first matters: otherwise the flag would be used up at once.
  if (left == 0 && !std::exchange(waitforrequest, true) && PortManager::instance)
    PortManager::instance->requestExchangeList(nullptr);
}

Shared<const PortInfo> PortTaskitem::getInfo() const {
  HOTFIX_VALUE(this);
  return info;
}

bool PortTaskitem::checkInfo(int id) const {
  HOTFIX_VALUE(this, id);
  return info && info->id() == id;
}

// --- Loading ---

Fillable::Slot PortTaskitem::slot(int index) {
  // Indices count from 1 here, as in getItemPosition, while the message counts from 0. An index
  // outside the order gives an empty slot.
  if (!info || index < 1 || index > info->items_size()) return {};
  const PortItem& item = info->items(index - 1);
  Slot slot{.order = info->id(), .itemId = item.itemid(), .num = item.num(), .isFull = item.isfull()};
  for (const Item& reward : item.reward())
    if (reward.itemid() == ItemId::experience) slot.experience = int(reward.num());
  return slot;
}

Vec3 PortTaskitem::getItemPosition(int index) {
  HOTFIX_VALUE(this, index);
  // The limit is the number of cells, not of items, because a position is read from the scene and
  // needs no order.
  if (index < 1 || index > costNode->childCount()) return {};
  return costNode->child(index - 1).worldPosition();
}

void PortTaskitem::fill(int index, int repayOption) {
  if (!info || !PortManager::instance) return;
  PortManager::instance->requestFill(info->id(), index, repayOption);
  PortManager::instance->closeFillTip();
}

void PortTaskitem::onClickFill(int index) {
  HOTFIX(this, index);
  if (PortManager::instance) PortManager::instance->showFillTip(this, index);
}

// --- The whole order ---

std::map<int, int> PortTaskitem::needed(const PortInfo& order) {
  // Amounts are summed by item: two unloaded crates with 5 and 7 of the same item need 12.
  // Checking them one by one would pass with 7 in store.
  std::map<int, int> goods;
  for (const PortItem& item : order.items())
    if (!item.isfull()) goods[item.itemid()] += item.num();
  return goods;
}

bool PortTaskitem::inStore(const PortInfo& order) {
  // An item that isn't in the dictionary counts as lacking. An order whose crates are all full
  // needs nothing, so it passes and can be sent.
  return std::ranges::all_of(needed(order), [](const auto& entry) {
    const double* held = InventoryManager::itemDic.get(entry.first);
    return held && *held >= entry.second;
  });
}

void PortTaskitem::onClickSend() {
  HOTFIX(this);
  if (!info || !PortManager::instance) return;
  PortManager::instance->closeFillTip();
  // With goods lacking, the purchase is offered and nothing is sent; the player has to press again
  // afterwards.
  if (!inStore(*info)) return PortManager::instance->offerMissing(*info);
  PortManager::instance->sendPortSend(info->id());
}

void PortTaskitem::flyRewards() {
  // Runs before updateState replaces the order. Without a ToastManager the loop ends at once and
  // the rewards don't fly.
  const Ref<ToastManager> toasts = ToastManager::Instance;
  for (int i = 0; toasts && i < std::min(info->items_size(), bonusNode->childCount()); ++i) {
    if (!info->items(i).reward_size()) continue;
    const Item& reward = info->items(i).reward(0);
    SceneObject& cell = bonusNode->child(i);
    toasts->createGetItem(cell.worldPosition(), reward.itemid(), int(reward.num()),
                          cell.child(0).scale().x / 2);
    MusicManager::play(Sound::windowOpen);
  }
}

void PortTaskitem::onClickRefresh() {
  HOTFIX(this);
  const Ref<PortManager> port = PortManager::instance;
  if (!info || !port) return;
  port->closeFillTip();
  if (!port->freeRefresh()) return port->requestJewelRefresh(info->id());
  // The id is copied when the question is put, so a yes refers to the order that was asked about,
  // even if this place has been given another one meanwhile.
  askPlayer("是否刷新当前任务？本次免费", [port, id = info->id()] { port->requestRefresh(id); });
}
