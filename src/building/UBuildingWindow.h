#pragma once

#include "badges/RedDotDataMgr.h"
#include "core/orderedMap.h"
#include "core/tables/building.h"
#include "core/tables/map.h"
#include "engine/object.h"

class Image;
class ScrollView;
class Text;

// The build menu: ground, roads, pavement, farms, factories and decorations. Whoever chooses something gets
// the map back, with a brush or a building in hand.
class UBuildingWindow : public Component {
 public:
  static Ref<UBuildingWindow> instance;
  inline static const std::string buildingRedDot =
      "buildingRedDot";  // settings begin with it; see updateRedDot

  OrderedMap<int, int> buildingTypeNum;  // how many buildings of each type the town has
  int listType = 0;                      // the open category
  std::string buildingType;              // of the last entry in it

  void show();
  void onClickClose();
  void updateBuildingTypeData();
  void initMainList();
  void chgListType(int type);
  void openCategory(int type);
  void onClickMainButton(int index, std::string name, std::string icon);
  void onClickMainButton(Row<MenuIconJsonData> json);  // to the entry that a task asks for
  void showLandscapeList(int sortType);
  void onBackMainList();

  // --- What the next building costs ---
  bool checkGoldEnough(int type, std::string& msg);
  void showInfo(int type, Ref<SceneObject> target);
  void hideInfoNode();

  // --- Into the town, in UBuildingWindow.edits.cpp ---
  void onItemClick(std::string buildingtype);
  void onClickDestroy();
  void ExitBuildingEditMode();
  void ExitTerrainEditMode();
  void ExitPavementEditMode();
  void ExitRoadEditMode();

  // --- Badges ---
  // An entry has one until the player has seen how many of it his level allows now.
  void updateRedDot();
  static RedDotDataMgr::Seen* seenIn(int category);  // none for an unknown one

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  using Entry = Row<MenuIconJsonData>;
  void head(const std::string& name, const std::string& icon);
  void addCategory(const Entry& first);
  void addCell(const Entry& entry, bool chosen);
  void choose(const Entry& entry, const Ref<SceneObject>& cell);
  int built(int type) const;
  Row<BuildingUnlockJsonData> next(int type) const;
  using Handler = void (UBuildingWindow::*)();
  void handOver(Signal<>& exitEvent, Handler back, const Ref<SceneObject>& panel);
  void takeBack(Signal<>& exitEvent, Handler back, const Ref<SceneObject>& panel);

  Bound<SceneObject> mainList, mainListContent, btnCellPrefab;
  Bound<SceneObject> subList, subListContent, buildingCellPrefab, btnBack2MainList, btnDestroy;
  Bound<ScrollView> subScrollrect;
  std::vector<Ref<SceneObject>> imgBtnChoose;  // mark the open category
  Bound<SceneObject> infoNode, costRoot, costPrefab, freeTip;
  Bound<Text> infoName, builtTime, GenreTips;
  // The main screen's buttons, and those that end an edit.
  Ref<SceneObject> mainMenu, panelTerrain, panelRoad, panelPavement;
};
