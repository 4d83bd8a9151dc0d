#pragma once

#include "core/orderedMap.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/PopUpWindow.h"

namespace Message {
class MessageEvent;
}
class Button;
class Text;

// What is missing for something, and what it costs to buy all of it at once. Then the feature that asked
// shows itself anew.
class NotEnoughUI : public PopUpWindow {
 public:
  using Items = OrderedMap<int, int>;  // to how many

  inline static std::string PreType;  // who asks; NotEnoughUI.cpp lists them
  Items Infos;                        // what will be bought

  void RewardShow(Items RewardGroup, int Count, std::string pretype);
  void BuyBtnClick();
  void CloseUI();
  void HideCell();
  int64_t MoneyData();           // what all of it costs
  static int priceOf(int item);  // in cloud coins; 0 for what isn't sold, such as coins

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void UpdatePreUI();

  void created() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  bool asksForTheSame() const;

  inline static Net::Awaited purchase;
  Items bought;  // last
  Bound<SceneObject> bg, cells;
  Bound<Text> MoneyNumText;
  Bound<Button> Buy;
};
