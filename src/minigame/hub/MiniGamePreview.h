#pragma once

#include "engine/object.h"
#include "game/SmallGame.names.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

// Which mini games are open, or will be, and when.
class MiniGamePreview : public Component {
 public:
  void Show();
  void InitListener();
  void ClearListener();
  void requestList();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void UpdateActivity(const SmallgamesRes& sRes);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  std::string tag() const;

  Bound<SceneObject> content, noneTip;
};
