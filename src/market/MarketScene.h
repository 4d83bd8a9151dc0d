#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include "core/orderedMap.h"
#include "game/Market.names.h"
#include "map/cell.h"
#include "market/MarketFurniture.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class MarketSceneUI;

// The farm market: a hall with the player's furniture. The server says what stands where; the window opens
// once it has.
class MarketScene : public BaseWindow {
 public:
  using Registry = OrderedMap<int, Ref<MarketFurniture>>;  // by row of t_market_container

  static Ref<MarketScene> instance;
  inline static Registry furnitureDic;  // all that has ever been told of
  static const Registry& Furnitures() { return furnitureDic; }

  MarketScene() { asks = Asks::ByItself; }
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void OnClickClose();

  void InitListener();
  void ClearListener();
  void OnDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void requestSceneData();
  void requestFurnitureData();
  void RequestMainMarket();
  void RequestMallScoreBaseShowReq();
  void askAgain() override;

  void UpdateSceneInfo(Shared<const MarketSceneAllRes> msaRes);
  void LoadFurnitures(const google::protobuf::RepeatedPtrField<MarketFurnitureInfo>& furnitureInfos);
  void InitFurniture(MarketFurniture::Record furnitureInfo);
  void UpdateFurnitureList(Shared<const MarketFurnitureListRes> mflRes);
  void UpdataFurnitureInfo(int id);  // something has been done at this counter
  void SortAllObjects();
  void SortObjects(std::vector<Ref<MarketFurniture>> list);

  void OpenMarketJar();
  void OpenFurniturePopInfo(Ref<MarketFurniture> furniture);

  static void Clear();

  void destroyed() override;
  static void members(Class&);

  Bound<MarketSceneUI> sceneUI;
  Bound<SceneObject> furnitureContent;  // the hall, then the furniture from back to front

 protected:
  void stands() override;
  bool closes() override;

 private:
  void askForScores();  // once it stands; the furniture has come before

  Ref<MarketFurniture> furnitureOf(const MarketFurnitureInfo& record);

  bool showing = false;     // from the player's tap until the window is closed
  bool needToShow = false;  // it waits for the server
  Action initCallback;      // opens it then
};
