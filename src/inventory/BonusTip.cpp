/*
 * Fills one window with either a list of items or a caught fish. Both forms of show go through
 * open, which sets the mode, switches between the two layouts and brings the window to the front;
 * Dofly later goes by that mode and the kept reply. A click asks the effects to close with close
 * as the callback, and HideWindow finally lets the next celebration come.
 */
#include "inventory/BonusTip.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/layoutGroup.h"
#include "engine/text.h"
#include "game/Fishing.pb.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "minigame/fishing/FishingWindow.h"
#include "net/messageValue.h"
#include "task/Achievement.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

MEMBERS(BonusTip, BaseWindow, mode, itemChangeRes,
        (show, void(Shared<const ItemShowRes>), void(Shared<const FishingResultRes>)), onClick, close, Dofly,
        listContent, title, fishContent, NewTag, fishIcon, fishName, HideWindow)

void BonusTip::created() {
  // InventoryManager::showBonus looks at this object to see whether a further reward has to wait.
  if (MainButtonUi::_instance) MainButtonUi::_instance->BonusTip = object();
}

void BonusTip::frame(float) {
  // Done in each frame, so that a guide which comes up while the window is open is hidden too.
  if (Guide::instance) Guide::instance->hide();
}

bool BonusTip::opens(Ref<UBuilding>) {
  endCells(*listContent, 0);
  return true;
}

void BonusTip::show(Shared<const ItemShowRes> itemChangeRes) {
  HOTFIX(this, itemChangeRes);
  // Kept for Dofly, which needs the items after this call has ended.
  this->itemChangeRes = itemChangeRes;
  // The server's showtype is used directly as the mode, so gained and takenBack must keep the
  // values 1 and 2 that InventoryManager::show knows. The sound below depends on the mode set
  // here.
  open(itemChangeRes->showtype());
  if (mode != takenBack) MusicManager::play(Sound::reward);
  endCells(*listContent, 0);
  constexpr int usual = 6, rows = 4;  // more would push the button off the screen
  // The division rounds up: 24 items still fit in 6 columns, 25 need 7 and 30 need 8, so there are
  // never more than 4 rows.
  listContent->need<GridLayout>().columns = std::max(usual, (itemChangeRes->items_size() + rows - 1) / rows);
  int shown = 0;
  for (const ItemInfo& item : itemChangeRes->items()) {
    SceneObject& cell = cellAt(*listContent, shown);
    // The text stays empty because countUp writes the number.
    showItem(cell, item.itemid(), "");
    countUp(*cell.findDeep("count"), item.num(), "x");
    popIn(cell, shown++);
  }
}

void BonusTip::show(Shared<const FishingResultRes> fishingResultRes) {
  HOTFIX(this, fishingResultRes);
  open(caught);
  const auto& first = fishingResultRes->newitem();
  // There may be no row for the catch; then the icon and the mark are hidden and the name is
  // empty.
  const auto row = FishingWindow::caught(*fishingResultRes);
  fishIcon->sprite = row ? AssetsManager::LoadFishingIcon(row->F_picture) : Sprite{};
  fishIcon->object().setActive(bool(fishIcon->sprite));
  fishName->setText(row ? std::string(row->F_name) : "");
  // The mark appears only if the reply names this very fish first among its new ones.
  NewTag->setActive(row && !first.empty() && first[0] == row->id);
}

void BonusTip::open(int mode) {
  this->mode = mode;
  object().setActive(true);
  object().toFront();  // also of a help text that is being read
  title->setText(mode == caught ? "钓到啦" : mode == takenBack ? "收回物品" : "获得奖励");
  fishContent->setActive(mode == caught);
  listContent->setActive(mode != caught);
  if (const Ref<CameraManager> camera = CameraManager::instance) {
    camera->IsUsingUI = true;
    camera->IsPanning = false;
  }
  if (GetEffmang()) GetEffmang()->Open(nullptr, false, nullptr);
}

void BonusTip::Dofly() {
  HOTFIX(this);
  const Ref<ToastManager> toasts = ToastManager::Instance;
  if (mode == caught || !itemChangeRes || !toasts) return;
  // Cell i belongs to item i, as show has filled them in this order; the smaller count keeps both
  // indexes in range.
  for (int i = 0; i < std::min(itemChangeRes->items_size(), listContent->childCount()); ++i) {
    const SceneObject& cell = listContent->child(i);
    const ItemInfo& item = itemChangeRes->items(i);
    // Counts arrive as doubles, and 2e9 still fits into an int.
    toasts->createGetItem(cell.worldPosition(), item.itemid(), int(std::min(item.num(), 2e9)),
                          cell.scale().x);
  }
}

// --- Closing ---

void BonusTip::onClick() {
  HOTFIX(this);
  if (GetEffmang()) GetEffmang()->Close(mine([this] { close(); }), false);
}

void BonusTip::close() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::BonusTip, nullptr);
}

void BonusTip::HideWindow(bool needEffect, Action callback, bool ControlBtn) {
  HOTFIX(this, needEffect, callback, ControlBtn);
  // The base class goes first: as long as this object is active, InventoryManager would put a
  // waiting reward off again.
  BaseWindow::HideWindow(needEffect, std::move(callback), ControlBtn);
  Achievement::celebrateNext();
}
