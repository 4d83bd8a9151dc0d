/*
 * Keeps the player's items as the server tells them and passes the news on. Changed counts go
 * through loadRes into itemDic, then the room is counted, and only then are windows and badges
 * refreshed, because they read the store. Notices of rewards go through show to a pop-up or a
 * short tip; what finds another pop-up open waits in CurryBonus or CurryLevelUp for showPutOff.
 * The store is static and works without the window, so instance may be null throughout.
 */
#include "inventory/InventoryManager.h"

#include <algorithm>
#include <limits>
#include <set>
#include <utility>

#include "building/UBuilding.h"
#include "building/UBuildingUnlockWnd.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/Item.pb.h"
#include "hero/HeroEmploy.h"
#include "hero/HeroManagerPlus.h"
#include "inventory/ExchangeItem.h"
#include "inventory/ItemPackUse.h"
#include "inventory/ItemUse.h"
#include "inventory/NotEnoughUIManager.h"
#include "inventory/SellBoard.h"
#include "logistics/Express.h"
#include "logistics/PortManager.h"
#include "logistics/Train.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "main/UserInfo.h"
#include "market/MarketManager.h"
#include "market/MarketWnd.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "task/Achievement.h"
#include "toast/ToastManager.h"
#include "ui/WindowManager.h"

MEMBERS(InventoryManager, BaseWindow, instance, itemDic, itemLimitTime, nowtotalnum, inquireAmount, sortIndex,
        sellOperateId, priceType, initListener, clearListener, Clear, showInventory, changeSort, Resort,
        updateNum, onItemClick, checkSellStatus, onClickHelp, onClickClose, getItemNameByID, checkPriceInfo,
        toShowUpgrade, hideUpgrade, requestUpgrade, UpdateDateShow, onBuildingUpgrade, btn, content, itemNum,
        recycleText, roomBar, recycleProgress, sellBoard, exchangeBoard, itemUseBoard, itemPackUseBoard,
        upgradeBtn, upgradeNode, upgradeCostContent, upgradeTip, notEnough, IsNotEnough, onDataRes, loadRes,
        recycleIcon, CurryLevelUp, CurryBonus, updateItemData, GetGoldNode, onClose)

Ref<InventoryManager> InventoryManager::instance;

namespace {

// Inside the class the plain name means the flag of the first list, so this table has to be
// written ::told there.
constexpr MSG::Id told[] = {MSG::ItemChangeRes, MSG::ItemShowRes, MSG::ItemNumRes};
constexpr int lastMoney = 9;  // items up to here stand on the bar at the top

// Large balances must not turn negative.
int whole(double count) {
  // A count of 3e9 becomes 2147483647; without the clamp, converting a double that does not fit an
  // int is undefined.
  constexpr double most = std::numeric_limits<int>::max();
  return int(std::clamp(count, -most, most));
}

bool takesRoom(int item) {
  // An item that the table does not know counts as taking room.
  const auto row = ItemJsonData::getItemData(item);
  return !row || row->occupation_warehouse == 1;
}

// "小麦 +3" for the first thing gained.
std::string gain(const ItemShowRes& shown) {
  const auto row = shown.items_size() ? ItemJsonData::getItemData(shown.items(0).itemid()) : nullptr;
  return row ? str(std::string(row->F_name), " +", digits(shown.items(0).num())) : "";
}

// The pop-up that celebrates, while it is open.
Ref<Achievement> celebration() {
  // Null unless the pop-up exists and is active, so callers need to test only this one pointer.
  const Ref<ToastManager> toasts = ToastManager::Instance;
  const bool open = toasts && toasts->achievement && toasts->achievement->object().active();
  return open ? toasts->achievement : nullptr;
}

}  // namespace

void InventoryManager::initListener() {
  HOTFIX();
  Tarn::MsgManager::listen(::told, &onDataRes);
}

void InventoryManager::clearListener() {
  HOTFIX();
  Tarn::MsgManager::unlisten(::told, &onDataRes);
}

void InventoryManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  switch (msg) {
    case MSG::ItemChangeRes:
      loadRes(*messageEvent.as<ItemChangeRes>());
      // exchange returns the former value, so the check runs for the first list only, until Clear
      // resets the flag.
      if (!std::exchange(told, true)) Tarn::CommonVariable::checkDataInitOver();
      break;
    case MSG::ItemNumRes: {
      const auto reply = messageEvent.as<ItemNumRes>();
      // Writes the one count and nothing more: no window is refreshed and the room is not counted
      // again. Unlike in take, a count of 0 stays as an entry.
      itemDic[reply->itemid()] = reply->num();
      itemLimitTime[reply->itemid()] = reply->exprietime();
      break;
    }
    case MSG::ItemShowRes:
      show(messageEvent.as<ItemShowRes>());
      break;
  }
}

void InventoryManager::loadRes(const ItemChangeRes& change) {
  HOTFIX(change);
  // Gains are shown only while sellOperateId names an item in the table; at its resting value of
  // -1 money comes in quietly.
  const bool watched = sellOperateId >= 1 && ItemJsonData::getItemData(sellOperateId);
  std::set<int> changed;  // after a broken line the server tells of all
  for (const ItemInfo& item : change.items()) {
    const double* held = itemDic.get(item.itemid());
    // The old count has to be read before take overwrites or erases it.
    const double before = held ? *held : 0;
    if (before != item.num()) changed.insert(item.itemid());
    const double gain = take(item);
    if (before > item.num() && instance) instance->sellBoard->taken(item.itemid());
    if (watched && item.itemid() <= lastMoney && gain > 0) showGain(item.itemid(), gain);
  }
  countRoom();
  if (const Ref<InventoryManager> window = instance) {
    // At most one of the three runs, the most particular first: the item being sold, then the one
    // on the sell board, then any other change.
    if (changed.contains(sellOperateId))
      window->checkSellStatus();
    else if (changed.contains(window->sellBoard->itemId))
      window->Resort();
    else if (!changed.empty())
      window->updateNum();  // who is about to sell something else goes on
    window->checkPriceInfo();
  }
  if (UserInfo::instance) UserInfo::instance->updateInfo(nullptr, false);
  // Comes last, as the others judge by the store and the room that have just been brought up to
  // date.
  refreshOthers();
}

// What they can do depends on what the player has.
void InventoryManager::refreshOthers() {
  if (Train::instance) Train::instance->updateRedDot(nullptr);
  if (Express::instance) Express::instance->UpdateRedDot(nullptr);
  if (PortManager::instance) PortManager::instance->updateRedDot(nullptr);
  if (MarketWnd::instance) MarketWnd::instance->UpDateMarketScore();
  if (MarketManager::instance) MarketManager::instance->UpDateMarketScore();
  if (const auto window = MainButtonUi::opened<UBuildingUnlockWnd>(WindowType::UnlockWindow))
    window->storeChanged();
  // Null makes it check the last list of heroes against the new counts.
  HeroManagerPlus::updateRedDot(nullptr);
  HeroEmploy::updateRedDot();
}

// What has come of an item; an entry that was empty until now counts as no gain.
double InventoryManager::take(const ItemInfo& item) {
  const int id = item.itemid();
  // Nothing left means no entry at all, and the comma expression returns a gain of 0.
  if (item.num() <= 0) return itemDic.erase(id), 0;
  const double* held = itemDic.get(id);
  // The expiry is taken over only with a new entry; later changes of the count leave it as it is.
  if (!held) itemLimitTime[id] = item.exprietime();
  // Without an entry a count of 5 is a gain of 5, from 3 to 5 it is 2, and from an entry of 0 it
  // is 0. From 5 to 3 it is -2, which loadRes does not show.
  const double gain = !held ? item.num() : *held > 0 ? item.num() - *held : 0;
  // Must follow the gain, because held points at the very value that is overwritten here.
  itemDic[id] = item.num();
  return gain;
}

void InventoryManager::showGain(int item, double gain) {
  static const OrderedMap<int, int> sounds{{ItemId::jewel, Sound::payDone},
                                           {ItemId::coin, Sound::coin},
                                           {ItemId::commemorative, Sound::marketOpen},
                                           {ItemId::drawTicket, Sound::marketOpen}};
  // An item without a sound in the table still flies, only silently.
  if (const int* sound = sounds.get(item)) MusicManager::play(*sound);
  const Ref<ToastManager> toasts = ToastManager::Instance;
  if (!toasts) return;
  constexpr float size = 0.3f;
  // UserInfo is looked up when the callback runs, since it may have gone by then.
  toasts->createGetItemTipFormInventory(item, whole(gain), size, [count = whole(gain)] {
    if (UserInfo::instance) UserInfo::instance->OpenAddGoldNum(count);
  });
}

