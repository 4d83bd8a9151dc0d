#pragma once

#include <memory>
#include <set>
#include <utility>

#include "core/orderedMap.h"
#include "engine/component.h"
#include "game/BuildingMsg.names.h"
#include "map/cell.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

// The player's world as the server tells it, until the layers of the map take it in.
class LoadingData : public Component {
 public:
  static Ref<LoadingData> instance;

  // Waiting for their layer, which takes the whole batch and leaves none; replies that come earlier add to
  // it. Main thread only, like everything here.
  inline static Shared<const SceneTexturesRes> terrainAlterData;
  inline static Shared<const SceneWayRes> roadData, pavementData;
  inline static Shared<const BuildingInitRes> buildingInitData;

  inline static int weathId = -1;  // one of WeatherConfig; -1 until known
  static bool snowy();

  // Whose town is shown, by player id: the player's own or, on a visit, the friend's. A layer that shows
  // another one is built anew.
  static int shownTown();
  // For whose town the cover comes down, or 0. Until it is down the map waits, and what is told belongs
  // there.
  inline static int comingTown = 0;
  static int nextTown();  // that one, else the shown one
  // Whether a layer that shows this town may take in what waits: the map stands, and the town is its own.
  static bool mayTakeIn(int town);
  // What waits for a layer that is being built; it stays there for another town.
  template <class M>
  static std::shared_ptr<M> take(std::shared_ptr<M>& waiting, int town) {
    return town == nextTown() ? std::exchange(waiting, nullptr) : nullptr;
  }

  // What lies on each cell, as it was told last: behind the whole town may come what the player has just
  // taken away.
  static OrderedMap<Cell, int> waysIn(const SceneWayRes& told);

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void SendReadyToAccessMessage(int loginType);  // asks for the world; 1 after a reconnect
  static void askAgain();  // after a reconnect: for the world or, on a visit, for the friend's town
  static void askForTown(int playerId);
  static void askForWeather();
  static void forgetTown();  // which no layer has taken in yet
  static void Clear();       // the weather stays

  void started() override;
  void destroyed() override;
  static void members(Class&);

 private:
  static void TerrainRes(const SceneTexturesRes& reply);
  static void RoadRes(const SceneWayRes& reply);

  inline static std::set<int> missing;  // replies that the town still waits for
};

struct WeatherConfig {
  struct Weath {
    enum : int {
      none = 0,
      winter = 100,
      snow = 101,
      spring = 200,
      springwindy = 201,
      springrainy = 202,
      summer = 300,
      summerrainy = 301,
      summerwindy = 302,
      autumn = 400,
      autumnrainy = 401,
      autumnwindy = 402,
    };
  };
};
