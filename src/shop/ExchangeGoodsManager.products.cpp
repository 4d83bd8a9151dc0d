// What the exchange shows of the makers' shop: its products, or a picture in their place.
#include "shop/ExchangeGoodsManager.h"

#include <algorithm>

#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "game/ActivityMsg.pb.h"
#include "net/HttpUtil.h"
#include "net/messageValue.h"
#include "shop/ExchangeGoods.h"
#include "shop/ExchangeNewActivityWnd.h"
#include "shop/ExchangeScore.h"
#include "startup/serviceReply.h"
#include "task/Guide.h"
#include "ui/itemCell.h"

using Tarn::CommonVariable;
using Tarn::UserData;

namespace {

// Called for a page of products and for a picture page alike, so the guide can go on with either.
void goodsAreShown() {
  Guide::did(Act::ScoreUsed);
}

}  // namespace

// Asks for one page of products in the given categories. The callback holds its own shares of info
// and finfo, since the answer comes long after this method has returned.
void ExchangeGoodsManager::requestGoodsInfo(int index, std::vector<int> shopId, Node info, Offer finfo) {
  HOTFIX(this, index, shopId, info, finfo);
  const std::string request = JsonHelper::ToJsonStr(
      {{"productName", ""}, {"pageIndex", index}, {"pageSize", 999}, {"categoryIds", shopId}});
  Net::HttpUtil::PostRequest(CommonVariable::shopHttpBase, request, {},
                             mine([=, this](std::optional<std::string> answer) {
                               // Comes first so that the tabs are freed whether the answer is
                               // good, unreadable or absent.
                               loaded();
                               try {
                                 // A good answer leaves the callback here. A missing one, or one
                                 // that throws Unreadable, goes on to the message below.
                                 if (answer) return updateGoodsInfos(*answer, info, finfo);
                               } catch (const ServiceReply::Unreadable& problem) {
                                 OrlDebug::LogException(problem);
                               }
                               say("商品列表获取失败，请稍后重试！");
                             }),
                             UserData::AccountToken, "POST", this);
}

void ExchangeGoodsManager::updateGoodsInfos(std::string infos, Node ninfo, Offer finfo) {
  HOTFIX(this, infos, ninfo, finfo);
  const ServiceReply reply(infos);
  const auto records = reply.list("records");
  // A tag of 1 together with an image_url replaces the products by a picture. Both fields are
  // looked for before their text is read.
  if (reply.has("tag") && reply.has("image_url") && wholeNumber(reply.text("tag")) == 1) {
    UpdateImgShopInfo(reply.text("image_url"));
    return goodsAreShown();
  }
  placeCurrency(128, 124);
  imgShopNode->setActive(false);
  loadTip->object().setActive(false);
  if (menuType == newcomers) {
    // Has to come before the product is filled in, because updateInfo empties the name and hides
    // the price, the picture and the button.
    updateNewPlayerActivity(finfo, ninfo);
    if (!records.empty())
      guarded([&] { interfaceMenu[0]->get<ExchangeNewActivityWnd>()->updateGoodsInfo(records[0]); });
  }
  if (menuType == goods) showProducts(records, ninfo);
  requestItemNum();
}

void ExchangeGoodsManager::showProducts(const std::vector<ServiceReply>& records, const Node& node) {
  interfaceMenu[goods - 1]->setActive(true);
  // The list is first ended at 0 cells, then the loop switches on one for each record, so a
  // shorter list leaves no products of the last one behind.
  endCells(*goodsContent, 0);
  goodsAreShown();
  for (size_t i = 0; i < records.size(); ++i) {
    SceneObject& cell = cellAt(*goodsContent, int(i));
    cell.setActive(true);
    // Caught for each cell, so one product with a bad field is logged and hidden while the others
    // still appear.
    try {
      // Without a node the end is 0, for which the cell shows no time limit.
      cell.get<ExchangeGoods>()->init(records[i], node ? node->timeend() : 0);
    } catch (const std::exception& problem) {
      OrlDebug::LogException(problem);
      cell.setActive(false);
    }
  }
  if (records.empty()) say("暂无商品");
}

void ExchangeGoodsManager::updateNewPlayerActivity(Offer finfo, Node info) {
  HOTFIX(this, finfo, info);
  if (finfo) interfaceMenu[0]->get<ExchangeNewActivityWnd>()->updateInfo(finfo, info);
  requestItemNum();
}

void ExchangeGoodsManager::UpdateImgShopInfo(std::string imgPath) {
  HOTFIX(this, imgPath);
  // The picture comes later; the currency is placed and the points are asked for without waiting
  // for it.
  showImgPic(imgPath);
  placeCurrency(80, 80);
  requestItemNum();
}

Routine ExchangeGoodsManager::showImgPic(std::string imgPath) {
  HOTFIX_ROUTINE(this, imgPath);
  const HttpAnswer answer = co_await Http::fetch(imgPath, *this);
  const auto picture = answer.ok() ? Texture::fromPng(answer.body) : nullptr;
  if (!picture) {
    say("加载页面失败");
    co_return;
  }
  const Vec2 window = object().size();
  // The picture fills the width and keeps its proportions: 1440 by 3600 in a window 720 wide
  // becomes 1800 high.
  const float height = window.x * picture->size().y / picture->size().x;
  imgShopPic->sprite = Sprite(picture);
  imgShopPic->object().setSize({window.x, height});
  // Never lower than the window: with a window 1280 high, a picture of 1000 still gets content of
  // 1280, and one of 1800 gets 1800.
  imgContent->setSize({imgContent->size().x, std::max(height, window.y)});
  loadTip->object().setActive(false);
  imgShopPic->object().setActive(true);
  imgShopNode->setActive(true);
  scrollImg->setPosition({0, height >= window.y ? 1.0f : 0.0f});
}

void ExchangeGoodsManager::requestItemNum() {
  HOTFIX(this);
  ExchangeGoods::askForPoints();
  // The points item and the mall score are two separate requests, and both are needed to bring the
  // display up to date.
  scoreNode->RequestMallScoreBaseShowReq();
}
