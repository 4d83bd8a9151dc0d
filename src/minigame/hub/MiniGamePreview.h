/*
 * Declares a list view that asks the server by itself: Show() starts a request, onDataRes()
 * receives the answer, and tag() marks the request so that UpdateActivity() can tell its own
 * answer from others.
 */
#pragma once

#include "game/SmallGame.names.h"
#include "net/msgId.h"
#include "ui/ServerView.h"

namespace Message {
class MessageEvent;
}

// Which mini games are open, or will be, and when.
class MiniGamePreview : public ServerView {
 public:
  void Show();
  void InitListener();
  void ClearListener();
  void requestList();
  void askAgain() override { requestList(); }
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void UpdateActivity(const SmallgamesRes& sRes);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  std::string tag() const;

  Bound<SceneObject> content, noneTip;
};
