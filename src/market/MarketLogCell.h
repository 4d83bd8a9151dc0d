#pragma once

#include "engine/object.h"
#include "game/Market.names.h"

class Text;

// A sale in the market's records.
class MarketLogCell : public Component {
 public:
  void init(const MarketSellItem& item);

  static void members(Class&);

 private:
  int64_t nowTime = 0, afterTime = 0;  // the server's, and how long ago it was; seconds
  Bound<Text> time, itemName, num, price;
};
