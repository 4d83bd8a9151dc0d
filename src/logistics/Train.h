#pragma once

#include <initializer_list>
#include <map>
#include <vector>

#include "building/BuffManager.h"
#include "core/orderedMap.h"
#include "engine/ease.h"
#include "game/Buff.names.h"
#include "game/Exchange.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

class FillTip;
class TrainBody;
class TrainBuffItemChooseManager;
class TrainPort;

// The railway station: up to three lines with a train each. It is loaded, travels, and brings goods back. The
// badge on the main screen and the trains in the town are kept up here, too, while the window is closed.
class Train : public BaseWindow {
 public:
  static Ref<Train> instance;
  using Line = Shared<const TrainInfo>;

  Ref<UBuilding> currentBuilding;
  bool showing = false;  // has come to rest on the screen
  bool bagMax = false;   // goods are not fetched until the finger comes down anew

  void onClickHelp();

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);

  // --- What the player asks for ---
  void requestTrainList(bool update, Ref<UBuilding> building);
  void askAgain() override;
  void onBuildingUpgrade(bool islevelUp) override;
  // Loads or unloads a carriage. False when it comes too soon after the last time.
  bool requestExchangeItem(int trainId, int bodyId, Ref<TrainBody> trainBody, int repayId);
  void requestSpeedUp(int trainId, int video);
  bool hurries(int trainId) const;  // the server is asked to have it back at once
  void requestVideoSpeedUp(int trainId);
  void requestUnlockTrain(Ref<TrainPort> unLock);
  void showFillTip(int trainId, int bodyId, Ref<TrainBody> target);
  void closeFillTip();
  void blockCollecting();  // the warehouse is full

  // --- What is seen ---
  void updateTrainList(Shared<const TrainListRes> res);
  void updateTrainPort(Line info);
  void UpdateLight(int index, int lightindex);        // both from 1
  void updateRedDot(Shared<const TrainListRes> res);  // none: the store has changed
  void updateBuffList(const BuffManager::Buffs& list);

  // --- Rewards of buffs, which the player may choose ---
  void ReqBuildingBuffsRewardLockShow();
  void UpDatePrivilege(Shared<const BuildingBuffsRewardLockShowRes> res);
  void chooseReward(int group, int buff, int chosen);

  // How the first train stands: on its way home it is back as soon as its time is over. 0 if nobody knows.
  static int firstState();

  int Buildingid() const;
  int getBuildingLevel() const;
  int getBuildingID() const;  // its type

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  void stands() override;
  bool closes() override;
  void closed() override;

 private:
  TrainPort* panelOf(int line) const;
  bool completes(int line) const;
  void putAway();
  void heardList(Shared<const TrainListRes> list);
  void showLines(Shared<const TrainListRes> list, int first, int end);
  void openLine(TrainPort& panel, Shared<const TrainListRes> list);
  void guideOn(const TrainListRes& list);

  // --- One line has changed; in Train.changes.cpp ---
  void changed(Line line);
  void settle(Line line);
  void load(Ref<TrainBody> wagon, Line line);
  void depart(Line line);
  void unload(Ref<TrainBody> wagon, Line line);
  void replace(Line line);
  void arrive(Line line);
  void refresh(Line line);

  Bound<SceneObject> portContent, portPrefab, buffListContent, privilegeContent, privilegeNodeCell, fillBlank;
  Bound<TrainBuffItemChooseManager> itemChoose;
  Bound<FillTip> fillTip;
  std::vector<Ref<SceneObject>> lightImg;  // the lights of each line
  float itemDelay = 0.15f;                 // between the goods that drop into a carriage
  Curve trainOutCur;                       // of the trains that leave in the town
  float trainOutTime = 2;

  int buildingId = 0;
  OrderedMap<int, Ref<SceneObject>> infoDic;  // line to its panel
  bool updateflag = true;
  std::vector<Ref<TrainBody>> operBodyList;  // what the server has been asked for
  Ref<TrainPort> UnLockPort;                 // is being opened
  Net::Awaited opening;                      // of that line
  std::map<int, Net::Awaited> hurried;       // by line
  std::vector<Line> lastInfos;               // all lines as known last, by their numbers
  bool rewardsOutdated = false;              // the server is to be asked as soon as that is allowed
};
