#pragma once

#include "protocol/messages.h"
#include "ui/BaseWindow.h"

class HeroMain;
class HeroRealationDispatch;

// The places to work at in a building: who is there, who gets on well, and who could come.
class HeroWorkingSite : public BaseWindow {
 public:
  static constexpr int places = 5;

  Ref<UBuilding> currentBuilding;

  void close();
  void UpdateHeroRelationList(std::shared_ptr<const HeroRelationBuildingRes> reply);
  void onClickDoing(int infoId);   // somebody for this place; -1 where nobody is
  bool hasModel(int model) const;  // somebody like that works here already

  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  Bound<HeroMain> page;
  Bound<HeroRealationDispatch> dispatchNode;
};
