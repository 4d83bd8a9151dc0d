#pragma once

#include "engine/component.h"
#include "engine/sprite.h"
#include "game/Market.names.h"
#include "market/priceChange.h"

class Image;
class Text;

// The tab of a group of goods in the market's price list.
class MarketButton : public Component {
 public:
  int groupid = 0;
  std::vector<::priceChange> priceChange;  // its goods

  void Init(const MarketGroup& group);
  void UpdatePriceChangeList(const MarketGroup& group);
  void Select();
  void UnSelect();

  static void members(Class&);

 private:
  void look(int state, const char* color, const char* outline);

  Bound<Text> typeTxt;
  Bound<Image> marketBoard;
  std::vector<Sprite> marketSpr;  // chosen, not chosen
};
