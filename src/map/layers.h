#pragma once

#include <vector>

#include "map/cell.h"

// The designed town as it lies in the layer files. Each holder is the root of one file, and the members are
// known there by these names.

// base.bytes: the ground, one record for each corner, x by x.
struct MapBaseInfo {
  struct MapBase {
    int x = 0, y = 0;
    int type = 0;            // a TerrainTileType, or 0
    bool invisible = false;  // paints nothing
    bool locked = false;     // belongs to land that is not open yet
    int randomSpriteId = 0;  // 0 to 99: which variant a fully covered tile shows
    static void members(Class&);
  };
  std::vector<MapBase> mapBases;
  static void members(Class&);
};

// road.bytes
struct MapRoadInfo {
  struct MapRoad {
    int x = 0, y = 0;
    int drawType = 0;  // a row of t_scene_way
    static void members(Class&);
  };
  std::vector<MapRoad> mapRoads;
  static void members(Class&);
};

// pavement.bytes
struct MapPavementInfo {
  struct MapPavement {
    int x = 0, y = 0;
    int drawType = 0;  // a row of t_scene_way
    static void members(Class&);
  };
  std::vector<MapPavement> mapPavements;
  static void members(Class&);
};

// building.bytes
struct MapBuildingInfo {
  struct MapBuilding {
    int x = 0, y = 0;  // the cell where its footprint starts
    int type = 0;
    bool locked = false;
    int id = 0;
    int materialIndex = 0;  // which of its pictures it shows
    int areaLevel = 0;
    static void members(Class&);
  };
  std::vector<MapBuilding> mapBuildings;
  static void members(Class&);
};
