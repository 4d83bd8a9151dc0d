#pragma once

#include <optional>

#include "core/orderedMap.h"
#include "map/UMap.h"
#include "map/UTerrainTile.h"
#include "map/brush.h"
#include "map/layers.h"

namespace Tarn {

// The ground of the town: what each corner of the grid is made of, and the tiles that show it. It is the
// first layer to be built; pavement, roads and buildings follow. The player's brush is in
// UTerrainManager.editing.cpp.
class UTerrainManager : public Component {
 public:
  using MapBase = MapBaseInfo::MapBase;

  static Ref<UTerrainManager> instance;
  inline static OrderedMap<int, int> supplySurface;  // kind of ground to what can stand on it
  inline static Signal<> enterTerrainEditModeEvent, exitTerrainEditModeEvent;
  inline static bool invisibleMode = false;  // the designers paint corners that show nothing
  inline static bool protectFlag = false;    // the edit has begun with the touch that is still going on

  Bound<UMap> map;
  Bound<SceneObject> terrainTile;              // the template of a tile
  Ref<SceneObject> tapEffect, waterTapEffect;  // what is seen where the ground is tapped
  Ref<SceneObject> panel;                      // the brush's buttons: confirm and cancel
  int drawType = 0;  // what is painted, and what corners are that the designers left out
  bool isTerrainEditMode = false;
  bool initover = false;
  int changes = 0;  // counts on when the ground looks different somewhere

  const Grid<MapBase>& getMapdata() const { return mapBaseData; }
  const Grid<Ref<UTerrainTile>>& TerrainTiles() const { return terrainTiles; }

  // Where a corner lies in the world, or, with fractions, someone on the way between cells.
  Vec2 calMapPos(int x, int y);
  Vec2 calMapPos(float x, float y);
  // Whether something that needs one of these surfaces may stand on a corner; without a list any will do.
  bool getBuildable(Vec2 pos, std::optional<std::vector<int>> surfaces, int width, int height);
  bool isWalterPostion(int x, int y);

  void startInit();      // for the first time
  void updateTerrain();  // after a reconnection, or for another town
  void checkInit();      // takes in what the server has told
  void brushMap(Vec2 pos, int type, bool invisible, int randomSpriteId, bool locked, bool modify, bool init);
  static void Clear();

  // --- The brush ---
  void SwitchDrawType(int type);
  void StartTerrainEditMode();
  void ConfirmOperation();
  void CancelOperation();
  void OnTap(const TouchPlus& touch);
  void OnDrag(const TouchPlus& touch);
  void OnTapEffect(const TouchPlus& touch);
  // Whether a building keeps the brush off: any building does so from water, others only while locked.
  bool isInUnlockBuilding(Cell corner);

  // --- The designers' tools ---
  void setVisibleMode(bool flag);  // of the corners that are painted from now on: invisible or not
  void changeMapVisibility(Vec2 pos, bool visible);
  void clearTile(int x, int z);
  void saveMapBaseInfo();
  void WriteExcel(std::string excelName, std::string sheetName);

  void created() override;
  void started() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  Routine CreateTerrainTiles(Ref<UMap> map, bool update);
  void fillCorners(const MapBaseInfo* designed);
  Ref<UTerrainTile> initTile(Cell cell);

  // A corner belongs to four tiles. Where each of them lies from it, and which of the tile's corners it is.
  struct Touching {
    Cell way;
    int index;
  };
  static constexpr Touching tilesOfCorner[] = {{{0, 0}, 1}, {{0, 1}, 2}, {{1, 1}, 3}, {{1, 0}, 0}};

  void drawUnder(const TouchPlus& touch);
  void paint(Cell corner);
  void show(const MapBase& stroke);
  bool mayPaint(Cell corner);
  void endEdit();
  bool SendTerrainAlterMessage();

  Brush brush;
  std::vector<MapBase> modifiedMapList;  // the strokes of the edit, in their order
  Cell lastDrawCheckPos{-1, -1};         // the corner painted last
  Ref<SceneObject> terrain;              // holds the tiles
  Grid<MapBase> mapBaseData;
  Grid<Ref<UTerrainTile>> terrainTiles;
  Routine building;
  int town = -1;          // whose ground this is
  bool reported = false;  // that it stands
};

}  // namespace Tarn
