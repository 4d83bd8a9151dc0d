#pragma once

#include "game/heroMsg.names.h"
#include "hero/HeroBaseUpdate.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class HeroWorkingSite;
class Text;

// The window in which the player sends heroes to work in a building, or calls them back.
class HeroWorking : public HeroBaseUpdate {
 public:
  static Ref<HeroWorking> instance;

  Ref<UBuilding> currentBuilding;  // kept when the window closes

  HeroWorking() { heroCellType = 0; }
  void showHelp();
  void showSite();  // the places of this building, and who gets on well there

  void updateRoster();     // the server has sent a new list of heroes
  void requestSiteList();  // who works here
  void askAgain() override;
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void UpdateHeroRelationList(Shared<const HeroRelationBuildingRes> res);

  void onClickDispatch();
  void onClickLeave();
  bool sameBuilding(int buildingId) const;
  void requestEnterBuilding(int cardId);  // by the hero's id
  void requestLeaveBuilding(int cardId);
  Ref<UBuilding> GetCurrentBuilding() const;

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void stands() override;
  void showChoice(const HeroInfo& hero) override;

 private:
  Bound<Text> buildingName, workers;
  Bound<SceneObject> btnToWork, btnCallback;
  Bound<HeroWorkingSite> site;
};
