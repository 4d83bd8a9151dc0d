#pragma once

#include "game/Pay.names.h"
#include "game/Privilege.names.h"
#include "shop/PayWindow.h"

// The window of the privilege cards. It listens from the start of the town: the main screen shows how long
// the offers last.
class PrivilegeManager : public PayWindow {
 public:
  using Offers = OrderedMap<int, Shared<const PrivilegeBuyInfo>>;
  using Held = OrderedMap<int, Shared<const PrivilegeFunctionInfo>>;

  static Ref<PrivilegeManager> instance;
  Offers CurryCanBuyInfos;  // by card, like those that the player has
  Held CurryHaveInfos;
  bool priced = false;  // the prices in money have come
  const Offers& GetCurryCanBuyInfos() const { return CurryCanBuyInfos; }
  const Held& GetCurryHaveInfos() const { return CurryHaveInfos; }

  PrivilegeManager() { asks = Asks::ByItself; }
  static void initListener();
  static void clearListener();

  void onClickClose();
  void help();

  void RequestPrivilegesInfoReq();  // not more often than any other request
  void requestList();
  void requestOrderList();  // what is sold for money
  void askAgain() override { requestOrderList(); }
  void UpdatePrivilegeInfo(Shared<const PrivilegesInfoRes> reply);
  void InitPrivilghe();
  void UpdatePrivilghe();  // fills the cards

  void updateGoodsList(Shared<const PayOrdersListRes> reply) override;
  void onPaid(const std::vector<int>& goods) override;

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  void showMenuButton();

  Bound<SceneObject> content, buyAll;  // the single cards, and the one that holds more
};
