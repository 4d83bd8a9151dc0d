#pragma once

#include "inventory/ItemPanel.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Text;

// Opens packs for one of several rewards, which the player chooses.
class ItemPackUse : public ItemPanel {
 public:
  int currentIndex = 0, chooseItemId = 0;  // the reward

  void Show(int itemId);
  void UpdateChooseItems();
  void OnSelect(int index);
  void RequestExchange();
  void OnDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  void showNumbers() override;

  Bound<SceneObject> content;  // a cell for each reward
  Bound<Text> exchangeNumText;
  std::vector<int> chooseItemIdList;
};
