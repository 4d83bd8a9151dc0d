#pragma once

#include "building/BuffManager.h"
#include "game/Market.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}
class Button;
class Image;
class Text;

// The market's cash desk: the income that waits there, and on a second page the cards that raise the day's
// limit. The window that holds it hands on the server's answers.
class MarketJarManager : public ServerView {
 public:
  void InitListener();
  void ClearListener();
  void OnDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void Init(Shared<const MarketScoreRes> res);
  void Show();
  void Close();
  void ShowWnd(int type);  // a page: 0 the cash desk, 1 the cards
  void InitUI();
  void UpdateGemBoard();
  void OnClickUseGemCard(int itemId);
  void get();  // collects
  void sold();
  void requestVideoSpeedUp();
  void reqVideoNum();
  void askAgain() override;
  void UpdateGetVideoButton(int videoNum);
  void Help();
  void RequestMallScoreBaseShowReq();
  void updateBuffList(const BuffManager::Buffs& list);

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showIncome(double income);

  float jarNum = 0;  // what can be collected
  float nowScore = 0, endScore = 0;
  int menuType = -1;
  Net::Awaited collects, uses;
  std::vector<int> itemIdList{41, 42, 43};
  Bound<Text> nowNum, endNum, scoreLimitTip, videoNumText;
  Bound<Image> jarJinDu;
  Bound<SceneObject> buffListContent, CashDeskBoard, GemStoneBoard;
  std::vector<Ref<SceneObject>> sideBtnList;  // each page's tab when it is open, or not: 0 and 2, 1 and 3
  std::vector<Ref<Image>> GemIcons;
  std::vector<Ref<Button>> BtnGemUse;
  std::vector<Ref<Text>> GemItemNumText, GemItemNameText;
};
