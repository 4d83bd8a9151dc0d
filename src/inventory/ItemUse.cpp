#include "inventory/ItemUse.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "game/Market.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"

using Tarn::CommonVariable;
using Tarn::UserData;

MEMBERS(ItemUse, ItemPanel, Show, RequestExchange, updateAccountInfo, ToMiniParam, icon, exchangeNumText,
        OnDataRes)

namespace {

constexpr MSG::Id heard[] = {MSG::ItemUseRes, MSG::MallCouponConvertRes};
constexpr const char* shopFails = "打开栖禾云商小程序失败";

}  // namespace

void ItemUse::created() {
  Tarn::MsgManager::listen(heard, {this, &ItemUse::OnDataRes});
}

void ItemUse::destroyed() {
  Tarn::MsgManager::unlisten(heard, {this, &ItemUse::OnDataRes});
}

void ItemUse::Show(int item) {
  HOTFIX(this, item);
  const int held = InventoryManager::inquireAmount(item);
  icon->sprite = AssetsManager::LoadItemIcon(item);
  open(item);
  offer(held > 0, held);
}

void ItemUse::showNumbers() {
  exchangeNumText->setText(str(exchangeNum, "/", totalNum));
}

void ItemUse::RequestExchange() {
  HOTFIX(this);
  enum { coupon = 1002, box = 2003 };
  if (!mayAsk(MSG::ItemUseReq)) return;
  const auto row = ItemJsonData::getItemData(itemId);
  const int type = row ? row->F_type : 0;
  if (type == box) {
    ItemUseReq request;
    request.set_itemid(itemId);
    request.set_itemnum(exchangeNum);
    asked.send(request, {MSG::ItemUseRes});
  } else if (type == coupon && (UserData::WxUnionId.empty() || !UserData::MiniShopTag)) {
    // There is no shop yet to which the coupon could go: the player signs in there first.
    CommonVariable::callToMiniprogramByPath(
        str("pages/login/login?onlyAuth=true&orlAppId=velmora&flag=myorder&orlAccountId=",
            UserData::AccountId),
        mine([this] { updateAccountInfo(); }), shopFails);
  } else if (type == coupon) {
    MallCouponConvertReq request;
    request.set_itemid(itemId);
    request.set_num(exchangeNum);
    asked.send(request, {MSG::MallCouponConvertRes});
  }
}

void ItemUse::updateAccountInfo() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->fetchAccount();
}

void ItemUse::OnDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::MallCouponConvertRes) {
    const auto reply = messageEvent.as<MallCouponConvertRes>();
    ToMiniParam(reply->couponid(), reply->num());
  }
  Close();
}

void ItemUse::ToMiniParam(int goodsId, int num) {
  HOTFIX(this, goodsId, num);
  constexpr int member = 2;
  CommonVariable::callToMiniprogramByPath(
      goodsId == member ? "pages/user/index/index" : "pages/user/my-coupon/my-coupon?appId=10001", nullptr,
      shopFails);
}
