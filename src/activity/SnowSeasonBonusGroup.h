#pragma once

#include "core/orderedMap.h"
#include "game/ActivityMsg.names.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}
class Image;
class SnowSeasonShop;
class Text;

// What the token of a group of the snow season is good for: a shop, and a ranking.
class SnowSeasonBonusGroup : public ServerView {
 public:
  static const std::string bonusUiId, rankUiId;

  std::string currentPage, scoreName;
  int currentActivityNodeId = -1;

  void show(Shared<const ActivityNodeInfo> info);
  void hide();
  void askAgain() override;
  void onClickChangePage(int index);
  void onChangePage(std::string pageName, bool force);
  void onClickExchangShop();
  void updateFunctionInfo(const ActivityNodeFunctionInfo& info);
  void updateExchangeInfo(const ActivityNodeShopGoodsRes& shop);
  void updateRankList(const ScoreRankRes& rank);
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  void frame(float) override;
  static void members(Class&);

 private:
  std::string tag() const;
  void showAmount(int amount);

  Bound<SceneObject> bonusGroup, rankGroup, rankContent, btnExchange, btnRank;
  Bound<Image> recommendIcon, tokenIcon;
  Bound<Text> scoretip, textExchangeTip, rankTip;
  std::vector<Ref<Text>> textExchange;
  Bound<SnowSeasonShop> shop;
  int token = 0, shownAmount = -1;
  OrderedMap<std::string, Shared<const ActivityNodeInfo>> subInfos;
};
