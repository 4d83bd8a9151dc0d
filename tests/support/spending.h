#pragma once

#include <functional>

#include "net/msg.h"
#include "tests/support/town.h"

class SpendsOnce;

// A button that spends or gives something, and the request that it sends. Each feature's tests name their
// own: INSTANTIATE_TEST_SUITE_P(Port, SpendsOnce, testing::Values(SpendingButton{…}), SpendsOnce::name);
// spending_test.cpp presses them all on a slow line, and on one where nobody answers.
struct SpendingButton {
  const char* name;
  MSG::Id request;
  std::function<void(SpendsOnce&)> opens;  // what has to be there, up to the window with the button
  std::string button;                      // its name, or the text on it
  std::function<void(SpendsOnce&)> presses = nullptr;  // where that is more than a touch
  bool again = false;                                  // each tap is a decision
};

inline void PrintTo(const SpendingButton& button, std::ostream* out) {
  *out << button.name;
}

class SpendsOnce : public InTown, public testing::WithParamInterface<SpendingButton> {
 public:
  using InTown::click;
  using InTown::command;
  using InTown::drag;
  using InTown::frames;
  using InTown::goTo;
  using InTown::player;
  using InTown::press;
  using InTown::push;
  using InTown::seen;
  using InTown::server;
  using InTown::tap;
  using InTown::until;

  static std::string name(const testing::TestParamInfo<SpendingButton>& info) { return info.param.name; }

  void visit(int buildingType) {
    const Ref<UBuilding> building = UBuildingManager::buildingforTypeDic.at(buildingType);
    goTo(building);
    tap(*building);
    frames(2);
  }

 protected:
  void use() { GetParam().presses ? GetParam().presses(*this) : click(GetParam().button); }
  long asked() const {  // how often the game has sent the request
    return std::ranges::count(log, "发送消息：" + MSG(GetParam().request).name());
  }
};
