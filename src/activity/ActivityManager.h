#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/orderedMap.h"
#include "engine/class.h"
#include "game/ActivityMsg.names.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}
namespace Net {
class ClientSocket;
}

// The activities that the server announces: when they are open, and which page shows them. The town is built
// only when the first list is there, because some buildings look different during a season.
struct ActivityManager {
  struct Activity {
    int64_t startTime = 0, endTime = 0;  // ms since 1970
    int activityId = 0;
    std::string activityName, activityPageId;

    void updateInfo(const ActivityInfo& info);
    bool IsOpen() const;
    static void members(Class&);
  };
  struct ActivityState {
    enum : int { IDLE = 1, PREPARE, OPEN, OVER };
  };
  struct ActivityType {
    enum : int { NONE, PORT, MINIGAME, DAILY, TICKET, ONLINE };
  };
  using Known = Shared<const Activity>;
  using Callback = std::function<void()>;
  using FunctionCallback = std::function<void(const ActivityNodeFunctionInfo&)>;

  // Whoever asks may give a tag, which the reply brings back; every list counts, whoever asked for it.
  static void requestActivities(const std::string& hash, Callback callback);
  static void requestActivity(int activityId, const std::string& hash);  // how one of them stands
  static void requestActivityNodeInfo(int activityId, const std::string& hash);
  static void requestActivityNodeFunc(int activityNodeId, const std::string& hash);
  static void requestActivityNodeFunc(int activityNodeId, FunctionCallback callback);

  // Blanks in the id of a page don't count.
  static bool isActivityOpen(const std::string& pageId);
  static Known getActivity(const std::string& pageId);
  static Known getActivity(int id);
  // When this game follows what begins anew by itself: with the next day, or when an activity begins or ends.
  // Server seconds.
  static int64_t nextTurn();

  inline static OrderedMap<int, Shared<const ActivityInfo>> activityDic;           // as last listed
  inline static OrderedMap<int, Shared<const ActivityInfo>> operationActivityDic;  // seasons that ever were
  inline static int buildingThemStart = -1;                                        // 1 once a season was open
  inline static bool activityopen = false;  // one of the mini games is listed
  // Mini games whose present opening the player has not looked at: code to the stamp that tells it from
  // others, or to 0 for those that are not listed.
  inline static OrderedMap<std::string, int> miniGamesDic;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void updateActivityState(const ActivityInfosRes& list);
  static void Clear();
  static void members(Class&);

 private:
  static void listed(const ActivityInfosRes& list);
  static void tellFeatures(const ActivityInfo& info);
  static bool noteMiniGame(const ActivityInfo& info);
  static void showNews();
  static void noteSeason(const Shared<const ActivityInfo>& info);

  inline static OrderedMap<int, Shared<Activity>> activityDicById;
  inline static OrderedMap<std::string, Shared<Activity>> activityDicByUI;
  inline static std::vector<Callback> reqCallbacks;  // for the next list
  inline static std::weak_ptr<Net::ClientSocket> askedOn;
  inline static std::set<std::string> singleRequests;  // tags of answers that are no list
  inline static OrderedMap<int, std::vector<FunctionCallback>> activityNodeFuncCallback;
};
