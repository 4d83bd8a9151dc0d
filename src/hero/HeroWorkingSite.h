#pragma once

#include "game/heroMsg.names.h"
#include "ui/BaseWindow.h"

class HeroMain;
class HeroRealationDispatch;

// The places to work at in a building: who is there, who gets on well, and who could come.
class HeroWorkingSite : public BaseWindow {
 public:
  static constexpr int places = 5;
  static Ref<HeroWorkingSite> instance;

  Ref<UBuilding> currentBuilding;

  void close();
  void showHelp();
  void UpdateHeroRelationList(Shared<const HeroRelationBuildingRes> reply);
  bool hasModel(int model) const;  // somebody like that works here already

  void requestSiteList();  // who works here
  bool sameBuilding(int buildingId) const;
  void requestEnterBuilding(int cardId);  // by the hero's id
  void requestLeaveBuilding(int cardId);

  void created() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  Bound<HeroMain> page;
  Bound<HeroRealationDispatch> dispatchNode;
};
