#pragma once

#include "inventory/ItemPanel.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Image;
class Text;

// Uses some of an item. Coupons are exchanged for those of the makers' shop, which then opens in WeChat.
class ItemUse : public ItemPanel {
 public:
  void Show(int itemId);
  void RequestExchange();
  void updateAccountInfo();  // whether the account has a shop by now
  void ToMiniParam(int goodsId, int num);
  void OnDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  void showNumbers() override;

  Bound<Image> icon;
  Bound<Text> exchangeNumText;
};
