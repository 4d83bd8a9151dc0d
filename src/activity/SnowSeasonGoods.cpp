#include "activity/SnowSeasonGoods.h"

#include <utility>

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/rawImage.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "game/ActivityMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "net/HttpUtil.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "shop/ExchangeGoods.h"
#include "startup/serviceReply.h"

MEMBERS(SnowSeasonGoods, Component, type, shopGoodsId, shopActivityId, productId, appId, rprice, isPointPrice,
        sellout, endtime, (init, void(const ActivityNodeShopInfo&, int), void(ServiceReply, int64_t)),
        onClickExchange, callToMiniprogram, requestItemNum, updateTime, title, num, baseprice, price,
        limitTime, icon, gameIcon, btnImg, timeTip, DownloadImage)

void SnowSeasonGoods::init(const ActivityNodeShopInfo& info, int activityNodeId) {
  HOTFIX(this, info, activityNodeId);
  type = info.type();
  const bool ofTheGame = type == 1 || type == 2;
  gameIcon->object().setActive(ofTheGame);
  icon->object().setActive(!ofTheGame);
  shopGoodsId = info.shopgoodsid();
  shopActivityId = activityNodeId;
  const auto item = ItemJsonData::getItemData(info.itemid());
  if (const Sprite picture = AssetsManager::LoadItemIcon(info.itemid())) gameIcon->sprite = picture;
  title->setText(item ? std::string(item->F_name) : "");
  const Item none, &paid = info.price_size() ? info.price(0) : none;
  coin = paid.itemid();
  cost = int(paid.num());
  const auto row = ItemJsonData::getItemData(coin);
  price->setText(row ? str(row->F_name, "x", cost) : "");
  num->setText("");
  baseprice->setText("");
  updateTime();
}

void SnowSeasonGoods::init(ServiceReply data, int64_t endtime) {
  HOTFIX(this, data, endtime);
  productId = data.text("productId");
  const float points = needDecimalNumber(data.text("pointPrice"));
  isPointPrice = points != 0;
  rprice = points;
  price->setText(isPointPrice ? str("云商积分x", int64_t(points)) : "￥" + data.text("productPrice"));
  appId = data.text("appId");
  title->setText(data.text("productName"));
  baseprice->setText("￥" + data.text("highPrice"));
  const std::string stock = data.text("productStock");
  sellout = needDecimalNumber(stock) < 1;
  num->setText(sellout ? "已售罄" : "库存" + stock);
  this->endtime = endtime;
  download.stop();
  download = DownloadImage(data.text("imagePath"));
}

Routine SnowSeasonGoods::DownloadImage(std::string url) {
  HOTFIX_ROUTINE(this, url);
  const HttpAnswer answer = co_await Http::fetch(url, *this);
  icon->texture = answer.ok() ? Texture::fromPng(answer.body) : nullptr;
  icon->object().setActive(bool(icon->texture));
}

// What the player can't pay is grey.
void SnowSeasonGoods::frame(float) {
  updateTime();
  btnImg->tint = InventoryManager::inquireAmount(coin) < cost ? Tint::Grey : Tint::Plain;
}

void SnowSeasonGoods::updateTime() {
  HOTFIX(this);
  const int64_t seconds = endtime / 1000 - Net::Connection::now();
  if (std::exchange(shownTime, seconds) == seconds) return;
  const std::string left = ExchangeGoods::timeLeft(seconds);
  limitTime->setText(left);
  timeTip->setActive(!left.empty());
}

void SnowSeasonGoods::onClickExchange() {
  HOTFIX(this);
  ActivityNodeShopBuyReq request;
  request.set_activitynodeid(shopActivityId);
  request.set_shopgoodsid(shopGoodsId);
  request.set_buynum(1);
  if (exchange.send(request, {MSG::ActivityNodeShopBuyRes}))
    OrlDebug::Log(str("====> ", shopActivityId, " ", shopGoodsId));
}

void SnowSeasonGoods::callToMiniprogram() {
  HOTFIX(this);
  const std::string path = str("pages/product/detail/detail?productId=", Net::HttpUtil::escaped(productId),
                               "&payMode=", isPointPrice ? "spt" : "rmt", "&flag=detail");
  OrlDebug::Log("on click exchange =>" + path);
  Tarn::CommonVariable::callToMiniprogramByPath(path, mine([this] { requestItemNum(); }),
                                                "打开栖禾云商小程序失败");
}

void SnowSeasonGoods::requestItemNum() {
  HOTFIX(this);
  ExchangeGoods::askForPoints();
}
