#include "shop/Charge.h"

#include <set>

#include "building/UBuilding.h"
#include "core/DataDicConventer.h"
#include "core/cooldown.h"
#include "core/tables/shop.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "game/Pay.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "shop/ChargeItem.h"
#include "shop/ChargePack.h"
#include "shop/HeroShopManager.h"
#include "shop/ItemPack.h"
#include "ui/WindowManager.h"

MEMBERS(Charge, PayWindow, instance, onClickClose, UpdateOpenUBuilding, showPackInfo, requestExchange,
        loadTip, goodsContent, packContent, itemTemplates, updateGoodsList, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<Charge> Charge::instance;

void Charge::created() {
  PayWindow::created();
  instance = this;
  MsgManager::AddListener(MSG::ShopSwapMountBuyRes, static_cast<PayWindow*>(this));
}

void Charge::destroyed() {
  PayWindow::destroyed();
  MsgManager::RemoveListener(MSG::ShopSwapMountBuyRes, static_cast<PayWindow*>(this));
}

// --- Opening and closing ---

bool Charge::opens(Ref<UBuilding>) {
  object().toFront();
  orderCheckData.clear();
  return true;
}

void Charge::stands() {
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
  loadTip->object().setActive(true);
  loadTip->setText("获取商品列表中.......");
}

bool Charge::closes() {
  if (MainMenuManager::instance) MainMenuManager::instance->returnCurrency(object());
  return true;
}

void Charge::closed() {
  goodsContent->destroyChildren();
  UpdateOpenUBuilding();
  curryBuilding = nullptr;
}

void Charge::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::ChargeWnd, nullptr);
}

// What was bought here may be just what the talent market asks for.
void Charge::UpdateOpenUBuilding() {
  HOTFIX(this);
  if (curryBuilding && curryBuilding->buildingType == BuildingType::rencaishichang &&
      HeroShopManager::instance)
    HeroShopManager::instance->checkTime(true);
}

// --- The goods ---

void Charge::updateGoodsList(Shared<const PayOrdersListRes> reply) {
  HOTFIX(this, reply);
  if (!object().active()) return;
  if (reply->ordermodels().empty()) return loadTip->setText("暂无商品");
  ChargeJsonData::clear();
  loadTip->object().setActive(false);
  std::set<std::pair<int, int>> blocks;  // group and kind
  for (const PayOrderModelDTO& model : reply->ordermodels()) {
    const auto row = DataDicConventer::convertData<ChargeJsonData>(model.data());
    if (!row || row->moduleId != module) continue;
    row->init();
    row->limitNow = model.limitnumnow();
    row->refreshTime = model.limitrefreshtime();
    blocks.insert({row->showGroup, row->showType});
  }
  goodsContent->destroyChildren();
  for (const auto& [group, kind] : blocks) addBlock(group, kind);
}

void Charge::addBlock(int group, int kind) {
  if (kind < 0 || kind >= int(itemTemplates.size())) return;
  const auto rows = ChargeJsonData::getItemList(group);
  SceneObject& block = copy(*itemTemplates[size_t(kind)], &*goodsContent);
  block.setActive(true);
  if (ChargeItem* cells = block.get<ChargeItem>()) cells->init(rows);
  if (ItemPack* pack = block.get<ItemPack>()) pack->init(rows);
  if (ChargePack* packs = block.get<ChargePack>()) {
    packs->init(rows);
    if (packContent->object().active() && packContent->GroupId() == packs->GroupId()) packContent->show(rows);
  }
}

bool Charge::showPackInfo(std::vector<Row<ChargeJsonData>> rows) {
  HOTFIX_VALUE(this, rows);
  return packContent->show(rows);
}

void Charge::requestExchange(int goodsId) {
  HOTFIX(this, goodsId);
  if (!mayAsk(MSG::ShopSwapMountBuyReq)) return;
  ShopSwapMountBuyReq request;
  request.set_moduleid1(module);
  request.set_mount(goodsId);
  request.set_num(1);
  exchange.send(request, {MSG::ShopSwapMountBuyRes});
}

void Charge::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg != MSG::ShopSwapMountBuyRes) return PayWindow::onDataRes(msg, messageEvent);
  announce(Tip::exchanged, messageEvent.as<ShopSwapMountBuyRes>()->mount());
}
