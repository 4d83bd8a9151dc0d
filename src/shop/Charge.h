#pragma once

#include "core/table.h"
#include "game/Pay.names.h"
#include "shop/PayWindow.h"

class ChargePackInfo;
class Text;
struct ChargeJsonData;

// The recharge window: goods for money, for items and for videos, as the server offers them.
class Charge : public PayWindow {
 public:
  static Ref<Charge> instance;
  inline static Ref<UBuilding> curryBuilding;  // the talent market from which the player may have come

  Charge() { asks = Asks::AtRest; }
  void onClickClose();
  void UpdateOpenUBuilding();
  void askAgain() override { requestDataList(); }

  void updateGoodsList(Shared<const PayOrdersListRes> reply) override;
  bool showPackInfo(std::vector<Row<ChargeJsonData>> rows);
  void requestExchange(int goodsId);
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent) override;

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void stands() override;
  bool closes() override;
  void closed() override;

 private:
  void addBlock(int group, int kind);

  Bound<Text> loadTip;
  Bound<SceneObject> goodsContent;
  Bound<ChargePackInfo> packContent;
  std::vector<Ref<SceneObject>> itemTemplates;  // by showType
  Net::Awaited exchange;
};
