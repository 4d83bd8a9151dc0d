#pragma once

#include "engine/sprite.h"
#include "game/Market.names.h"
#include "market/priceChange.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class EffectsManager;
class Image;
class LineRenderer;
class MarketGood;
class Text;

// What one counter of the market sells: its group's goods, what the chosen one is worth and was worth, and
// the buttons to put it there, to fill up, to take it back or to go and make some.
class MarketWnd : public BaseWindow {
 public:
  static Ref<MarketWnd> instance;
  inline static int currentGroupId = 0, currentFurnitureId = 0;  // the counter
  inline static int64_t requsetMainTime = -1;  // when prices came last, in server seconds; -1: ask no more
  static constexpr const char* marketGoodsPath = "Prefab/UI/Market/marketGood.prefab";

  Ref<MarketGood> currentGood;                                  // the chosen one
  virtual int container() const { return currentFurnitureId; }  // what requests are about
  virtual int group() const { return currentGroupId; }          // whose goods are shown; 0 before it is known

  MarketWnd() { asks = Asks::AtRest; }
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  virtual void OnClose();
  void HelpShuoMing();
  void OnClickAllPrices();

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void RequsetChangePriceButton(int groupId);
  void RequestMainMarket();
  void askAgain() override;

  // --- The goods ---
  virtual void UpdateButtonPriceChange(Shared<const MarketGroupLineRes> res);
  void UpdateGoodsContent(std::vector<priceChange> PriceChangeList);
  void AboveChangeGoodsNum();            // puts the chosen one on the counter
  void RequestChangeGoodsNum(bool add);  // fills up, or takes all back
  void UpdateRack(Shared<const MarketGoodsChangeRes> res);
  void OnClickGetItem();

  // --- The chosen one's price, in MarketWnd.curve.cpp ---
  void awaitPanel();  // of the good that has just been chosen
  void UpdateCurveNode(Shared<const MarketItemPanelRes> res);
  virtual void UpdateCurve(Shared<const MarketItemPanelRes> res);
  virtual void updatebuttonNode();
  void UpdateCurvetest();

  // --- The market's score, and the cards that raise its limit ---
  virtual void UpdateScore(Shared<const MarketScoreRes> res);
  virtual void OpenMarketScore();
  void UpDateMarketScore();
  virtual void CloseMarketScore();
  virtual void OnClickUseScore();

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void closed() override;

  void clearGoods();  // until the server has told those of today
  void drawCurve(const MarketItemPanelRes& res, int points, float step);
  void markPoint(int index, Vec2 at, int hour);
  void showActions(SceneObject* shown);

  Bound<LineRenderer> line;
  Bound<SceneObject> hasNode, aboveNode, nullNode;
  Bound<EffectsManager> marketScoreEffect;
  int rackNum = 0, numNow = 0;  // the room on the counter, and how many of the chosen good lie there
  int spacingx = 512, halfHight = 86;
  Vec3 defaultPosition{-263, -22, -1};  // of the curve's first point, at the usual price

 private:
  void askForPrices();          // also every two minutes
  bool mayChange();             // the player can make the chosen good, and has not just changed it
  bool knowsGood() const;       // the chosen one's price, and what lies on the counter
  bool changeGoods(int count);  // false when it didn't go out
  MarketGood* cellOf(int item) const;

  Ref<Text> TitleText;
  Bound<Text> timeTxt, scoreTxt, dailyScoreTxt;
  Bound<SceneObject> goodsContent, scoreContent, scorePrefab, scoreNode;
  Ref<SceneObject> marketGoods;

  Bound<Text> standPriceText, nowPriceText, rackText, totalText, changeTxt, maxFold, bigFold, smallFold,
      minFold;
  Bound<Image> standPriceIcon, nowPriceIcon, totalIcon, changeUp;
  Bound<SceneObject> ChangeNode;
  std::vector<Sprite> fluctuationSpr;  // rising, falling
  Ref<SceneObject> linePoint, LinePointParent, marketTimeCell, marketTimeParent;

  int delayTime = 120;       // seconds until prices are asked for again
  int currencyType = 0;      // of the item in which they are counted
  int currentItemId = 0;     // whose price is shown
  int currentChgItemId = 0;  // what lies on the counter
  int currentNum = 0;        // how many, before the last change
  int restocked = 0;         // the counter that was changed last
  Net::Awaited restock;
};
