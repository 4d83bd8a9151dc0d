#include "inventory/ItemPackUse.h"

#include "core/cooldown.h"
#include "core/tables/item.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "ui/itemCell.h"

MEMBERS(ItemPackUse, ItemPanel, currentIndex, chooseItemId, Show, UpdateChooseItems, OnSelect,
        RequestExchange, content, exchangeNumText, OnDataRes)

void ItemPackUse::created() {
  Tarn::MsgManager::AddListener(MSG::ItemUseRes, {this, &ItemPackUse::OnDataRes});
}

void ItemPackUse::destroyed() {
  Tarn::MsgManager::RemoveListener(MSG::ItemUseRes, {this, &ItemPackUse::OnDataRes});
}

void ItemPackUse::Show(int item) {
  HOTFIX(this, item);
  const int held = InventoryManager::inquireAmount(item);
  open(item);
  offer(held > 0, held);
  UpdateChooseItems();
}

void ItemPackUse::showNumbers() {
  exchangeNumText->setText(str(exchangeNum, "/", totalNum));
}

void ItemPackUse::UpdateChooseItems() {
  HOTFIX(this);
  chooseItemIdList.clear();
  chooseItemId = 0;
  const auto pack = ItemJsonData::getItemData(itemId);
  for (const auto& reward : itemRandomJsonData::getGroupDataList(pack ? pack->F_parameter : 0)) {
    const int index = int(chooseItemIdList.size());
    SceneObject& cell = cellAt(*content, index);
    showItem(cell, reward->F_item, str("x", std::max(reward->f_num, 1)));
    Button& button = *cell.get<Button>();
    button.click.clear();
    button.click.add(mine([=, this] { OnSelect(index); }));
    chooseItemIdList.push_back(reward->F_item);
  }
  endCells(*content, int(chooseItemIdList.size()));
  ready = !chooseItemIdList.empty();
  if (ready) OnSelect(0);
}

void ItemPackUse::OnSelect(int index) {
  HOTFIX(this, index);
  currentIndex = index;
  chooseItemId = chooseItemIdList.at(size_t(index));
  for (int i = 0; i < content->childCount(); ++i) content->child(i).find("secTag")->setActive(i == index);
}

void ItemPackUse::RequestExchange() {
  HOTFIX(this);
  if (!chooseItemId || !mayAsk(MSG::ItemUseReq)) return;
  ItemUseReq request;
  request.set_itemid(itemId);
  request.set_itemnum(exchangeNum);
  request.add_options(chooseItemId);
  asked.send(request, {MSG::ItemUseRes});
}

void ItemPackUse::OnDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  Close();
}
