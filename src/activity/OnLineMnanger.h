#pragma once

#include "engine/object.h"
#include "game/Welfare.names.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

// Rewards for time spent online. The server counts the time; between its lists the client counts on.
class OnLineMnanger : public Component {
 public:
  static constexpr int activity = 201;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);

  void RequestOnLineBase();
  void UpdateOnlineBaseRes(const OnlineRewardBaseShowRes& reply);
  void UpdateGetOnLineCell(const OnlineRewardDTO& reward);
  void HelpShuoMing();
  int64_t onlineTime() const;  // seconds

  void destroyed() override;
  static void members(Class&);

 private:
  void awaitNext(const OnlineRewardBaseShowRes& reply);
  void lookForNext();
  void showNews();

  Bound<SceneObject> content;
  int64_t onlineStartTime = 0, onLineStartOverTime = 0;  // when the last list came, and what it said
  int64_t nextReward = 0;                                // online seconds that it takes
};
