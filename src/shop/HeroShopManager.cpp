#include "shop/HeroShopManager.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "main/UserInfo.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "shop/Charge.h"
#include "shop/HeroShopBox.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"

MEMBERS(HeroShopManager, BaseWindow, instance, currentBuilding, onClose, onClickHelp, sendGoodsRequest,
        checkTime, UpdateCommodity, showGetItem, heroItem, itemContent, itemTip, nextUpdateTime)

using Tarn::CommonVariable;

Ref<HeroShopManager> HeroShopManager::instance;

void HeroShopManager::created() {
  instance = this;
}

bool HeroShopManager::opens(Ref<UBuilding> building) {
  if (MainButtonUi::_instance) MainButtonUi::_instance->UpdateWindow(WindowType::Shop);  // hears the replies
  currentBuilding = building;
  return true;
}

void HeroShopManager::stands() {
  if (MainMenuManager::instance) MainMenuManager::instance->lendCurrency(object());
  showCommemorative(true);
  Charge::curryBuilding = currentBuilding;
}

bool HeroShopManager::closes() {
  showCommemorative(false);
  if (MainMenuManager::instance) MainMenuManager::instance->returnCurrency(object());
  return true;
}

void HeroShopManager::closed() {
  showCommemorative(false);
}

// The bar shows one more currency while the market is open; meanwhile another window may have borrowed it.
void HeroShopManager::showCommemorative(bool shown) {
  if (shown) commemorative = object().findDeep("commeNode");
  if (commemorative) commemorative->setActive(shown);
  if (commemorative && shown && UserInfo::instance) UserInfo::instance->updateInfo(nullptr, false);
}

void HeroShopManager::onClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeHeroShop();
}

void HeroShopManager::onClickHelp() {
  HOTFIX(this);
  showHelp(CommonVariable::TipType::helpHeroShop);
}

void HeroShopManager::frame(float) {
  checkTime(false);
}

void HeroShopManager::sendGoodsRequest() {
  HOTFIX(this);
  if (!currentBuilding || !mayAsk(MSG::ShopGoodsReq * 1000 + currentBuilding->id)) return;
  OrlDebug::Log(str("==============> heroshop:", currentBuilding->id));
  ShopGoodsReq request;
  request.set_buildingid(currentBuilding->id);
  Net::send(request);
}

void HeroShopManager::checkTime(bool immediately) {
  HOTFIX(this, immediately);
  const int64_t left = nextUpdateTime - Net::Connection::now();
  const bool due = nextUpdateTime < 1 || left < 0;
  if (immediately || due) sendGoodsRequest();
  itemTip->setText(due ? "--:-- :--" : clockText(left));
}

// The large place comes first.
SceneObject* HeroShopManager::cell(int index) {
  if (index == 0) return &*heroItem;
  return index > 0 && index <= itemContent->childCount() ? &itemContent->child(index - 1) : nullptr;
}

void HeroShopManager::UpdateCommodity(Shared<const ShopGoodsRes> reply) {
  HOTFIX(this, reply);
  nextUpdateTime = reply->nextrefreshtime() / 1000;
  for (int i = 0; i < reply->infos_size(); ++i)
    if (SceneObject* place = cell(i)) {
      place->setActive(true);
      place->get<HeroShopBox>()->Init(i, reply->infos(i));
    }
}

void HeroShopManager::showGetItem(Shared<const ShopGoodsBuyRes> reply) {
  HOTFIX(this, reply);
  if (SceneObject* place = cell(reply->localtion() - 1))
    place->get<HeroShopBox>()->showGetItem(reply->goodsid(), reply->goodsnum());
}
