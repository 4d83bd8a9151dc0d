/*
 * Opens a window for one row of exchange data and works out how many times the player can pay its
 * cost. init hands show to setOpen as a callback; show lists the cost items beside what is owned
 * and lowers maxNum to what the scarcest of them allows. updateExchangeNum then keeps exchangeNum
 * between 0 and maxNum and sets the buttons to match, so maxNum must be settled before it runs.
 */
#include "shop/ExchangeDetailWnd.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/coloured.h"
#include "core/cost.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "startup/serviceReply.h"
#include "ui/ExtendButton.h"
#include "ui/itemCell.h"

MEMBERS(ExchangeDetailWnd, BaseWindow, maxNum, exchangeNum, init, updateExchangeNum, onClickExchange,
        onClickClose, costListContent, targetName, exchangeNumText, targetIcon, btnAdd, btnDec, btnExchange)

using Tarn::CommonVariable;

void ExchangeDetailWnd::init(ServiceReply data) {
  HOTFIX(this, data);
  setOpen(true, mine([this, data] { show(data); }), true, nullptr);
}

void ExchangeDetailWnd::show(const ServiceReply& row) {
  constexpr int most = 9999;
  targetName->setText(row.text("F_title"));
  targetIcon->sprite = AssetsManager::LoadExchangeGoodsIcon(row.text("F_goods_photo"));
  // The loop can only lower this limit, so a cost without items leaves it at 9999.
  maxNum = most;
  exchangeNum = 0;
  ItemCounts cost;
  readCostWithoutFailures(row.text("F_purchase"), cost);
  int shown = 0;
  for (const auto& [id, needed] : cost) {
    const double* held = InventoryManager::itemDic.get(id);
    const double owned = held ? *held : 0;
    const bool enough = owned >= needed;
    // With 25 owned and 10 needed, this item allows 2. Too few owned gives 0, and so does a need
    // of 0, which would otherwise divide by zero. The cap of 2e9 keeps the double within int
    // before the cast.
    maxNum = std::min(maxNum, enough && needed ? int(std::min(owned, 2e9)) / needed : 0);
    SceneObject& cell = cellAt(*costListContent, shown++);
    cell.setActive(true);
    cell.child(1).get<Image>()->sprite = AssetsManager::LoadItemIcon(id);
    const auto item = ItemJsonData::getItemData(id);
    cell.child(2).get<Text>()->setText(item ? std::string(item->F_name) : "");
    cell.child(3).get<Text>()->setText(
        coloured(enough ? CommonVariable::fontcolor_green : CommonVariable::fontcolor_red, digits(owned)) +
        str("/", needed));
  }
  endCells(*costListContent, shown);
  // A change of 0 brings the number and the buttons in line with the new maxNum.
  updateExchangeNum(0);
}

void ExchangeDetailWnd::updateExchangeNum(int delta) {
  HOTFIX(this, delta);
  exchangeNum = std::clamp(exchangeNum + delta, 0, maxNum);
  btnDec->interactable = btnExchange->interactable = exchangeNum >= 1;
  btnAdd->interactable = exchangeNum < maxNum;
  exchangeNumText->setText(str(exchangeNum));
}

void ExchangeDetailWnd::onClickExchange() {
  HOTFIX(this);
}

void ExchangeDetailWnd::onClickClose() {
  HOTFIX(this);
  HideWindow(true, nullptr, true);
}
