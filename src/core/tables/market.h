#pragma once

#include "core/cost.h"
#include "core/table.h"

// The levels of the market's floor.
struct MarketSceneJsonData : TableRow<MarketSceneJsonData> {
  COLUMNS(int id, int scene_lv, int scene_originate_x, int scene_originate_y, int scene_end_x,
          int scene_end_y, Text floor_name, int construct_container_num, int unlock_lv, Text lock_region,
          Text up_consume)

  ItemCounts costDic;

  inline static OrderedMap<int, Row<MarketSceneJsonData>> levelDataDic;  // by scene_lv

  void init() override;
  static Row<MarketSceneJsonData> getItemData(int id);
  static Row<MarketSceneJsonData> getLevelItemData(int level);
  static void members(Class&);
};

// The market's furniture. A group is one piece in its levels.
struct FurnitureJsonData : TableRow<FurnitureJsonData> {
  COLUMNS(int id, int container_group, Text container_group_name, Text container_state_empty,
          Text container_state_full, Text container_icon, int container_size_x, int container_size_y,
          int container_unlock_lv, Text container_unlock_consume, int coordinate_x, int coordinate_y,
          int initial, int capacity, int container_group_type, int move)

  ItemCounts costDic;

  inline static OrderedMap<int, std::vector<Row<FurnitureJsonData>>> groupData;  // the lowest level first
  inline static std::vector<int> groupList;
  inline static std::vector<int> counterList;  // the groups of type 2

  void init() override;
  static Row<FurnitureJsonData> getItemData(int id);
  static std::vector<Row<FurnitureJsonData>> getItemList(int id);  // of a group
  static void members(Class&);
};
