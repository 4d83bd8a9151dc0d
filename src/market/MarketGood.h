#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

class Image;
class MarketWnd;
class Text;

// A good in the market's list: how many the player has, or when he can make it, and where its price goes.
class MarketGood : public Component {
 public:
  int itemid = -1, itemNum = -1;
  bool islock = true;  // the player cannot make it yet

  int GetItemID() const { return itemid; }
  int GetItemNum() const { return itemNum; }
  void Init(int itemid, float price);
  void UpDateGoodNum();
  void Select(bool onClick);  // its window shows it
  void UnSelect();
  void requestMarketItemPanelRes();

  static void members(Class&);

 private:
  MarketWnd& window() const;

  Bound<Text> goodName, goodNum;
  Bound<Image> GoodIcon, fluctuation;
  Bound<SceneObject> select;
  std::vector<Sprite> fluctuationSpr;  // rising, falling
};
