#pragma once

#include "ui/BaseWindow.h"

class Button;
class ExtendButton;
class Image;
class ServiceReply;
class Text;

// A reward of the game's own, a row of t_goods_exchange: what it costs, and how many the player can afford.
class ExchangeDetailWnd : public BaseWindow {
 public:
  int maxNum = 0, exchangeNum = 0;

  void init(ServiceReply data);
  void updateExchangeNum(int delta);
  void onClickExchange();  // for a script
  void onClickClose();

  static void members(Class&);

 private:
  void show(const ServiceReply& row);

  Bound<SceneObject> costListContent;
  Bound<Text> targetName, exchangeNumText;
  Bound<Image> targetIcon;
  Bound<ExtendButton> btnAdd, btnDec;
  Bound<Button> btnExchange;
};
