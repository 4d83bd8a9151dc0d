#pragma once

#include "engine/component.h"
#include "engine/routine.h"
#include "engine/sprite.h"

class Button;
class RawImage;
class ServiceReply;
class Text;

// A product of the makers' shop, for money or for points.
class ExchangeGoods : public Component {
 public:
  std::string productId;
  float rprice = 0;  // in yuan or in points
  bool isPointPrice = false, sellout = false;
  int64_t endtime = 0;  // of the offer, server milliseconds

  void init(std::string infos, int64_t endtime);
  void init(ServiceReply data, int64_t endtime);
  void updateTime();
  static std::string timeLeft(int64_t seconds);  // in its greatest unit; empty when there is no end in sight
  void onClickExchange();                        // to its page, for those who can have it
  void callToMiniprogram();  // to its page; what has changed there is asked for afterwards
  void requestItemNum();
  static void askForPoints();
  Routine DownloadImage(std::string url);

  void frame(float) override { updateTime(); }
  static void members(Class&);

 private:
  Bound<Text> title, num, price, limitTime;
  Bound<RawImage> icon;
  Bound<SceneObject> coinIcon, timeTip;
  Bound<Button> btnExchange;
  std::vector<Sprite> looks;  // of the button: for money, for points
  Routine download;
  int64_t shownTime = -1;  // seconds left
};
