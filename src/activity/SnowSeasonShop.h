#pragma once

#include "game/ActivityMsg.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class Image;
class Text;

// What a group of the snow season sells for its token.
class SnowSeasonShop : public BaseWindow {
 public:
  int activityNodeId = -1;

  SnowSeasonShop() { asks = Asks::AtRest; }
  void show(int activityId);  // a node
  void close();
  void initUI();
  void askAgain() override;
  void updateGoodsList(const ActivityNodeFunctionInfo& info);
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  void frame(float) override;
  static void members(Class&);

 private:
  std::string tag() const;

  Bound<SceneObject> listContent;
  Bound<Text> tipText, coinNum;
  Bound<Image> coinIcon;
  int coin = 0;  // what is paid with; 0 until the goods are known
};
