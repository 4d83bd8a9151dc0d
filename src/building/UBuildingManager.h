#pragma once

#include <optional>
#include <vector>

#include "building/UBuilding.h"
#include "core/orderedMap.h"
#include "map/cell.h"
#include "map/layers.h"
#include "net/awaited.h"
#include "net/msgId.h"

namespace protocol {
class BuildingHusbandryRes;
class BuildingInfo;
class BuildingInfosRes;
class BuildingInitRes;
class BuildingSynthesisCollectRes;
class ItemFlyShowRes;
}  // namespace protocol
using namespace protocol;

namespace Message {
class MessageEvent;
}

struct TouchPlus;
class Text;
class UBuildingCell;

// Owns every building, plot and fence of the town: the last layer of the map, after the roads. The rest of
// the game finds buildings in its tables.
class UBuildingManager : public Component {
 public:
  using MapBuilding = MapBuildingInfo::MapBuilding;
  using Building = Ref<UBuilding>;

  // Keys for taps that come too soon after each other: on the map and the main screen, and long presses.
  static constexpr int pointerupID = 314154000, touchFlagID = 314155000;

  static Ref<UBuildingManager> instance;
  static Ref<UBuildingManager> Instance();

  // --- The buildings ---
  inline static OrderedMap<int, Building> buildingDic;              // by id
  inline static std::vector<Ref<SceneObject>> buildingObjectsList;  // in the order of their making
  inline static OrderedMap<Cell, Building> buildingCoordList;       // by the cell where they start
  inline static OrderedMap<int, Building> buildingforTypeDic;       // one of each type, best an idle one
  inline static std::vector<int> gengdiList;                        // fields, by id
  inline static std::vector<Building> weijiesuoList;  // locked plots, those near the village first
  inline static OrderedMap<int, int> deleteDic;   // plots that were opened and what was removed: id to type
  inline static OrderedMap<int, int> canBeSteal;  // fields that friends can take from: id to crops
  inline static std::vector<Building> helpBuilding;         // what a visitor can help with
  inline static std::vector<Building> listOutlineBuilding;  // stand out
  inline static OrderedMap<int, Building> buildingRedDotIdle, GengDiRedDotIdle;  // that have nothing to do

  static Building building(int id);  // none for an unknown one

  // --- Building the layer, in UBuildingManager.loading.cpp ---
  // Builds the town, or takes in what waits after a reconnection. Another player's town is always built anew.
  void startInit(bool update);
  void checkInit();      // takes in the server's list
  static bool stands();  // the town that is shown, and no other

  // --- Making one, in UBuildingManager.making.cpp ---
  Ref<SceneObject> initBuilding(int x, int y, int type, bool locked, int bId, int materialIndex,
                                int areaLevel, int theme);
  static Vec3 reCalculatePos(int x, int y, const UBuilding& building);
  static Vec3 reCalculatePos(int x, int y, int width, int height);  // behind all that stands
  static Vec2 GuidingInitBuiling(int type);  // the cell that the guide wants for it, or (0, 0)
  // Which neighbours of a cell have a fence of this type; `next` joins them to it, or parts them (`cancel`).
  static UBuilding::Neighbours getFenceList(int x, int y, int type, bool cancel, bool next);
  static void ChangeLayer(Ref<SceneObject> object, const std::string& layer);

  // The designers' exports.
  static std::vector<MapBuilding> mapBuildingList();
  void saveMapBuildingInfo(std::vector<MapBuilding> list);
  void WriteExcel(std::string excelName, std::string sheetName);

  // --- Placing and moving, in UBuildingManager.placement.cpp and UBuildingManager.requests.cpp ---
  struct optionType {
    enum : int { move, create };  // what the confirm button does
  };
  inline static Ref<SceneObject> currentBuilding;  // the player is at work on
  inline static int currentType = 0;
  inline static bool isEditMode = false;         // the panel with the buttons is up
  inline static bool canSettleDownFlag = false;  // the footprint is free
  inline static bool createFlag = false;         // the building is new, and the server doesn't know it yet
  inline static int oType = optionType::move;
  inline static int buildingID = 100;  // its number until the server gives it one
  inline static Signal<> exitBuildingEditModeEvent;
  int type = 0;  // chosen in the build menu
  int maxBuildingId = -1;
  Ref<UBuildingCell> menuCell;  // of the build menu, where the type was chosen
  void SwitchType(int type);
  void createNewBuilding(int index);  // and shows the panel; until it is confirmed it stands in no table
  void moveBuilding();                // takes the current building into the player's hand
  void onClickBuildingEdit(bool candelete);  // shows the panel
  void ExitBuildingEditMode();               // hides it
  void settleDownBuilding();                 // asks the server
  void OnExitBuildingEditMode();             // puts back, or away, what the player has in hand
  void cancelToAnotherBuildingEdit();        // the same, while the panel stays
  void onClickDelete();
  void SendBuildingAlterMessage(int action);      // of optionType
  Shared<const BuildingInfo> currentInfo;         // what the server has told of it
  void updateCreateCurrentInfo();                 // it agrees
  void checkCurrentBuildingSelect(float, float);  // takes the outline from the current building
  void lockedBuilding();
  bool IsOccupying();  // something is in the player's hand
  static bool canDelete(int type);

