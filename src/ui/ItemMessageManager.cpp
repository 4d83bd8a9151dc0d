#include "ui/ItemMessageManager.h"

#include "core/tables/building.h"
#include "core/tables/item.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "toast/BlankOffToast.h"
#include "toast/ToastManager.h"
#include "ui/keepOnScreen.h"

MEMBERS(ItemMessageManager, PopUpWindow, instance, itemid, itemName, messageTxt, board, initItemMessage,
        Close)

Ref<ItemMessageManager> ItemMessageManager::instance;

void ItemMessageManager::created() {
  if (!instance) instance = this;
  object().need<BlankOffToast>().OffCallback = mine([this] { Close(); });
}

void ItemMessageManager::appears() {
  ToastManager::addBlankOffToast(object());
}

void ItemMessageManager::initItemMessage(int itemid, int type) {
  HOTFIX(this, itemid, type);
  keepOnScreen(object(), board->size());
  const auto tell = [&](const auto& row, auto name, auto text) {
    this->itemid = itemid;
    itemName->setText(row ? std::string((*row).*name) : "");
    messageTxt->setText(row ? std::string((*row).*text) : "");
  };
  switch (type) {
    case item:
      return tell(ItemJsonData::getItemData(itemid), &ItemJsonData::F_name, &ItemJsonData::F_describe);
    case buff:
      return tell(BuffJsonData::getItemData(itemid), &BuffJsonData::name, &BuffJsonData::des);
    case monthlyCard:
      return tell(MonthlyCardJsonData::getItemData(itemid), &MonthlyCardJsonData::F_name,
                  &MonthlyCardJsonData::F_describe);
  }
}

void ItemMessageManager::closed() {
  ToastManager::removeBlankOffToast(object());
}

void ItemMessageManager::Close() {
  HOTFIX(this);
  close();
}
