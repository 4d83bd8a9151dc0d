#pragma once

#include <map>

#include "game/Market.names.h"
#include "market/MarketFurniture.h"
#include "net/awaited.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}
class Image;
class Text;

// What is on sale at a counter, over it: the player can take it back, or see to the counter.
class MarketFurniturePopInfo : public Component {
 public:
  void InitListener();
  void ClearListener();
  void OnDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void Show(Ref<MarketFurniture> furniture);
  void UpdateTime();
  void OnClickCancelSell();
  void OnClickManage();
  void Close();

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showNumber(const MarketFurnitureInfo& record);
  void onChanged(int left);

  Ref<MarketFurniture> furniture;
  MarketFurniture::Record info;         // as shown
  std::map<int, Net::Awaited> cleared;  // the counters from which the player takes all back
  Bound<Image> icon, progressImg;
  Bound<Text> itemNameText, numText;
  Bound<SceneObject> content;
};
