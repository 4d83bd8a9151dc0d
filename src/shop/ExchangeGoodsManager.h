#pragma once

#include "engine/routine.h"
#include "engine/sprite.h"
#include "game/ActivityMsg.names.h"
#include "game/RealShop.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class ExchangeScore;
class Image;
class ScrollView;
class ServiceReply;
class Text;

// The exchange: real goods for money and for points, which the makers' shop in WeChat sells and sends. Each
// tab belongs to an activity, whose node says which of the shop's products it shows.
class ExchangeGoodsManager : public BaseWindow {
 public:
  using Node = Shared<const ActivityNodeInfo>;
  using Offer = Shared<const ActivityNodeFunctionInfo>;

  static Ref<ExchangeGoodsManager> instance;
  static const char* failed;                // that the shop could not be opened
  static std::vector<std::string> PageIds;  // of the tabs; one without a page stays hidden
  int menuType = -1;                        // the tab, from 1; -1 for none
  Bound<Text> shopCoinNum;                  // the points that the player has
  Bound<ExchangeScore> scoreNode;

  ExchangeGoodsManager() { asks = Asks::AtRest; }
  void onClickClose();
  void onClickHelp();

  // A tab is chosen, its activity's node is asked for, then what that offers, then the shop's products.
  void askAgain() override;
  void updateActivityState(Shared<const ActivityInfosRes> list);
  void onChangeMenuType(int type);
  void forceChangeMenuType(int type);  // also for the one that is open
  void changeMenuType(int type, bool force);
  void updateActivityNodeInfo(Node info);
  void updateActivityNodeFunc(Offer finfo, Node info);

  // --- Products, in ExchangeGoodsManager.products.cpp ---
  void requestGoodsInfo(int index, std::vector<int> shopId, Node info, Offer finfo);
  void updateGoodsInfos(std::string infos, Node ninfo, Offer finfo);
  void updateNewPlayerActivity(Offer finfo, Node info);
  void UpdateImgShopInfo(std::string imgPath);  // a picture in place of the products
  Routine showImgPic(std::string imgPath);
  void requestItemNum();  // and the points

  // The shop's other pages.
  void requestHistory();
  void callToMiniprogramAuth();
  void callToMiniprogramHistory();
  void updateAccountInfo();
  void OnClickToMiniprogramMain();

  // What the game itself would give for items. Nothing asks for it but scripts.
  void requestShopList();
  void updateGoodsInfos(Shared<const RealShopRes> rsRes);
  void showMenu();
  void showExchangeWnd(ServiceReply itemdata);  // a row of its table
  void showAddressWnd(ServiceReply itemdata, int num);

  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void stands() override;

 private:
  enum Tab { newcomers = 1, goods = 3, history = 4 };
  std::string tag() const;
  void say(const std::string& text);
  void loaded();
  void placeCurrency(float add, float amount);
  void showProducts(const std::vector<ServiceReply>& records, const Node& node);

  std::vector<Ref<SceneObject>> menuBtns, interfaceMenu;  // the tabs, and what each of them shows
  Sprite sp_sec, sp_unsec;
  Bound<SceneObject> goodsContent, detailWnd;
  Bound<Text> loadTip;
  Bound<SceneObject> imgShopNode, imgContent, currencyNode, currencyAddNode;
  Bound<Image> imgShopPic;
  Bound<ScrollView> scrollImg;
  float outtime = 0;  // seconds for which the tabs are locked
  Node nodeInfo;
  std::vector<Shared<const RealGoodsInfo>> realGoodsInfoList, virtualGoodsInfoList;
};
