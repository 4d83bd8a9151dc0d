#pragma once

#include <vector>

#include "building/BuffManager.h"
#include "core/orderedMap.h"
#include "engine/sprite.h"
#include "game/Exchange.names.h"
#include "hero/HeroSpineManager.h"
#include "map/cell.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

class Camera;
class ExpressCell;
class Image;
class Text;

// The express station: orders of neighbours on a small map of the town, and the van that brings them one at a
// time. The badge on the main screen is worked out here, too, while the window is closed.
class Express : public BaseWindow {
 public:
  static Ref<Express> instance;
  inline static Shared<const ExpressListRes> expresslist;  // as told last
  Ref<UBuilding> currentBuilding;

  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void show(Ref<UBuilding> building);  // without a move of the town's camera
  void onClickExchange();              // delivers
  void onClickDelete();
  void onClickSpeedup();
  void onClickHelp();
  void updateBuffList(const BuffManager::Buffs& list);

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& event);
  static void Clear();

  void requestListUpdate(Ref<UBuilding> building);
  void askAgain() override { requestListUpdate(nullptr); }
  void updateExpressInfos(Shared<const ExpressListRes> res);
  void updateTask(Shared<const ExpressInfo> info, const ExpressDestination* destination);
  void updateRemain(int normal, int extra);
  void UpdateRedDot(Shared<const ExpressListRes> res);  // none: the store has changed

  // --- The chosen order, in Express.order.cpp ---
  void selectCell(Ref<ExpressCell> cell);
  void currentCellAutoSet();
  void updateCurrentInfoState(bool force);
  void getSpeedUpInfo();

  // --- The small map, in Express.map.cpp ---
  Vec2 getBuildingPos(int dx, int dy, int ysize);
  void calculateCameraInfo();
  void expressPointScreenPosCalc();
  void UpdateIndex();
  void brushMap();  // the ground in plain colours, for maps without a camera

  // --- The van's way, in Express.delivery.cpp ---
  void updateDeliveringState(Vec2 start, Vec2 target);
  void updateCarMoveState();
  void carMove(float time);
  bool drives() const { return delivering; }
  void ButtonOver(bool isover);

  void created() override;
  void destroyed() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void appears() override;
  bool closes() override;
  void closed() override;

 private:
  void place(ExpressCell& cell);
  void takeRun(const ExpressDestination* destination);
  void showDelivery();
  void endDelivery();
  void showNoOrder();
  void showCustomer();
  void showWaiting();
  void showDetails();
  void showCost();
  void showReward();

  Bound<Text> expressLimitTimesText, cdStateTip, cdTip, speedupCost, deliveryText;
  Bound<SceneObject> buffListContent, taskCellBase, infonode, costContent, bonusNode, cdnode, speedUpBtn;
  Bound<SceneObject> currentNode, heroParent;  // the customer: a picture, or a hero
  Bound<Image> speedupUnitIcon, currentNPC, accept, sencond, delivingProgress, third, miniMap;
  Sprite defaultIcon, expIcon, pointDoing, pointOver;
  std::vector<Sprite> over, Delivery;  // how the four parts of the strip look at rest and on the way
  Bound<SceneObject> expressPort, deliverNode, car, Over;
  Bound<Camera> miniMapCamera;
  Bound<SceneObject> tilebase;
  Grid<Ref<SceneObject>> tileList;

  int buildingId = 0;
  int nLimitRemain = 0, vLimitRemain = 0;  // sends left today, and extra ones
  OrderedMap<int, Ref<ExpressCell>> expressInfos;
  Ref<ExpressCell> currentCell;
  Shared<const ExpressInfo> currentInfo;
  int speedup_unit = -1, speedup_price = -1, speedup_pricerate = -1;
  HeroPortrait portrait;
  Net::Awaited delivery, discard, hurry;
  bool outdated = false;  // the list is to be asked for as soon as that is allowed

  bool delivering = false;
  int64_t publicCDStart = 0, publicCDEnd = 0;  // of the run, in server milliseconds
  int delivernum = 0, carTrailPointIndex = 0;  // points of the way, and the one ahead of the van

  float baseCellWidth = 200, baseScaleRate = 0.155f, xOffsetBase = 1.7f, yOffsetBase = -7.5f;
  float xOffset = 0, yOffset = 0;
  Vec3 baseCameraPos{-0.5f, -32, -200};
};
