#pragma once

#include "core/tables/item.h"
#include "engine/component.h"
#include "net/awaited.h"

class Image;
class Text;

// A card that lets the market earn more today, with a button that uses one.
class MarketItem : public Component {
 public:
  Row<ItemJsonData> itemjsonData;
  int itemnum = 0;  // held when it was shown

  void init(Row<ItemJsonData> itemjsonData);
  void OnClickUse();
  void OnClickItemMessage();

  static void members(Class&);

 private:
  Bound<Text> itemName, use, num;
  Bound<Image> itemIcon;
  Net::Awaited asked;
};
