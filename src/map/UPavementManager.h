#pragma once

#include "core/orderedMap.h"
#include "engine/text.h"
#include "map/UMap.h"
#include "map/UTilePavement.h"
#include "map/brush.h"
#include "map/layers.h"

namespace Tarn {

// The floors of the town, between the ground and the roads: those that the designers laid, and what the
// player has changed since. The player's brush is in UPavementManager.editing.cpp.
class UPavementManager : public Component {
 public:
  using Tiles = Grid<Ref<UTilePavement>>;
  using MapPavement = MapPavementInfo::MapPavement;

  static Ref<UPavementManager> instance;
  static Ref<UPavementManager> Instance();
  // Way type, of pavement or road, to the surfaces that it may lie on.
  inline static OrderedMap<int, std::vector<int>> applySurface;
  inline static Signal<> enterPavementEditModeEvent, exitPavementEditModeEvent;
  inline static bool protectFlag = false;  // the edit has begun with the touch that is still going on
  enum Action { deleteFlag = 0, addFlag = 1 };

  Bound<UMap> map;
  Bound<SceneObject> pavementTile;  // the template of a tile
  Ref<SceneObject> panel;           // the brush's buttons: confirm, cancel and take away
  Ref<Text> tip;                    // over them
  int drawType = 0;                 // what the player lays
  bool isPavementAddMode = false, isPavementEreaseMode = false;
  bool isLegalToAdd = false, isLegalToErease = false;  // what the cell last touched allows
  bool initover = false;

  const Tiles& PavementMatrix() const { return pavementMatrix; }
  bool IsOccupying() const {
    return (isPavementAddMode && isLegalToAdd) || (isPavementEreaseMode && isLegalToErease);
  }
  static Sprite getSprite(int type);

  void startInit(bool update);
  void checkInit();  // takes in what the server has told
  void loadMapPavementData();
  void saveMapPavementInfo(std::vector<MapPavement> list);
  Ref<UTilePavement> SpawnNewTempPavementTile(int coordX, int coordZ);  // a preview of drawType
  void initApplySurface();
  static void Clear();

  // --- The brush ---
  void SwitchDrawType(int type);
  void StartPavementEdit(bool isAdd);
  void StartErasePavement();
  void ConfirmOperation();
  void CancelOperation();
  void OnDrawPavementAt(const TouchPlus& touch);
  bool isInBuildArea(Cell cell);
  bool IsCoordValidForPavementDrawing(Cell cell);
  bool IsCoordValidForPavementEreasing(Cell cell);
  bool TryDrawAt(Cell cell);
  void MarkTileForDelete(Cell cell);

  void created() override;
  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Routine CreatePavementTiles(bool update);
  void clearTiles();
  Ref<UTilePavement> make(Cell cell, int type);
  void place(Cell cell, int type);
  void take(Cell cell, int way);

  bool SendRoadAlterMessage(Action action);
  static void OnEnterPavementEditMode();
  static void OnExitPavementEditMode();
  void endEdit();
  void dropPreviews();
  void remove(Cell cell);

  Brush brush;
  Tiles pavementMatrix, tempPavementMatrix;              // placed pavement, and previews
  std::vector<Ref<UTilePavement>> tempPavementTileList;  // of the edit: previews, or marked pavement
  std::vector<MapPavement> mapPavementList;              // the designers' pavement that still lies
  Ref<SceneObject> pavement;                             // holds the tiles
  Routine building;
  int town = -1;          // whose pavement this is
  bool reported = false;  // that it stands
};

}  // namespace Tarn
