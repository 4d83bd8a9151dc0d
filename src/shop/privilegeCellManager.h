#pragma once

#include "core/table.h"
#include "engine/object.h"
#include "net/awaited.h"

class Image;
class Text;
struct PrivilegeParameterJsonData;

// A privilege card: what it brings, what it costs, and how long the player still has it.
class privilegeCellManager : public Component {
 public:
  int PrivilegeId = 0;
  bool ButOver = false;  // the player has it

  void InIt(bool ButOver);
  void Buy();
  void requestPay();
  void requestExchange();

  void frame(float) override;
  static void members(Class&);

 private:
  bool showPrice();

  Ref<Text> title, content, primary, enableTime;
  Ref<Image> currencyIcon;
  Bound<Text> nowValue, rmtValue;
  Bound<SceneObject> buy, buyOver;
  Row<PrivilegeParameterJsonData> data;
  int chargeType = 0;           // the goods to pay for; 0 when it is sold for items
  int64_t enableLeftTime = -1;  // seconds, as shown
  Net::Awaited exchange;
};
