#include "shop/ChargeButton.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/tables/shop.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "shop/Charge.h"
#include "startup/AdManager.h"
#include "toast/ask.h"
#include "ui/itemCell.h"

MEMBERS(ChargeButton, Component, init, onClickPay, onClickExchange, onClickVideo, btnPay, btnExchange,
        btnVideo, payRed, exchangeRed, videoRed, spNode, btnPayTip, btnExchangeTip, spTip, btnExchangeIcon,
        payType, goodsId, type, limited)

using Tarn::CommonVariable;

void ChargeButton::init(const ChargeJsonData& row, bool free, bool limited) {
  HOTFIX(this, row, free, limited);
  enum { video = -1, money = 0 };
  payType = row.payType;
  goodsId = row.id;
  type = row.type;
  this->limited = limited;
  const bool exchange = payType != video && payType != money;
  btnVideo->setActive(payType == video);
  btnPay->setActive(payType == money);
  btnExchange->setActive(exchange);
  for (const Bound<SceneObject>& badge : {payRed, exchangeRed, videoRed}) badge->setActive(free && !limited);
  btnPayTip->setText(row.moneyGame);
  spNode->setActive(!row.special.empty());
  spTip->setText(row.special);
  if (!exchange) return;
  const bool gift = row.moneyGame == "0";
  btnExchangeIcon->object().setActive(!gift);
  btnExchangeIcon->sprite = AssetsManager::LoadItemIcon(payType);
  btnExchangeTip->setText(gift ? "免 费" : std::string(row.moneyGame));
  btnExchangeTip->object().setPosition({gift ? 0.f : 24.f, 4});
}

bool ChargeButton::refused() const {
  if (limited) tellPlayer("购买次数已达上限");
  return limited || !Charge::instance;
}

void ChargeButton::onClickPay() {
  HOTFIX(this);
  if (!refused()) Charge::instance->onClickCharge(goodsId);
}

void ChargeButton::onClickExchange() {
  HOTFIX(this);
  if (!refused()) Charge::instance->requestExchange(goodsId);
}

void ChargeButton::onClickVideo() {
  HOTFIX(this);
  if (refused()) return;
  const int64_t self = object().number();
  AdManager::requestRewardAD(type, self, {}, [self](int64_t watched) {
    OrlDebug::Log(str("===============> check cell video ", watched, " ", self));
    if (watched == self && Charge::instance) Charge::instance->requestDataList();
  });
}

bool showLimit(Text& text, const ChargeJsonData& row) {
  if (row.limitNum < 1) return text.setText(""), false;
  const auto period = [&] {
    switch (row.limitCycle) {
      case 1:
        return "每年限购";
      case 2:
        return "每月限购";
      case 3:
        return "每周限购";
      case 6:
        return "每日限购";
      default:
        return "终身限购";
    }
  };
  const bool reached = row.limitNow < 1;
  text.setText(str(period(), "(", row.limitNow, "/", row.limitNum, ")"));
  text.color = utils::getColorFromString(reached ? CommonVariable::fontcolor_limitred
                                                 : CommonVariable::fontcolor_limit);
  return reached;
}

void showRewards(SceneObject& slots, const ChargeJsonData& row) {
  int shown = 0;
  for (const auto& [item, count] : row.Reward())
    if (shown < slots.childCount()) showItem(slots.child(shown++), item, str("x", count));
  endCells(slots, shown);
}
