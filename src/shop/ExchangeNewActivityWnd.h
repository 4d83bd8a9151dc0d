#pragma once

#include "engine/component.h"
#include "engine/routine.h"
#include "engine/sprite.h"
#include "game/ActivityMsg.names.h"

class Image;
class ServiceReply;
class Text;

// The exchange's tab for newcomers: one product, for those who have done the tasks beside it.
class ExchangeNewActivityWnd : public Component {
 public:
  bool finished = false;  // all tasks are done
  std::string productId;
  int64_t endtime = 0;  // server milliseconds

  void updateInfo(Shared<const ActivityNodeFunctionInfo> finfo, Shared<const ActivityNodeInfo> info);
  void updateGoodsInfo(ServiceReply data);
  void updateTime();
  void onClickGetReward();
  void OnClickReceive();
  void callToMiniprogram();
  Routine DownloadImage(std::string url);

  void frame(float) override { updateTime(); }
  static void members(Class&);

 private:
  Bound<Text> goodsName, limitTime, basePrice;
  Bound<Image> goodsImage;
  Bound<SceneObject> taskContent, priceNode, receiveBtn;
  std::vector<Sprite> taskStatesSp;  // not done, done
  Routine download;
  int64_t shownTime = -1;  // seconds left
};
