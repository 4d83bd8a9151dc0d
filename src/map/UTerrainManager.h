#pragma once

#include <optional>

#include "core/orderedMap.h"
#include "map/UMap.h"
#include "map/UTerrainTile.h"
#include "map/layers.h"

namespace Tarn {

// The ground of the town: what each corner of the grid is made of, and the tiles that show it. It is the
// first layer to be built; pavement, roads and buildings follow.
class UTerrainManager : public Component {
 public:
  using MapBase = MapBaseInfo::MapBase;

  static Ref<UTerrainManager> instance;
  inline static OrderedMap<int, int> supplySurface;  // kind of ground to what can stand on it
  inline static Signal<> enterTerrainEditModeEvent, exitTerrainEditModeEvent;
  inline static bool invisibleMode = false;  // the designers paint corners that show nothing

  Bound<UMap> map;
  Bound<SceneObject> terrainTile;  // the template of a tile
  int drawType = 0;                // what is painted, and what corners are that the designers left out
  bool isTerrainEditMode = false;
  bool initover = false;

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
  void saveMapBaseInfo();  // the designers' export
  static void Clear();

  void created() override;
  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Routine CreateTerrainTiles(Ref<UMap> map, bool update);
  void fillCorners(const MapBaseInfo* designed);
  Ref<UTerrainTile> initTile(Cell cell);

  Ref<SceneObject> terrain;  // holds the tiles
  Grid<MapBase> mapBaseData;
  Grid<Ref<UTerrainTile>> terrainTiles;
  Routine building;
  int town = -1;          // whose ground this is
  bool reported = false;  // that it stands
};

}  // namespace Tarn
