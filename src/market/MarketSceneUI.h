#pragma once

#include "game/Market.names.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}
class MarketBuildMenu;
class MarketFurniture;
class MarketFurniturePopInfo;
class MarketJarManager;
class MarketLogsManager;
class Text;

// What lies over the market's hall: its buttons, the score, and the panels that they open.
class MarketSceneUI : public ServerView {
 public:
  static Ref<MarketSceneUI> instance;

  float ShouYinTaiGetNum = 0;  // income that waits in the cash desk
  int64_t refreshTime = 0;     // the end of the score's period, in server milliseconds

  void InitListener();
  void ClearListener();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void InitUI();
  void askAgain() override;  // for what waits in the cash desk

  void OpenMarketJar();
  void OpenPopInfo(Ref<MarketFurniture> furniture);
  void ClosePopInfo();
  void OpenMarketLogs();
  void CloseMarketLogs();
  void OpenBuildMenu();
  void OnCloseBuildMenu();
  void OnClickUseScore();
  void OnClickOpenMonthlyCard();
  void HelpShuoMing();
  void UpdateGetVideoButton(int num);
  void UpDateActivityTime(Shared<const MallScoreBaseShowRes> res);
  void UpdateLimitTime();

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

  Bound<MarketLogsManager> marketLogs;
  Bound<MarketJarManager> marketJar;
  Bound<MarketBuildMenu> buildMenu;
  Bound<MarketFurniturePopInfo> popInfo;

 private:
  void showScore(const MarketScoreRes& res);

  Bound<SceneObject> menuNode;
  Bound<Text> GemText, timeText;
};