void InventoryManager::countRoom() {
  double room = 0;
  // Added up as doubles and clamped once more at the end, so that several large counts cannot
  // overflow on the way.
  for (const auto& [id, count] : itemDic)
    if (takesRoom(id)) room += whole(count);
  nowtotalnum = whole(room);
}

void InventoryManager::show(const Shown& shown) {
  // These are the values of showtype; any other is logged and then ignored. BonusTip::Mode uses
  // the same 1 and 2.
  enum { gained = 1, takenBack = 2, levelUp = 3, text = 4 };
  OrlDebug::Log(str("===========on item Loom show ", shown->showtype()));
  switch (shown->showtype()) {
    case gained:
    case takenBack:
      return showBonus(shown);
    case levelUp:
      showLevelUp(shown);
      // Done at once, even if the level-up pop-up itself has to wait.
      if (MainMenuManager::instance) MainMenuManager::instance->UpdateButton();
      return;
    case text:
      return ToastManager::tip(gain(*shown));
  }
}

// Whatever is open stays until the player has read it. What comes meanwhile is shown together.
void InventoryManager::showBonus(const Shown& bonus) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (celebration() || (main && main->BonusTip && main->BonusTip->active())) {
    // A new message is built because the waiting one is shared and const. MergeFrom appends the
    // items, so those that came first stay in front.
    const auto all = std::make_shared<ItemShowRes>();
    if (CurryBonus) all->MergeFrom(*CurryBonus);
    all->MergeFrom(*bonus);
    CurryBonus = all;
  } else if (main) {
    main->showBonusTip(bonus);
  }
}

void InventoryManager::showLevelUp(const Shown& rewards) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  const Ref<Achievement> open = celebration();
  const bool rewarded = main && main->BonusTip && main->BonusTip->active();
  // A reward or another kind of celebration makes the level-up wait; a level-up pop-up that is
  // already open does not.
  if (rewarded || (open && open->achType != Achievement::LevelUp)) {
    CurryLevelUp = rewards;
    return;
  }
  if (const Ref<ToastManager> toasts = ToastManager::Instance)
    toasts->showAchievement(Achievement::LevelUp, "LevelIcon", str(Tarn::UserData::level), rewards);
  MusicManager::play(Sound::levelUp);
}

void InventoryManager::showPutOff() {
  // Both are taken out before either is shown, because showBonus and showLevelUp may put them off
  // again into the same variables, and emptying those afterwards would lose them. The bonus goes
  // first; if its pop-up is then open, the level-up waits for the next call.
  const Shown bonus = std::exchange(CurryBonus, nullptr), rewards = std::exchange(CurryLevelUp, nullptr);
  if (bonus) showBonus(bonus);
  if (rewards) showLevelUp(rewards);
}

int InventoryManager::inquireAmount(int id) {
  HOTFIX_VALUE(id);
  // Looked up with get, not with [], so that asking creates no entry; take would treat an entry of
  // 0 as no gain.
  const double* held = itemDic.get(id);
  return held ? whole(*held) : 0;
}

void InventoryManager::updateItemData(int ID, int increment) {
  HOTFIX(this, ID, increment);
  // Here an entry is created if there is none. The count stops at 0: 2 held and an increment of -5
  // leave 0, and the entry remains.
  double& held = itemDic[ID];
  held = std::max(held + increment, 0.0);
}

// Leaves nothing of the former login: no sale under way, no reward waiting, and the next
// ItemChangeRes counts as the first list again.
void InventoryManager::Clear() {
  HOTFIX();
  itemDic.clear();
  itemLimitTime.clear();
  sortIndex = nowtotalnum = 0;
  sellOperateId = priceType = -1;
  CurryLevelUp = CurryBonus = nullptr;
  instance = nullptr;
  told = false;
}
