#pragma once

#include "core/table.h"
#include "game/ActivityMsg.names.h"
#include "game/Pay.names.h"
#include "shop/PayWindow.h"

class Image;
class NormalItem;
class ScrollView;
class Text;
class TicketEffectManager;
struct ActiveTicketJsonData;

// The level pass: experience raises its level, and each level has a reward for everybody and one for those
// who have bought the pass.
class ActiveTicket : public PayWindow {
 public:
  static Ref<ActiveTicket> instance;
  inline static Shared<const ActivityInfo> activityInfo;  // none before the server has told it
  inline static bool vipStaticUnLock = false;             // the pass has been bought

  static void updateActivityInfo(const ActivityInfo& info);
  static int64_t updateActivityTime();  // seconds left; -1 without a pass
  static bool isActivityOpen();
  static int getActiveId();
  static std::string getActivityName();
  static void Clear();

  void initListener();
  void clearListener();
  void requestActiveState();
  void askAgain() override { requestActiveState(); }
  void requestShowLevel();  // the player has now seen his level

  void init();
  void close();
  void onClickClose();
  void onClickGotoGetScore();
  void tryPay(int type);  // 0 the pass, 1 the pack of levels
  bool IsWaiting() const { return waitforanime; }

  // --- What there is, in ActiveTicket.levels.cpp ---
  void updateItemList(Shared<const ActiveBaseShowRes> res);
  void showDetail(Row<ActiveTicketJsonData> info, Ref<SceneObject> anchor, int type);
  void hideDetail();
  void onRectValChanged();  // rewards that wait out of sight
  bool showUpgradeLevel(int preExp, int nowExp, int preLevel, int nowLevel, float listNowrate,
                        float toSrRate);
  void showListLevelUpgrade(float procrate, float disrate);
  void showItemUnlock();

  void updateGoodsList(Shared<const PayOrdersListRes> reply) override;
  void onPaid(const std::vector<int>& goods) override;
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent) override;

  void created() override;
  void destroyed() override;
  void frame(float) override;
  void physics() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  // Where levels lie in the list, from its left end.
  struct Places {
    float whole = 0, first = 0;   // widths of the list and of its first item
    float seen = 0, reached = 0;  // the ends of the level that the player has seen last, and of his own
  };
  void fileRows(const ActiveBaseShowRes& state);
  Places fillList(const ActiveBaseShowRes& state, bool unlocks);
  SceneObject& itemAt(int place, bool final);
  void showOffers(const ActiveBaseShowRes& state);
  float scrollTo(float end, float middle, float whole) const;
  float partOfLevel(int level, int exp) const;
  void moveLevelBar(float to, Action then);
  void showLevel(int level, int exp, bool rises, Action then);
  void comeToRest();

  Bound<SceneObject> itemContent, itemParentContent, viewRect, tipL, tipR, tipDetail, listProgressBoard;
  Bound<SceneObject> levelEffect, btnVipBuy, btnBuyLevel, btnToGetScore, vipBuyOver, ticketObj, maxLevelTip;
  Bound<ScrollView> srItemList;
  std::vector<Ref<SceneObject>> itemTemplates;  // of a level, and of the last one
  Bound<Image> listProgress, levelProgress;
  Bound<TicketEffectManager> levelExptip, listExptip;  // travel with the ends of the bars
  Bound<Text> levelText, ticketPriceText, leveUpPriceText, leftTime;

  int activeId = 0, maxLevel = 0;
  bool vipUnlock = false;
  bool toshow = false;        // the next state is shown from the level that the player has seen last
  bool waitforanime = false;  // that is going on
  bool askAtRest = false;     // there was news meanwhile
  float srTargetPos = -1;     // where the list is to be scrolled; -1 for nowhere
  Ref<SceneObject> leftItem, rightItem;  // the first and the last level with something to take
  int64_t shownTime = 0;                 // when the time left was written
  int ticketGoodsId = 0, ticketLevelGoodsId = 0;
  double ticketLevelGoodsPrice = 0;
};
