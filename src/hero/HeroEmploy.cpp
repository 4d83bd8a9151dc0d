#include "hero/HeroEmploy.h"

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/PlayerPrefsOverride.h"
#include "core/coloured.h"
#include "core/cooldown.h"
#include "core/cost.h"
#include "core/ids.h"
#include "core/tables/hero.h"
#include "core/tip.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroDetail.h"
#include "hero/HeroManagerPlus.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/news.h"
#include "net/send.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/EffectsManager.h"
#include "ui/Help.h"

MEMBERS(HeroEmploy, BaseWindow, instance, closeEmploy, onClickHelp, openCharge, onClickOnce, onClickTen,
        DrawOnce, DrawTen, requestDrawNum, ReqHeroDrawPool, updateCoinsData, updateDrawNum, SaveHero,
        updateRedDot, showHeroDrawResult, presents, ShowDrawCard, closeResult, OpenShow, CloseShow,
        showPreView, closePreview, UpdatePreView, nownum, maxnum, drawText, jewelText, dwcoinText, numtip,
        unitIcons, priceText, box, details, isOpen, resultNode, resultSingle, resultTen, heroShow, heroPlace,
        resultEffMang, showEffMang, previewEffMang, resultText, newName, newRank, newClose, previewNode,
        previewContent, previewText, previewView, onDataRes)

using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<HeroEmploy> HeroEmploy::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::HeroDrawRes, MSG::HeroDrawConfigRes, MSG::HeroDrawPoolRes};

// The price of a draw: tickets, or something else when there are too few of them.
ItemCounts priceOf(int draw) {
  ItemCounts first, other;
  if (const auto row = HeroDrawConfigJsonData::getItemData(draw)) {
    readCostWithoutFailures(row->F_cost1, first);
    readCostWithoutFailures(row->F_cost2, other);
  }
  return holds(first) ? first : other;
}

std::string amount(int item) {
  constexpr int many = 100000;
  const int held = InventoryManager::inquireAmount(item);
  return held >= many ? str(held / 1000, "K") : str(held);
}

}  // namespace

void HeroEmploy::created() {
  instance = this;
  MsgManager::listen(heard, &onDataRes);
}

void HeroEmploy::destroyed() {
  MsgManager::unlisten(heard, &onDataRes);
}

// --- Opening and closing ---

bool HeroEmploy::opens(Ref<UBuilding>) {
  for (const Ref<SceneObject>& panel : {Ref<SceneObject>(resultNode), Ref<SceneObject>(previewNode),
                                        Ref<SceneObject>(heroShow), Ref(details->object())})
    panel->setActive(false);
  updateCoinsData();
  nownum = maxnum = 0;
  numtip->setText("");
  showBox(false);
  return true;
}

void HeroEmploy::askAgain() {
  if (!HeroManagerPlus::lastRes) HeroManagerPlus::requestHeroList(0);  // whom the player has is not new
  requestDrawNum();
  ReqHeroDrawPool();
}

void HeroEmploy::closeEmploy() {
  HOTFIX(this);
  constexpr float pause = 10;
  if (mayAsk(pointerDrawID, pause)) close();
}

void HeroEmploy::onClickHelp() {
  HOTFIX(this);
  showHelp(Tarn::Ids::TipType::helpHeroEmploy);
}

void HeroEmploy::openCharge() {
  if (MainButtonUi::_instance) MainButtonUi::_instance->openChargeWnd();
}

void HeroEmploy::showBox(bool shaking) {
  box.at(0)->setActive(!shaking);
  box.at(1)->setActive(shaking);
}

// --- Prices and limits ---

void HeroEmploy::updateCoinsData() {
  HOTFIX(this);
  drawText->setText(amount(ItemId::drawTicket));
  jewelText->setText(amount(ItemId::jewel));
  dwcoinText->setText(amount(ItemId::cloudCoin));
  showPrice(Once, *unitIcons.at(0), *priceText.at(0));
  showPrice(Ten, *unitIcons.at(1), *priceText.at(1));
}

