/*
 * Fills the cell of one product from the shop's reply, counts down its offer and sends the player
 * to its page. init decides between money and points, and that choice sets the id, the price, the
 * button's look and the checks made on a click. The time left is worked out anew on each frame,
 * but the texts change only when the second does. After callToMiniprogram has succeeded,
 * requestItemNum asks for the points again and reloads the manager's open tab.
 */
#include "shop/ExchangeGoods.h"

#include <cmath>
#include <optional>
#include <utility>

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/parse.h"
#include "core/timeText.h"
#include "core/utils.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/rawImage.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "game/Item.pb.h"
#include "net/HttpUtil.h"
#include "net/NetManager.h"
#include "net/send.h"
#include "shop/ExchangeGoodsManager.h"
#include "shop/ExchangeScore.h"
#include "startup/serviceReply.h"
#include "toast/ToastManager.h"

MEMBERS(ExchangeGoods, Component, productId, rprice, isPointPrice, sellout, endtime,
        (init, void(std::string, int64_t), void(ServiceReply, int64_t)), updateTime, onClickExchange,
        callToMiniprogram, requestItemNum, title, num, price, limitTime, icon, coinIcon, timeTip, btnExchange,
        looks, DownloadImage)

using Tarn::CommonVariable;

namespace {

// The points that the product's first variant costs; none when it can't be had for points.
std::optional<float> pointsOf(const ServiceReply& product) {
  if (!product.has("pointSku") || product.text("pointSku").empty()) return {};
  try {
    // A list without variants makes at(0) throw, which ends in the catch below like any other
    // unreadable variant: it is logged, and the product counts as having no price in points.
    const ServiceReply variant = product.list("pointSku").at(0);
    // The amount of money isn't used, but a variant where it isn't a number is turned down as a
    // whole.
    needDecimalNumber(variant.text("pointMoney"));
    return needDecimalNumber(variant.text("pointNum"));
  } catch (const std::exception& problem) {
    OrlDebug::LogException(problem);
    return {};
  }
}

}  // namespace

void ExchangeGoods::init(std::string infos, int64_t endtime) {
  HOTFIX(this, infos, endtime);
  init(ServiceReply(infos), endtime);
}

void ExchangeGoods::init(ServiceReply data, int64_t endtime) {
  HOTFIX(this, data, endtime);
  constexpr int room = 8;
  for (const char* key : {"productId", "pointProductId", "highPrice", "appId", "productNo"}) data.text(key);
  const std::string cost = data.text("productPrice"), stock = data.text("productStock");
  // A linePrice of 0 or less marks a product for points. With linePrice "0" and a first variant of
  // 500 points, the cell takes pointProductId and shows "x500"; with linePrice "99" it takes
  // productId and shows productPrice after the yuan sign.
  isPointPrice = needDecimalNumber(data.text("linePrice")) <= 0;
  productId = data.text(isPointPrice ? "pointProductId" : "productId");
  const std::optional<float> points = pointsOf(data);
  // A product for points whose variant couldn't be read falls back to productPrice.
  rprice = isPointPrice && points ? *points : needDecimalNumber(cost);
  price->setText(isPointPrice ? str("x", int64_t(rprice)) : "￥" + cost);
  coinIcon->setActive(isPointPrice);
  // The flag serves as the index, 0 for money and 1 for points, so looks needs two sprites; at
  // throws when one is lacking.
  btnExchange->get<Image>()->sprite = looks.at(isPointPrice);
  title->setText(utils::StringCutByBytes(data.text("productName"), room));
  sellout = needDecimalNumber(stock) < 1;
  num->setText(sellout ? "已售罄" : "库存" + stock);
  btnExchange->interactable = !sellout;
  this->endtime = endtime;
  updateTime();
  // Cells are used again for other products. Without this stop, a slow download for the earlier
  // product could still put its picture here.
  download.stop();
  download = DownloadImage(data.text("imagePath"));
}

Routine ExchangeGoods::DownloadImage(std::string url) {
  HOTFIX_ROUTINE(this, url);
  // Hidden until the new picture is there, so the old one isn't seen beside the new title. It
  // stays hidden when the download or the decoding fails.
  icon->object().setActive(false);
  const HttpAnswer answer = co_await Http::fetch(url, *this);
  icon->texture = answer.ok() ? Texture::fromPng(answer.body) : nullptr;
  icon->object().setActive(bool(icon->texture));
}

void ExchangeGoods::updateTime() {
  HOTFIX(this);
  // endtime is in milliseconds and now() in seconds: an end at 1700000090000 seen at 1700000000
  // leaves 90 seconds.
  const int64_t seconds = endtime / 1000 - Net::Connection::now();
  // exchange stores the new value and returns the old one, so frames within the same second stop
  // here and leave the texts alone.
  if (std::exchange(shownTime, seconds) == seconds) return;
  const std::string left = timeLeft(seconds);
  limitTime->setText(left);
  timeTip->setActive(!left.empty());
}

std::string ExchangeGoods::timeLeft(int64_t seconds) {
  constexpr int64_t endless = 30'000'000;
  // The limit of 30,000,000 seconds is about 347 days. An endtime of 0 gives a negative rest and
  // so an empty text too, which makes updateTime hide timeTip.
  return seconds < 1 || seconds > endless ? "" : largestPart(seconds, {" 天", "时", "分", "秒"});
}

// --- To the makers' shop ---

void ExchangeGoods::onClickExchange() {
  HOTFIX(this);
  if (sellout) return;
  // Only products for points are checked here, against the score last stored in mallScore; a price
  // equal to the score passes.
  if (isPointPrice && rprice > float(ExchangeScore::mallScore)) return ToastManager::tip("云商积分不足！");
  // The id becomes part of a query, where a character such as & would otherwise begin another
  // parameter.
  const std::string product = Net::HttpUtil::escaped(productId);
  CommonVariable::callToMiniprogramByPath(
      isPointPrice ? "pagesPlus/plus/points/detail/detail?pointProductId=" + product + "&flag=detail"
                   : "pages/product/detail/detail?productId=" + product + "&payMode=spt&flag=detail",
      nullptr, ExchangeGoodsManager::failed);
}

void ExchangeGoods::callToMiniprogram() {
  HOTFIX(this);
  CommonVariable::callToMiniprogramByPath(
      str("pages/product/detail/detail?productId=", Net::HttpUtil::escaped(productId),
          "&payMode=", isPointPrice ? "spt" : "rmt", "&flag=detail"),
      mine([this] { requestItemNum(); }), ExchangeGoodsManager::failed);
}

void ExchangeGoods::requestItemNum() {
  HOTFIX(this);
  askForPoints();
  const Ref<ExchangeGoodsManager> window = ExchangeGoodsManager::instance;
  // The plain change would ignore a tab that is open already, so the reload has to be forced. It
  // is still refused while the manager's tabs are locked.
  if (window) window->forceChangeMenuType(window->menuType);
}

void ExchangeGoods::askForPoints() {
  constexpr int points = 10001;
  ItemNumReq request;
  request.set_itemid(points);
  Net::send(request);
}
