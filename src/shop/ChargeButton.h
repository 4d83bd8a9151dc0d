#pragma once

#include "core/table.h"
#include "engine/component.h"

class Image;
class Text;
struct ChargeJsonData;

// How something in the recharge window is bought: with money, with items or with a video. It also shows what
// is special about the offer.
class ChargeButton : public Component {
 public:
  void init(const ChargeJsonData& row, bool free, bool limited);  // a limited one can't be bought any more
  void onClickPay();
  void onClickExchange();
  void onClickVideo();

  static void members(Class&);

 private:
  bool refused() const;

  Bound<SceneObject> btnPay, btnExchange, btnVideo, payRed, exchangeRed, videoRed, spNode;
  Bound<Text> btnPayTip, btnExchangeTip, spTip;
  Bound<Image> btnExchangeIcon;
  int payType = 0, goodsId = 0, type = 0;
  bool limited = false;
};

// The text about how often something can be bought: "每日限购(2/3)", red when that was often enough. The
// answer says whether it was.
bool showLimit(Text& text, const ChargeJsonData& row);
void showRewards(SceneObject& slots, const ChargeJsonData& row);
