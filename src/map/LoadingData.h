#pragma once

#include <memory>

#include "engine/component.h"
#include "protocol/messages.h"

// The player's world as the server tells it, until the layers of the map take it in.
class LoadingData : public Component {
 public:
  static Ref<LoadingData> instance;

  // Waiting for their layer, which takes the whole batch and leaves none; replies that come earlier add to
  // it. Main thread only, like everything here.
  inline static std::shared_ptr<SceneTexturesRes> terrainAlterData;
  inline static std::shared_ptr<SceneWayRes> roadData, pavementData;
  inline static std::shared_ptr<const BuildingInitRes> buildingInitData;

  inline static int weathId = -1;  // -1 until known

  // Whose town is shown, by player id: the player's own or, on a visit, the friend's. A layer that shows
  // another one is built anew.
  static int shownTown();
  // Whether a layer that shows this town may take in what waits for it: the town stands, and is the one on
  // the screen.
  static bool mayTakeIn(int town);

  static void SendReadyToAccessMessage(int loginType);  // asks for the world; 1 after a reconnect

  static void members(Class&);
};