void HeroEmploy::showPrice(Draw draw, SceneObject& icon, Text& label) {
  const ItemCounts price = priceOf(draw);
  if (price.empty()) return;
  const auto& [item, count] = *price.begin();
  icon.get<Image>()->sprite = AssetsManager::LoadItemIcon(item);
  label.setText(
      coloured(holds(price) ? CommonVariable::fontcolor_white : CommonVariable::fontcolor_red, "x", count));
}

void HeroEmploy::updateDrawNum(Shared<const HeroDrawConfigRes> hdcRes) {
  HOTFIX(this, hdcRes);
  nownum = hdcRes->todaydrawnum();
  maxnum = hdcRes->todaydrawnummax();
  const char* color = nownum < maxnum ? CommonVariable::fontcolor_white : CommonVariable::fontcolor_red;
  numtip->setText(maxnum < 1 ? "" : "今日抽取次数:" + coloured(color, nownum, "/", maxnum));
}

void HeroEmploy::requestDrawNum() {
  HOTFIX(this);
  if (mayAsk(MSG::HeroDrawConfigReq)) Net::send(HeroDrawConfigReq());
}

void HeroEmploy::ReqHeroDrawPool() {
  HOTFIX(this);
  if (!mayAsk(MSG::HeroDrawPoolReq)) return;
  HeroDrawPoolReq request;
  request.set_drawtpye(1);
  Net::send(request);
}

// --- Drawing: the gift shakes for a second before it opens ---

void HeroEmploy::onClickOnce() {
  HOTFIX(this);
  press(Once, 1, &HeroEmploy::DrawOnce);
}

void HeroEmploy::onClickTen() {
  HOTFIX(this);
  press(Ten, 10, &HeroEmploy::DrawTen);
}

void HeroEmploy::press(Draw draw, int number, void (HeroEmploy::*send)()) {
  constexpr float pause = 10;
  if (!mayAsk(pointerDrawID, pause)) return;
  if (maxnum >= 1 && nownum >= maxnum) return ToastManager::tip(Tip::drawLimit);
  if (maxnum >= 1 && nownum + number > maxnum) return ToastManager::tip(Tip::drawTenLimit);
  const ItemCounts price = priceOf(draw);
  if (price.empty() || !holds(price)) return ToastManager::tip(Tip::materialsMissing);
  if (!Net::mayBegin()) return;
  showBox(true);
  later(1, send);
}

void HeroEmploy::DrawOnce() {
  HOTFIX(this);
  request(Once);
}

void HeroEmploy::DrawTen() {
  HOTFIX(this);
  request(Ten);
}

void HeroEmploy::request(Draw kind) {
  HeroDrawReq request;
  request.set_drawtpye(kind);
  if (draw.send(request)) Guide::asked(Act::Recruited);
  showBox(false);
}

void HeroEmploy::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  const Ref<HeroEmploy> window = instance;
  if (!window) return;
  switch (msg) {
    case MSG::HeroDrawConfigRes:
      return window->updateDrawNum(messageEvent.as<HeroDrawConfigRes>());
    case MSG::HeroDrawPoolRes:
      return window->UpdatePreView(messageEvent.as<HeroDrawPoolRes>());
    case MSG::HeroDrawRes:
      window->draw.answered();
      window->untaken = messageEvent.as<HeroDrawRes>();
      window->object().active() ? window->showHeroDrawResult(window->untaken) : window->closed();
      Guide::did(Act::Recruited);
      window->updateCoinsData();
      return window->requestDrawNum();
  }
}

// --- What others ask ---

bool HeroEmploy::SaveHero(std::string heroKey) {
  HOTFIX_VALUE(heroKey);
  if (PlayerPrefsOverride::HasKey(heroKey)) return true;
  PlayerPrefsOverride::SetInt(heroKey, 1);
  return false;
}

void HeroEmploy::updateRedDot() {
  HOTFIX();
  RedDotDataMgr::Main_Draw_isRead = InventoryManager::inquireAmount(ItemId::drawTicket) < 1;
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainDraw);
  if (instance) instance->updateCoinsData();
}
