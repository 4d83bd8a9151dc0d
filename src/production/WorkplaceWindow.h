#pragma once

#include <map>
#include <vector>

#include "building/BuffManager.h"
#include "engine/sprite.h"
#include "game/heroMsg.names.h"
#include "net/awaited.h"
#include "production/workplace.h"
#include "ui/BaseWindow.h"

class Image;
class Text;

// The window of buildings that make something: one for all factories, one for all farms. Here is what they
// have in common: which building is shown, how many places it has, who works there and what helps.
class WorkplaceWindow : public BaseWindow {
 public:
  Ref<UBuilding> operaBuilding;  // the one shown; kept when the window closes
  int buildingId = 0;            // its number
  bool draging = false;          // something follows the player's finger

  virtual void init(Ref<UBuilding> building) = 0;
  virtual void onClose();  // puts away what belongs to the building
  void onClickClose();

  // --- Its places ---
  void checkLevelInfo();
  void resetCheckFlag() override;  // they may have changed
  void requestUpgrade();           // one more, if the player really wants it

  void collected(const BuildingSynthesisCollectRes& result);  // somewhere, by the player

  // --- Who works here, and what helps ---
  void requestSiteList();
  virtual void onClickWorkingSite();
  void onDataRes(MSG id, const Message::MessageEvent& event);
  void askAgain() override;
  void UpdateBtnWorkSite(Shared<const HeroRelationBuildingRes> workers);
  void updateBuffList(const BuffManager::Buffs& list);

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  void closed() override { onClose(); }

  virtual Ref<Text> title() = 0;
  virtual Ref<Image> worker() = 0;
  virtual Sprite nobody() const = 0;  // invites to send somebody to work there
  void show(Ref<UBuilding> building);

  // --- How the work stands ---
  void ask();  // the server, as soon as that is allowed
  void begun(int recipe);
  // By the server, how many things are made, wait or are ready now. Returns how many were fetched since it
  // told last.
  int told(int things);
  std::vector<Order> orders;  // what the player has begun, until the server tells of it

  int maxcount = 0, nowcount = 0;  // places at the top level, and now
  int upgradeUnit = 0, upgradePrice = 0;
  bool recheckLevelInfo = false;
  bool outdated = false;  // the server is still to be asked

  Bound<SceneObject> btnClose, btnWorkSite, buffListContent;

 private:
  void expand(Ref<UBuilding> building);
  Net::Awaited& upgradeOf(const UBuilding& building);  // one more place
  void refused(int tip, std::string text);
  void doubtOrders();
  void forgetOrders();

  Ref<UBuilding> coming;       // on the way to it
  int known = 0, fetched = 0;  // things that were told of last, and how many of them have gone
  size_t doubted = 0;          // so many orders are refused, unless they are told of before
  Net::Awaited verdict;        // the server has decided on them
  std::map<std::pair<int, int>, Net::Awaited> upgrades;  // by building and its level
};
