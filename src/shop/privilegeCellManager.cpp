#include "shop/privilegeCellManager.h"

#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/cost.h"
#include "core/tables/shop.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Privilege.pb.h"
#include "main/MainMenuManager.h"
#include "net/NetManager.h"
#include "net/msg.h"
#include "shop/PrivilegeManager.h"

MEMBERS(privilegeCellManager, Component, PrivilegeId, ButOver, InIt, Buy, requestPay, requestExchange, title,
        content, primary, enableTime, currencyIcon, nowValue, rmtValue, buy, buyOver, data, chargeType)

namespace {

void write(const Ref<Text>& text, const std::string& value) {
  if (text) text->setText(value);
}

std::pair<int, int> priceOf(const BaseFormData::Text& text) {  // item and count
  ItemCounts cost;
  readCostWithoutFailures(text, cost);
  return cost.empty() ? std::pair(0, 0) : std::pair<int, int>(*cost.begin());
}

}  // namespace

void privilegeCellManager::InIt(bool ButOver) {
  HOTFIX(this, ButOver);
  this->ButOver = ButOver;
  enableLeftTime = -1;
  if (!ButOver) write(enableTime, "");
  data = PrivilegeParameterJsonData::getItemData(PrivilegeId);
  if (data && !showPrice()) return OrlDebug::Log(str("the goods of privilege ", PrivilegeId, " are gone"));
  const bool waits = data && data->charge_type && !PrivilegeManager::instance->priced;
  buy->setActive(!ButOver && !waits);
  buyOver->setActive(ButOver);
}

bool privilegeCellManager::showPrice() {
  if (ChargeJsonData::getItemData(data->charge_type)) chargeType = data->charge_type;
  write(title, data->title);
  write(content, data->content);
  if (currencyIcon) currencyIcon->object().setActive(chargeType == 0);
  if (chargeType == 0) {
    const auto [item, count] = priceOf(data->price_now);
    write(primary, str(priceOf(data->price_original).second));
    nowValue->setText(str(count));
    rmtValue->setText("");
    if (currencyIcon) currencyIcon->sprite = AssetsManager::LoadLitterItemIcon(item);
    return true;
  }
  const auto goods = ChargeJsonData::getItemData(chargeType);
  if (!goods) return false;
  write(primary, goods->moneyGameOriginal);
  nowValue->setText(goods->moneyGame);
  rmtValue->setText(goods->moneyGame);
  return true;
}

// The bundle shows no time.
void privilegeCellManager::frame(float) {
  constexpr int bundle = 4;
  if (!ButOver || PrivilegeId == bundle || !PrivilegeManager::instance) return;
  const auto held = PrivilegeManager::instance->CurryHaveInfos.get(PrivilegeId);
  if (!held) return;
  const int64_t left = (*held)->endtime() / 1000 - Net::Connection::now();
  if (left < 1) return InIt(false);
  if (std::exchange(enableLeftTime, left) != left)
    write(enableTime, "剩余时间" + MainMenuManager::timeLeft(left, true));
}

void privilegeCellManager::Buy() {
  HOTFIX(this);
  if (!mayAsk(MSG::BuyPrivilegeReq)) return;
  chargeType ? requestPay() : requestExchange();
}

void privilegeCellManager::requestPay() {
  HOTFIX(this);
  if (PrivilegeManager::instance) PrivilegeManager::instance->requestPay(chargeType);
}

void privilegeCellManager::requestExchange() {
  HOTFIX(this);
  BuyPrivilegeReq request;
  request.set_privilegeid(PrivilegeId);
  exchange.send(request, {MSG::PrivilegesInfoRes});
}
