#pragma once

#include "engine/graphic.h"
#include "game/Item.names.h"

class Button;
class Image;
class Text;

// A place of the talent market.
class HeroShopBox : public Component {
 public:
  void Init(int index, const ShopGoodsInfo& info);
  void showGetItem(int goodsId, int itemNum);

  void created() override;
  static void members(Class&);

 private:
  Bound<Text> itemName, priceTip, itemNum;
  Bound<Image> priceIcon, itemIcon, pieceIcon;
  Bound<SceneObject> heroPiece, sold;
  Bound<Button> btnBuy;
  Color lastColor;  // of a price that the player can pay
  int itemId = 0;
};
