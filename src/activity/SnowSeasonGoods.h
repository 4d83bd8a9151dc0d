#pragma once

#include "engine/component.h"
#include "engine/routine.h"
#include "game/ActivityMsg.names.h"
#include "net/awaited.h"

class Image;
class RawImage;
class ServiceReply;
class Text;

// Goods of the snow season's shop, or a product of the makers' shop.
class SnowSeasonGoods : public Component {
 public:
  int type = 0, shopGoodsId = 0, shopActivityId = 0;
  std::string productId, appId;
  float rprice = 0;  // in points; 0 for what is sold for money
  bool isPointPrice = false, sellout = false;
  int64_t endtime = 0;  // of the offer, server milliseconds

  void init(const ActivityNodeShopInfo& info, int activityNodeId);
  void init(ServiceReply data, int64_t endtime);
  void onClickExchange();
  void callToMiniprogram();
  void requestItemNum();
  Routine DownloadImage(std::string url);
  void updateTime();

  void frame(float) override;
  static void members(Class&);

 private:
  Bound<Text> title, num, baseprice, price, limitTime;
  Bound<RawImage> icon;
  Bound<Image> gameIcon, btnImg;
  Bound<SceneObject> timeTip;
  Routine download;
  Net::Awaited exchange;
  int64_t shownTime = -1;  // seconds left
  int coin = 0, cost = 0;  // what is paid with, and how much
};
