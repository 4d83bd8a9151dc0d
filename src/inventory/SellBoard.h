#pragma once

#include "inventory/ItemPanel.h"

class Image;
class Text;

// Sells some of an item for what it is worth.
class SellBoard : public ItemPanel {
 public:
  void show(int id, int totalNum);
  void onClickSell();
  void onClickClose();
  void onSellItemOut();  // the server has taken what was sold
  void taken(int item);  // the player has less of it than before

  static void members(Class&);

 private:
  void showNumbers() override;

  Bound<Image> itemIcon, priceIcon;
  Bound<Text> itemSellNum, goleNum;
  int price = 0;  // of one
  int sold = 0;   // of which the server has been asked to take some
};
