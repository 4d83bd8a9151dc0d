#pragma once

#include "game/Item.names.h"
#include "ui/BaseWindow.h"

class Button;
class Image;
class Text;

// A place of the shop: what is sold there, or what one more place costs.
class ShopItemManager : public Component {
 public:
  void init(int index, const ShopGoodsInfo& info, bool isUnLock, int costrate, int numrate);
  void initUnlock(int unitId, int price, bool canUpgrade);
  void onClickUnlock();
  void showGetItem(int goodsId, int itemNum);  // flies to the warehouse
  void OpenItemMessage();

  // Some goods go to the makers' shop in WeChat, where the player signs in first.
  void callToMiniprogramAuth();
  void updateAccountInfo();

  static void members(Class&);

 private:
  void becomes(int goods);  // or 0 for one more place
  void buy(int index, int goodsId, int currency, int price);
  void offer(int currency, int64_t price, std::function<void()> press);

  Bound<Text> textName, textNum, textPrice;
  Bound<Image> icon, priceIcon;
  Bound<Button> btnBuy, btnShopItem;
  Bound<SceneObject> LockBoard, soldOut;
  int numRate = 1, itemId = 0, offered = 0;  // the goods
};
