#pragma once

#include "engine/component.h"
#include "game/Market.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}
class Button;
class EffectsManager;
class ExtendButton;
class InputField;
class Text;

// The panel in which jade becomes points of the makers' shop. The server says how many, and how many a month.
class ExchangeScore : public ServerView {
 public:
  inline static int mallScore = 0;    // the player's points, as last told
  int exchangeNum = 0, totalNum = 0;  // points to be had: chosen, and at most

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void clear();

  void Open();
  void Close();
  void RequestMallScoreBaseShowReq();
  void askAgain() override { RequestMallScoreBaseShowReq(); }
  void Init(Shared<const MallScoreBaseShowRes> res);
  void maxNum();
  void updateSellNum(int delta);
  void onEditChange();
  void OnClickSellScore();  // leads to the shop's login first, if need be
  void RequestExchangeScore();

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  Bound<EffectsManager> effect;
  Bound<InputField> exNum;
  Bound<Text> month, ratio, gameText, ScoreText;
  Bound<ExtendButton> btnAdd, btnDec;
  Bound<Button> btnSell, btnMax;
  Net::Awaited convert;
};
