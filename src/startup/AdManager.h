#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/class.h"
#include "game/Vedio.names.h"
#include "net/awaited.h"

namespace Message {
class MessageEvent;
}

// Rewarded videos: the server approves the start, the phone shows the video, the server hears that it was
// watched and gives the reward. One at a time.
struct AdManager {
  // What a video is for; also the number under which the server counts them.
  struct AdModule {
    enum : int {
      FREE = 11,
      DoubleGet = 11,
      SpeedUp = 20,
      GETITEM = 21,
      TrainSpeedUp = 33,
      BuQian = 81,
      MarketJarEndScoreUp = 100,
    };
  };

  // How many are left today, by module.
  inline static std::map<int, int> adNum;

  static void initListener();
  static void clearListener();
  // `hashcode` names the object that asks; `callback` gets it back once the reward is granted, and claims it.
  // By then the object may have gone, or may show something else, and the player may have logged in again.
  // After a broken line it is called again: the server gives nothing twice.
  static void requestRewardAD(int moduleId, int64_t hashcode, std::vector<int> options,
                              std::function<void(int64_t)> callback);
  static void requestRewardAD(int64_t hashcode, std::vector<int> options);  // once more for the same module
  static void ShowReward();
  static void onAdCallback(std::string resp);
  static void requestRewardADEnd(int64_t hashcode);
  static void requestRewardADNum();
  static void sendAgain();  // after each login: that a video was watched
  static void updateAdNum(const RewardAdNumRes& res);
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void members(Class&);

 private:
  // How far the reward of the last video is. The counts come behind the answer to the claim.
  enum class Reward { None, Earned, Claimed };
  inline static Reward reward = Reward::None;
  inline static int watcher = 0;     // the player who has asked for it
  inline static Net::Awaited asked;  // the server, for its start or its reward
  inline static int currentModuleId = 0;
  inline static int64_t currentHash = -1;
  inline static std::function<void(int64_t)> adCompleteCallback;
};
