/*
 * Shows the goods of one activity node and how much the player holds of the token they cost. show
 * notes the node and resets the list, askAgain sends the request, and onDataRes picks this
 * window's node out of the reply for updateGoodsList. That fills the cells and settles the token,
 * which frame then reads.
 */
#include "activity/SnowSeasonShop.h"

#include <algorithm>

#include "activity/ActivityManager.h"
#include "activity/SnowSeasonGoods.h"
#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "ui/fillCells.h"

MEMBERS(SnowSeasonShop, BaseWindow, activityNodeId, show, close, initUI, updateGoodsList, listContent,
        tipText, coinIcon, coinNum, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

namespace {

constexpr MSG::Id heard[] = {MSG::ActivityNodeFunctionRes, MSG::ActivityNodeShopBuyRes};

}  // namespace

// Goes out with the request and is compared with msghash in the reply, so answers to requests with
// another tag are dropped.
std::string SnowSeasonShop::tag() const {
  return str(object().number());
}

void SnowSeasonShop::created() {
  MsgManager::listen(heard, this);
}

void SnowSeasonShop::destroyed() {
  MsgManager::unlisten(heard, this);
}

void SnowSeasonShop::show(int activityId) {
  HOTFIX(this, activityId);
  constexpr int number = 10001;
  ShowWindow(number, true, {}, nullptr, true, nullptr);
  activityNodeId = activityId;
  initUI();
}

void SnowSeasonShop::askAgain() {
  ActivityManager::requestActivityNodeFunc(activityNodeId, tag());
}

// The season's window stays open below, so the main screen's buttons stay away.
void SnowSeasonShop::close() {
  HOTFIX(this);
  HideWindow(true, nullptr, false);
}

void SnowSeasonShop::initUI() {
  HOTFIX(this);
  endCells(*listContent, 0);
  tipText->setText("获取列表中......");
  // With 0 here, frame hides the icon and blanks the amount until the new goods name a token.
  coin = 0;
}

void SnowSeasonShop::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  // Must leave before the message is read as ActivityNodeFunctionRes below, which a purchase reply
  // is not.
  if (msg == MSG::ActivityNodeShopBuyRes) return;
  const auto reply = messageEvent.as<ActivityNodeFunctionRes>();
  if (reply->msghash() != tag()) return;
  const auto node = std::ranges::find_if(
      reply->activitynodes(), [this](const auto& one) { return one.activitynodeid() == activityNodeId; });
  if (node != reply->activitynodes().end()) updateGoodsList(*node);
}

void SnowSeasonShop::updateGoodsList(const ActivityNodeFunctionInfo& info) {
  HOTFIX(this, info);
  const auto& goods = info.shop().goods();
  fillCells(*listContent, goods, [&](SceneObject& cell, const ActivityNodeShopInfo& one) {
    cell.get<SnowSeasonGoods>()->init(one, info.activitynodeid());
  });
  tipText->setText(goods.empty() ? "暂无商品" : "");
  // The first price of the first goods stands for the whole list: if that is item 5, the window
  // shows item 5 whatever the others cost. An empty list, or first goods without a price, gives 0.
  coin = !goods.empty() && goods[0].price_size() ? goods[0].price(0).itemid() : 0;
  coinIcon->sprite = AssetsManager::LoadItemIcon(coin);
}

// The amount is read anew each frame, so it follows the inventory without a message of its own.
void SnowSeasonShop::frame(float) {
  coinIcon->object().setActive(coin);
  coinNum->setText(coin ? str(InventoryManager::inquireAmount(coin)) : "");
}
