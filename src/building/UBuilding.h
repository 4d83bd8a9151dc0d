#pragma once

#include <array>
#include <memory>
#include <vector>

#include "building/BuildingType.h"
#include "core/tables/building.h"
#include "engine/object.h"
#include "engine/spriteRenderer.h"
#include "protocol/messages.h"

// A building, plot of land, fence or decoration of the town. Its picture hangs on the object's first child.
class UBuilding : public Component {
 public:
  using Neighbours = std::array<bool, 4>;  // at (x, y+1), (x+1, y), (x, y-1) and (x-1, y)

  // --- What it is and where ---
  int id = 0;
  int buildingType = 0;
  int dx = 0, dy = 0;              // the cell where its footprint starts
  int width = 1, height = 1;       // in cells
  bool locked = false;             // has to be opened before it can be used
  bool canEdit = false;            // the player may move it
  std::vector<int> settleSurface;  // the kinds of ground that it can stand on
  int MaterialIndex = 0;           // which of its pictures a plot shows
  int areaLevel = 0;               // of a plot
  Vec3 center;                     // from its place to the middle of it, where its signs float

  Row<BuildingBaseData> row() const { return BuildingBaseData::getItemData(buildingType); }
  SpriteRenderer& picture() const;
  bool covers(int x, int y) const;
  bool isPlot() const { return buildingType == BuildingType::weijiesuodikuai; }
  bool isField() const { return buildingType == BuildingType::gengdi; }

  void setBuildingType(int type);
  void checkTag();  // the guide finds buildings by their tags
  bool NeedFixed();
  bool CheckBuildingLevel();  // the player's level allows the first one of this type

  // --- What the server tells of it ---
  enum State : int { Broken = -1, Idle = 0, Working = 1, Removed = 2 };
  int state = Idle;
  int64_t startTime = 0, endTime = 0, buildtime = 0;  // of its work, in server seconds
  int ModelLevel = 1, ModelNum = 1, modelTheme = 0;
  int canUseHelpNum = -1;  // helps that visitors can still give; -1 in the own town
  std::shared_ptr<const BuildingHusbandryRes> husbandryRes;
  std::shared_ptr<const BuildingFactoryRes> factoryData;

  int GetState() const { return state; }
  void setState(int state, const BuildingState* buildingState, bool init);
  void updateState();  // shows it as its state and the time say
  void updateModel(int level, int theme, bool islevelUp);
  void SetBeHelp(int number);

  // --- Fences join their neighbours; in buildingFence.cpp ---
  bool IsFence = false;
  int fenceModel = -1;  // which of 16 shapes
  Neighbours fenceList{};
  void updateFenceModel(Neighbours neighbours, bool edit);
  void updateFenceModel(int index, bool val, bool edit);

  // --- Under the player's finger; in buildingTouch.cpp ---
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void setSelectState(bool selected);
  void setSortOrder(bool isEdit);

  static void members(Class&);

 private:
  void showSite();
  void showNormalPicture();
  void tapped();
  void openWindow();

  bool touchFlag = false;  // a press is under way
  double moveTime = 0;     // since when
};
