/*
 * Runs the panel that turns pieces into a whole item. Show fills it from the tables and the store
 * and asks for the limits; their reply goes through onDataRes to limit, which lowers the maximum
 * and sets ready. RequestExchange sends the chosen number, and the reply to it closes the panel.
 * The listeners last from created to destroyed, so replies can also come for an item that is no
 * longer shown.
 */
#include "inventory/ExchangeItem.h"

#include "core/AssetsManager.h"
#include "core/cooldown.h"
#include "core/tables/item.h"
#include "core/tables/shop.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"

MEMBERS(ExchangeItem, ItemPanel, exchangeNumP, totalPieceNum, Show, RequestExchangeState, RequestExchange,
        pieceIcon, itemIcon, pieceNum, pieceName, itemName, totalPieceNumText, compNum, dailyLimit,
        totalLimit, onDataRes)
KNOWN_AS(ExchangeItem, totalCanExchangeNum, ExchangeItem::totalNum)
KNOWN_AS(ExchangeItem, btnComp, ExchangeItem::btnUse)
KNOWN_AS(ExchangeItem, compProgress, ExchangeItem::exchangeProgress)

void ExchangeItem::created() {
  Tarn::MsgManager::AddListener(MSG::ActivityItemExchangeRes, this);
  Tarn::MsgManager::AddListener(MSG::ActivityItemInfoRes, this);
}

void ExchangeItem::destroyed() {
  Tarn::MsgManager::RemoveListener(MSG::ActivityItemExchangeRes, this);
  Tarn::MsgManager::RemoveListener(MSG::ActivityItemInfoRes, this);
}

// Nothing can be exchanged before the server has told the limits.
void ExchangeItem::Show(int item) {
  HOTFIX(this, item);
  // The table is searched by the piece. Without a row both the whole item and the pieces for one
  // are 0, and the checks on exchangeNumP then give a maximum of 0 instead of dividing by zero.
  const auto exchange = ItemExchangeJsonData::getItemData(item);
  const int whole = exchange ? exchange->itemId : 0;
  exchangeNumP = exchange ? exchange->num : 0;
  totalPieceNum = InventoryManager::inquireAmount(item);
  open(item);
  // Read before the title gets its suffix, which would otherwise appear in pieceName too.
  const std::string name = title->text();
  title->setText(name + "兑换");
  pieceName->setText(name);
  itemName->setText(InventoryManager::getItemNameByID(whole));
  pieceIcon->sprite = AssetsManager::LoadItemIcon(item);
  itemIcon->sprite = AssetsManager::LoadItemIcon(whole);
  // Only whole sets count: 17 pieces at 5 for one make 3.
  const int most = exchangeNumP > 0 ? totalPieceNum / exchangeNumP : 0;
  // Cleared for every item shown, since limits told for an earlier one say nothing about this one.
  ready = false;
  // The first argument is a bool used as a number: the choice starts at 1 if one can be made, else
  // at 0.
  offer(most > 0, most);
  askAgain();
}

void ExchangeItem::showNumbers() {
  // Multiplied in 64 bits, as a large choice times its pieces could overflow an int.
  totalPieceNumText->setText(str(totalPieceNum, "/", int64_t(exchangeNum) * exchangeNumP));
  pieceNum->setText(std::to_string(exchangeNumP));
  compNum->setText(std::to_string(exchangeNum));
}

void ExchangeItem::RequestExchangeState() {
  HOTFIX(this);
  ActivityItemInfoReq request;
  request.set_imteid(itemId);
  Net::send(request);
}

void ExchangeItem::RequestExchange() {
  HOTFIX(this);
  if (!mayAsk(MSG::ActivityItemExchangeReq)) return;
  ActivityItemExchangeReq request;
  request.set_imteid(itemId);
  request.set_num(exchangeNum);
  asked.send(request, {MSG::ActivityItemExchangeRes});
}

void ExchangeItem::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::ActivityItemExchangeRes) return Close();
  // A reply may arrive after the panel has moved on to another item; the id keeps old limits from
  // being applied to it.
  if (const auto reply = messageEvent.as<ActivityItemInfoRes>(); reply->imteid() == itemId) limit(*reply);
}

void ExchangeItem::limit(const ActivityItemInfoRes& limits) {
  const auto text = [](int left, int total) { return total < 1 ? "无限制" : str(left, "/", total); };
  dailyLimit->setText(text(limits.dailyremaining(), limits.dailytotal()));
  totalLimit->setText(text(limits.allremaining(), limits.alltotal()));
  // Starts from what the pieces allow and lowers it by each limit. With 17 pieces at 5 for one
  // that is 3; if 2 of 10 are left for today it becomes 2, and with 0 of 10 left it becomes 0. A
  // pair of 0 and 0 means no limit and is passed over, or it would forbid every exchange.
  int most = exchangeNumP > 0 ? totalPieceNum / exchangeNumP : 0;
  for (const auto& [left, total] : {std::pair(limits.allremaining(), limits.alltotal()),
                                    std::pair(limits.dailyremaining(), limits.dailytotal())})
    if (left > 0 || total > 0) most = std::min(most, left);
  ready = true;
  // A number chosen while the reply was on its way is kept; a choice of 0 becomes 1 if the maximum
  // allows it.
  offer(exchangeNum ? exchangeNum : most > 0, most);
}
