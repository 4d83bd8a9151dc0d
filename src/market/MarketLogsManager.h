#pragma once

#include "game/Market.names.h"
#include "ui/ServerView.h"

class EffectsManager;
class Text;

// What the market has sold. The window that holds it hands on the server's answer.
class MarketLogsManager : public ServerView {
 public:
  Bound<EffectsManager> effect;

  void Open();
  void RequestMarketSellRecord();
  void askAgain() override { RequestMarketSellRecord(); }
  void init(Shared<const MarketSellRecordRes> marketSellRes);
  void HelpShuoMing();

  static void members(Class&);

 private:
  Bound<SceneObject> content;
  Bound<SceneObject> marketLogPrefab;
  Bound<SceneObject> noneTip;
  Bound<Text> saleNum, saleScore;
};
