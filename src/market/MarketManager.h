#pragma once

#include "game/Market.names.h"
#include "market/MarketWnd.h"

class MarketButton;
class MarketJarManager;
class MarketLogsManager;
class Text;

// The prices of all goods, by groups, with the cash desk and the sales. It is about no counter of its own:
// the server finds one for what is put on sale here.
class MarketManager : public MarketWnd {
 public:
  static Ref<MarketManager> instance;
  static constexpr const char* marketButtonPath = "Prefabs/Market/btnGood.prefab";  // below the art's root

  Ref<MarketButton> currentButton;
  int container() const override { return 0; }
  int group() const override;

  MarketManager() { asks = Asks::WhenSeen; }

  static void open();  // over what is there
  void OnClose() override;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void UpdateButtonContent(Shared<const MarketMainShowRes> res);
  void UpdateButtonPriceChange(Shared<const MarketGroupLineRes> res) override;
  void UpdateCurve(Shared<const MarketItemPanelRes> res) override;
  void updatebuttonNode() override;

  void UpdateScore(Shared<const MarketScoreRes> res) override;
  void OpenMarketScore() override;
  void CloseMarketScore() override;
  void OnClickUseScore() override;
  void RequestMallScoreBaseShowReq();
  void askAgain() override;
  void UpDateActivityTime(Shared<const MallScoreBaseShowRes> res);
  void OpenMarketJar();
  void OpenMarketLogs();
  void CloseMarketLogs();

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  void stands() override;
  void closed() override;

 private:
  Bound<SceneObject> buttonContent;
  Ref<SceneObject> marketButton;
  Bound<Text> activityTime;
  Bound<MarketLogsManager> marketLogs;
  Bound<MarketJarManager> MarketJar;
};
