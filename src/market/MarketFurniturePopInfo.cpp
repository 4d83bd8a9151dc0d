/*
 * Shows the goods of one counter above it and follows them while they sell. Show picks the counter
 * and fills the panel, then frame has UpdateTime compare the counter's present record with the one
 * shown. A request to take goods back is noted in cleared, and the server's answer passes through
 * OnDataRes to onChanged on the main thread, which refreshes the counters and tells the player.
 */
#include "market/MarketFurniturePopInfo.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/Loom.h"
#include "core/cooldown.h"
#include "core/tables/item.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "main/MainButtonUi.h"
#include "market/MarketScene.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

MEMBERS(MarketFurniturePopInfo, Component, furniture, info, icon, progressImg, itemNameText, numText, content,
        InitListener, ClearListener, Show, UpdateTime, OnClickCancelSell, OnClickManage, Close, OnDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

void MarketFurniturePopInfo::created() {
  InitListener();
}

void MarketFurniturePopInfo::destroyed() {
  ClearListener();
}

void MarketFurniturePopInfo::InitListener() {
  HOTFIX(this);
  // Removing first keeps a repeated call from registering the handler twice.
  ClearListener();
  MsgManager::AddListener(MSG::MarketGoodsChangeRes, {this, &MarketFurniturePopInfo::OnDataRes});
}

void MarketFurniturePopInfo::ClearListener() {
  HOTFIX(this);
  MsgManager::RemoveListener(MSG::MarketGoodsChangeRes, {this, &MarketFurniturePopInfo::OnDataRes});
}

void MarketFurniturePopInfo::Show(Ref<MarketFurniture> furniture) {
  HOTFIX(this, furniture);
  this->furniture = furniture;
  info = furniture->Info();
  object().setActive(info && info->sellitemid() > 0);
  // The lines below read the record, so a counter without goods must leave here.
  if (!object().active()) return;
  const auto item = ItemJsonData::getItemData(info->sellitemid());
  icon->sprite = AssetsManager::LoadItemIcon(info->sellitemid());
  itemNameText->setText(item ? std::string(item->F_name) : "");
  showNumber(*info);
  const Vec3 place = furniture->CenterPosition();
  content->setPosition({place.x, place.y, 0});
}

void MarketFurniturePopInfo::showNumber(const MarketFurnitureInfo& record) {
  const float left = float(record.sellitemnum()), most = float(record.sellitemmax());
  numText->setText(str(record.sellitemnum(), "/", record.sellitemmax()));
  // 30 of 120 fills a quarter. With no maximum the division is avoided: the bar is full if
  // anything is left, otherwise empty.
  progressImg->fillAmount = most > 0 ? std::clamp(left / most, 0.f, 1.f) : left > 0;
}

void MarketFurniturePopInfo::frame(float) {
  UpdateTime();
}

void MarketFurniturePopInfo::UpdateTime() {
  HOTFIX(this);
  const auto now = furniture ? furniture->Info() : nullptr;
  // Closes by itself when the counter is gone or the last item has been sold.
  if (!now || now->sellitemnum() <= 0) return Close();
  // Another item needs a new icon and name, hence a full Show; for the same item the number and
  // bar are enough.
  if (!info || now->sellitemid() != info->sellitemid()) return Show(furniture);
  showNumber(*now);
}

void MarketFurniturePopInfo::Close() {
  HOTFIX(this);
  object().setActive(false);
}

void MarketFurniturePopInfo::OnClickCancelSell() {
  HOTFIX(this);
  constexpr int changesGoods = 16050000;  // one lock for each item
  if (!info || !furniture) return;
  // Closes before the lock is tested, so the panel goes away even if no request is sent.
  Close();
  if (!mayAsk(info->sellitemid() + changesGoods)) return;
  MarketGoodsChangeReq request;
  request.set_containerid(furniture->furnitureId);
  request.set_itemid(info->sellitemid());
  // An amount of 0 takes everything back.
  request.set_itemnum(0);
  cleared[furniture->furnitureId].send(request);
}

void MarketFurniturePopInfo::OnClickManage() {
  HOTFIX(this);
  Close();
  // Close just deactivates the panel, so the counter is still known here.
  if (furniture && MainButtonUi::_instance)
    MainButtonUi::_instance->OpenMarketWnd(furniture->groupId, furniture->furnitureId);
}

void MarketFurniturePopInfo::OnDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg != MSG::MarketGoodsChangeRes) return;
  // The amount is read now, because the queued function runs after this call and must not depend
  // on the message.
  Loom::QueueOnMainThread(
      mine([this, left = messageEvent.as<MarketGoodsChangeRes>()->itemnum()] { onChanged(left); }));
}

// The market window speaks for itself.
void MarketFurniturePopInfo::onChanged(int left) {
  const Ref<BaseWindow> market = MainButtonUi::Window[WindowType::MarketWnd];
  // Emptying the map here makes each request count for one answer; a later answer starts with
  // none.
  const auto asked = std::exchange(cleared, {});
  const bool own = std::ranges::any_of(asked, [](const auto& one) { return one.second.waits(); });
  // Comes before the exits below, so the counters are refreshed even while the market window is
  // open.
  for (const auto& [id, answer] : asked) MarketScene::instance->UpdataFurnitureInfo(id);
  if (market && market->object().activeInScene()) return;
  if (!own && !object().activeInScene()) return;
  // The change was not asked for from here, so the counter shown fetches its record at once.
  if (!own && furniture) furniture->UpdateTime(true);
  ToastManager::tip(left >= 1 ? Tip::restocked : Tip::takenBack);
}