  // --- Where a new one can stand, in UBuildingManager.places.cpp ---
  bool dontHavNull = true;                         // the last search has found no room
  Cell direction{0, 1};                            // in which there was room the last time
  Cell findPoint(Cell cell, int type, int count);  // from a cell on, in a square
  Cell ChoosePos(Building other);                  // beside another building, or another field
  Cell ChooseGengDiPos(Building field);
  Cell CheckBuildDic(bool isField);  // beside any factory or farm, or any field

  // --- What could be done next ---
  void checkCanUnlock();                 // marks the plots that can be opened
  void UpdateRedDotSynthesisDataTips();  // takes the hint at an idle building away for a while
  int64_t UpdateSynthesisTime = -1;      // when it last came or went, in server seconds
  Building curryRedDotIdleBuilding;      // has it

  // --- Removing ---
  void removeBuilding(UBuilding& building);  // the server says that it is gone
  void deleteBuilding(Building building);

  // --- What the server tells of single buildings, in UBuildingManager.replies.cpp ---
  void onDataRes(MSG msg, const Message::MessageEvent& event);
  void TryAddSteal(int id, int crops);
  void UpDateSteal(int id, int crops);
  int GetMinCropNum();
  void ShowFlyItem(const ItemFlyShowRes& reply);
  void ShowCollectFlyItem(Shared<const BuildingSynthesisCollectRes> result, Building from);
  void checkAreaUnlock(std::function<void()> callback);  // runs it; nothing has to be waited for
  int helpNum = -1, beHelpNum = -1;  // helps that a visitor can still give, and the visited town receive

  static void clear();

  Bound<SceneObject> baseBuildingPrefab;
  Ref<SceneObject> panelBuilding;  // holds the buttons: confirm, cancel and delete
  Ref<Text> tip;                   // over them
  Sprite editGreen, editRed;       // mark the cells under a building that is moved
  Ref<Camera> GUICamera;

  void started() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  void touchElsewhere(const TouchPlus& touch);

  Routine CreateBuildings(bool update);
  void takeIn(const BuildingInfo& info);
  void takeInProduction(const BuildingInitRes& world);
  void sortPlots();
  static void removeAll();
  static int themeOf(int type);
  void move(UBuilding& building, Cell to);

  UBuilding& make(Cell wanted, int type, bool locked, int id, int materialIndex, int areaLevel, int theme);
  static void dress(UBuilding& building);
  void enter(UBuilding& building);  // into the tables
  static void stand(UBuilding& building, Cell cell);
  static void leave(UBuilding& building);  // the fences beside it

  static void represent(int type);  // chooses the type's building in buildingforTypeDic anew
  static void representAll();
  static void mayRepresent(UBuilding& one);  // a single one has come, or has finished

  void changed(const BuildingInfosRes& reply);
  void placed(const BuildingInfo& info, bool isNew);
  void opened(UBuilding& building);
  void produces(Shared<const BuildingHusbandryRes> push);
  void collected(Shared<const BuildingSynthesisCollectRes> result);

  Routine loading;
  bool initover = false;  // the town stands
  bool reported = false;  // that it does
  int town = -1;          // whose
  inline static int minCropNum = -1;

  void pointAtIdle();

  std::optional<Cell> choosePlace(Cell middle);
  Cell findAround(Cell middle);
  Cell chooseBeside(const Building& other, const std::vector<Cell>& steps);

  // --- What the player has in hand ---
  void PlaceBuildingAtMusicPluse(const TouchPlus& touch);
  void PlaceBuildingAt(const TouchPlus& touch);
  Building letGo();
  void land(UBuilding& building);
  void settleAfterBreak(const BuildingInfosRes& told);
  void CreatGengDi();

  enum class Asked { Nothing, Place, Sale };
  Building lifted;
  Cell cellBefore;               // where it stood
  Asked asked = Asked::Nothing;  // the server, which has not agreed yet
  Net::Awaited request;
  Ref<UBuilding> lastBuild;  // the field made last
};
