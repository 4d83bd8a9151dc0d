#pragma once

#include <map>

#include "core/orderedMap.h"
#include "engine/routine.h"
#include "game/Pay.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}

// A window that sells for real money. The server opens an order, the phone has it paid, and the window asks
// the server until the money has come. The server also says so by itself, and is asked after a broken line:
// the player hears of it although the window has been closed, or has gone with a long tunnel. All such
// windows hear the same replies; each takes those with its tag.
class PayWindow : public BaseWindow {
 public:
  struct CHARGE_TYPE {  // which goods a window sells
    enum : int { SHOP = 62, TICKET = 101, PRIVILEGE = 102, MONTHLYCARD = 1002, ANNUALPASS = 1003 };
  };

  void requestDataList();
  void onClickCharge(int payId);
  void requestPay(int payId);                                 // asks the server for an order
  void requestPay(Shared<const PayOrderTryTolvanRes> order);  // has the phone pay it
  Routine checkOrderState();
  void updateOrdateState(Shared<const PayOrderStateRes> reply);
  virtual void updateGoodsList(Shared<const PayOrdersListRes>) {}
  virtual bool takesOrders() const { return true; }
  virtual void onPaid(const std::vector<int>& goods);  // once for each order
  virtual void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  static void listenForOrders();
  static void askForOrders();  // after each login
  static void members(Class&);

 protected:
  int module = CHARGE_TYPE::SHOP;
  OrderedMap<std::string, int> orderCheckData;  // open orders, and how often each is still asked for

  static void thank(const Action& then = nullptr);
  static void announce(int tip, int goods, const Action& then = nullptr);  // and what they have brought

 private:
  std::string tag() const;
  static void hearOfOrders(MSG msg, const Message::MessageEvent& messageEvent);

  Routine checkOrder;
  Net::Awaited order;
  // Who has opened the orders of which the player hasn't heard that they are paid. On a slow line several
  // answers say so.
  inline static std::map<std::string, Ref<PayWindow>> unconfirmed;
};
