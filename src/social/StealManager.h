#pragma once

#include <vector>

#include "game/Farm.names.h"
#include "game/Info.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}

// The thief who comes to the player's fields now and then: what he has taken so far, in a window, and what is
// asked of the server about him. The server says when he comes, takes and goes.
class StealManager : public BaseWindow {
 public:
  static Ref<StealManager> instance;
  static std::vector<Shared<const Item>> beStealItem;  // taken during this visit

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void RequestFarmRandom();
  static void UpdateInstantiateSteal(Shared<const FarmRandomStealBaseRes> FarmRandomRes);
  static void Clear();

  void TrySteal();
  void RequestStralDo(int buildingId);
  void RequestFarmDrive();
  void UpdateSteal();
  void Close();

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  bool closes() override;

 private:
  Net::Awaited driving;
  Bound<SceneObject> content, stealCell;
  Bound<SceneObject> nothing;  // stands there while the list is empty
};
