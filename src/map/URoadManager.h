#pragma once

#include "engine/text.h"
#include "map/UMap.h"
#include "map/UTileRoad.h"
#include "map/brush.h"
#include "map/layers.h"

namespace Tarn {

// The roads of the town: those that the designers laid, and what the player has changed since. The player's
// brush is in URoadManager.editing.cpp.
class URoadManager : public Component {
 public:
  using Tiles = UTileRoad::Tiles;
  using MapRoad = MapRoadInfo::MapRoad;

  static Ref<URoadManager> instance;
  static Ref<URoadManager> Instance();
  inline static Signal<> enterRoadEditModeEvent, exitRoadEditModeEvent;
  inline static bool protectFlag = false;  // the edit has begun with the touch that is still going on
  enum Action { deleteFlag = 0, addFlag = 1 };

  Bound<UMap> map;
  Bound<SceneObject> roadTile;  // the template of a tile
  Ref<SceneObject> panel;       // the brush's buttons: confirm, cancel and take away
  Ref<Text> tip;                // over them
  int drawType = 0;             // what the player lays
  bool isRoadAddMode = false, isRoadEreaseMode = false;
  bool isLegalToAdd = false, isLegalToErease = false;  // what the cell last touched allows
  bool initover = false;

  const Tiles& RoadTileMatrix() const { return roadTileMatrix; }
  bool IsOccupying() const {
    return (isRoadEreaseMode && isLegalToErease) || (isRoadAddMode && isLegalToAdd);
  }

  void startInit(bool update);
  void checkInit();  // takes in what the server has told
  void loadMapRoadData();
  void saveMapRoadInfo(std::vector<MapRoad> list);
  Ref<UTileRoad> createRoadAt(Cell cell, int type);             // lies there for good
  Ref<UTileRoad> SpawnNewTempRoadTile(int coordX, int coordZ);  // a preview of drawType
  void WriteExcel(std::string excelName, std::string sheetName);
  static void Clear();

  // --- The brush ---
  void SwitchDrawType(int type);
  void StartRoadEdit(bool add);
  void startEraseRoad();
  void ConfirmRoadOperation();
  void CancelRoadOperation();
  void OnDrag(const TouchPlus& touch);
  void OnTouchEnd(const TouchPlus& touch);
  bool isInBuildArea(Cell cell);
  bool IsCoordLegalToDraw(Cell cell);
  bool IsCoordLegalToErease(Cell cell);
  bool DoesCoordContainsRoad(Cell cell);
  bool IsCoordConnectToTempEnd(Cell cell);          // whether the path goes on from there
  static bool GetTopoConnectivity(Cell a, Cell b);  // whether cells lie side by side
  void DrawAtScreenPosition(Vec2 position);
  void TryAddRoadAt(Cell cell);
  void TryMoveTempEndTileTo(Cell cell);
  void TryMarkRoadToErease(Cell cell);

  // Roads change their shapes with their neighbours.
  void UpdateTileDisplayByCoord(Cell cell);
  void UpdateTileDisplayWithTempMatrixAroundCoord(Cell cell);
  void UpdateTileDisplayWithoutTempMatrix(Cell cell);
  static std::array<Ref<UTileRoad>, 4> RetrieveFourNeighbours(const Tiles& grid, int x, int z);
  static Ref<UTileRoad> TryGetTileInMatrix(const Tiles& grid, Cell cell);

  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Routine CreateRoadTiles(Ref<UMap> map, bool update);
  void clearTiles();
  Ref<UTileRoad> make(Cell cell, int type);
  void take(Cell cell, int way);
  void remove(Cell cell);
  void dropPreview(Cell cell);

  void lengthen(Cell cell, bool atEnd);
  void showEnds();
  void dropPath();
  bool SendRoadAlterMessage(Action action);
  static void OnEnterRoadEditMode();
  static void OnExitRoadEditMode();
  void endEdit();

  Brush brush;
  Tiles roadTileMatrix, tempRoadTileMatrix;                              // placed roads, and previews
  std::vector<Ref<UTileRoad>> tempRoadTileList, tempRemoveRoadTileList;  // the path being drawn; marked roads
  std::vector<MapRoad> mapRoadList;  // the designers' roads that still lie
  Ref<SceneObject> road;             // holds the tiles
  Routine building;
  int town = -1;          // whose roads these are
  bool reported = false;  // that it stands
};

}  // namespace Tarn
