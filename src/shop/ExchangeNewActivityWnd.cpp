/*
 * Shows the tasks of an activity beside the one product they lead to, and opens that product's
 * page once all tasks are done. updateInfo comes first: it clears the product's parts, lists the
 * tasks and works out finished. updateGoodsInfo then fills in the product and its id, which the
 * page's address needs. A click on the reward looks only at finished before it goes on to the
 * shop.
 */
#include "shop/ExchangeNewActivityWnd.h"

#include <utility>

#include "activity/MonthlyCardManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "core/tables/task.h"
#include "core/utils.h"
#include "engine/bridge.h"
#include "engine/hotfix.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "game/ActivityMsg.pb.h"
#include "net/HttpUtil.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "startup/serviceReply.h"
#include "toast/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(ExchangeNewActivityWnd, Component, finished, productId, endtime, updateInfo, updateGoodsInfo,
        updateTime, onClickGetReward, OnClickReceive, callToMiniprogram, goodsName, limitTime, basePrice,
        goodsImage, taskContent, priceNode, receiveBtn, taskStatesSp, DownloadImage)

using Tarn::CommonVariable;
using Tarn::UserData;

void ExchangeNewActivityWnd::updateInfo(Shared<const ActivityNodeFunctionInfo> finfo,
                                        Shared<const ActivityNodeInfo> info) {
  HOTFIX(this, finfo, info);
  enum { open = 2, done, claimed };
  // Without an offer the whole panel is hidden and its old contents stay untouched.
  object().setActive(bool(finfo));
  if (!finfo) return;
  // The product's parts stay empty or hidden until updateGoodsInfo has filled them, so no earlier
  // product shows through.
  goodsName->setText("");
  priceNode->setActive(false);
  goodsImage->object().setActive(false);
  receiveBtn->setActive(false);
  // Without a node the end is 0, and updateTime then says that the activity is over.
  endtime = info ? info->timeend() : 0;
  updateTime();

  const auto& tasks = finfo->tasklist().tasks();
  int finishedTasks = 0;
  for (int i = 0; i < tasks.size(); ++i) {
    SceneObject& cell = cellAt(*taskContent, i);
    cell.setActive(true);
    if (const auto row = TaskBaseJsonData::getItemData(tasks[i].taskid()))
      cell.child(0).get<Text>()->setText(row->F_describe);
    else
      OrlDebug::LogError(str("there is no task ", tasks[i].taskid()));
    const int state = tasks[i].state();
    // A task in any other state keeps its mark as it was and doesn't count as finished.
    if (state < open || state > claimed) continue;
    // Done and claimed both add 1. States 3, 4 and 2 give two finished tasks out of three, so
    // finished stays false.
    finishedTasks += state != open;
    Image& mark = *cell.child(1).get<Image>();
    mark.sprite = taskStatesSp.at(state != open);
    // Must follow the change of sprite, since the natural size is that of the sprite now set.
    mark.setNaturalSize();
  }
  endCells(*taskContent, tasks.size());
  // An empty task list compares 0 with 0 and so counts as finished.
  finished = finishedTasks == tasks.size();
}

void ExchangeNewActivityWnd::updateGoodsInfo(ServiceReply data) {
  HOTFIX(this, data);
  constexpr int room = 8;
  productId = data.text("productId");
  for (const char* key : {"appId", "highPrice", "productNo"}) data.text(key);
  goodsName->setText(utils::StringCutByBytes(data.text("productName"), room));
  basePrice->setText("￥" + data.text("productPrice"));
  // With a stock of "0" the button stays hidden, while the name and the price are still shown.
  receiveBtn->setActive(needWholeNumber(data.text("productStock")) > 0);
  priceNode->setActive(true);
  // Ends an earlier download, which could otherwise put its picture over this one's.
  download.stop();
  download = DownloadImage(data.text("imagePath"));
}

Routine ExchangeNewActivityWnd::DownloadImage(std::string url) {
  HOTFIX_ROUTINE(this, url);
  const HttpAnswer answer = co_await Http::fetch(url, *this);
  const auto picture = answer.ok() ? Texture::fromPng(answer.body) : nullptr;
  // A failed download leaves the old sprite in place, but the line below hides it.
  if (picture) goodsImage->sprite = Sprite(picture);
  goodsImage->object().setActive(bool(picture));
}

void ExchangeNewActivityWnd::updateTime() {
  HOTFIX(this);
  constexpr int64_t endless = 30'000'000;
  const int64_t left = endtime / 1000 - Net::Connection::now();
  if (std::exchange(shownTime, left) == left) return;
  // A rest of 0 or less shows that the activity has ended, and one above 30,000,000 seconds shows
  // nothing. A rest of 3600 goes to timeLeft.
  limitTime->setText(left < 1 ? "活动已结束！" : left > endless ? "" : MonthlyCardManager::timeLeft(left));
}

// --- The present ---

void ExchangeNewActivityWnd::onClickGetReward() {
  HOTFIX(this);
  if (finished) return OnClickReceive();
  ToastManager::tip("请先完成所有任务目标");
}

void ExchangeNewActivityWnd::OnClickReceive() {
  HOTFIX(this);
  callToMiniprogram();
}

// Past the common way to the shop, which writes the page into the log: this one says who the player is.
void ExchangeNewActivityWnd::callToMiniprogram() {
  HOTFIX(this);
  // A short name for the escaping function, used for the ids that could hold characters with a
  // meaning in a query.
  const auto& value = Net::HttpUtil::escaped;
  const std::string page =
      str("pages/product/detail/detail?productId=", value(productId),
          "&orlAppId=velmora&wxOpenId=", value(UserData::WxOpenId), "&wxUnionId=", value(UserData::WxUnionId),
          "&orlAccountId=", UserData::AccountId, "&flag=detail");
  // No callback goes along, so nothing is asked for again when the player comes back. The
  // arguments are strings, so the type number is turned into text first.
  Phone::current().call("com.Orlith.Velmora.OrlAndroidFrame", "requestCallMini",
                        {CommonVariable::wxAppId, CommonVariable::shop_miniId,
                         std::to_string(CommonVariable::shop_miniType), page});
}
