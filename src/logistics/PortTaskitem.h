#pragma once

#include <map>

#include "game/Exchange.names.h"
#include "logistics/FillTip.h"

class Text;

// An order of the port: the crates that it asks for and what they bring, or how long the ship is away.
class PortTaskitem : public Fillable {
 public:
  void updateState(Shared<const PortInfo> info);  // without an order the place is closed
  Shared<const PortInfo> getInfo() const;
  bool checkInfo(int id) const;
  void showStock();                                         // the store has changed
  static std::map<int, int> needed(const PortInfo& order);  // that is still to be loaded
  static bool inStore(const PortInfo& order);               // all of it

  Slot slot(int index) override;
  Vec3 getItemPosition(int index) override;
  void fill(int index, int repayOption) override;

  void onClickFill(int index);
  void onClickSend();
  void onClickRefresh();
  void updateTime();

  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showCrates();
  void flyRewards();

  Bound<SceneObject> btnGo, btnRefresh, costNode, bonusNode, taskNode, cdNode, closeBoardd;
  Bound<Text> cdtimeText;
  Shared<const PortInfo> info;
  int64_t cdtime = 0;           // server seconds
  bool waitforrequest = false;  // the next order has been asked for
};
