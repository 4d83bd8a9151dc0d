#pragma once

#include "core/cost.h"
#include "core/table.h"

// The kinds of buildings.
struct BuildingBaseData : TableRow<BuildingBaseData> {
  COLUMNS(int id, Text F_name, int F_numder, int F_move, int F_code_type, Text F_apply_scene_type,
          Text F_spine_animation, int F_size_x, int F_size_y, Text F_unlocked_prefab, Text F_prefab,
          Text icon, int f_express_building, int F_can_choose, int F_fence, int theme, int activity_id)

  std::vector<Text> actions;  // three names of animations, some may be absent

  const std::vector<Text>& Actions() const { return actions; }

  void init() override;
  static Row<BuildingBaseData> getItemData(int id);
  static void members(Class&);
};

// What a building, a row of t_building_unlock, holds at each level, and what the next one costs and needs.
struct BuildingLevelJsonData : TableRow<BuildingLevelJsonData, std::string> {
  COLUMNS(int id, int F_building_id, int F_lv, int F_player_lv, int F_capacity, Text F_upgrade_cost,
          int F_exp)

  inline static OrderedMap<std::string, int> MaxlevelDataDic;  // "F_count_10101" to the top level's capacity

  void init() override;
  static Row<BuildingLevelJsonData> getItemData(const std::string& str);  // that row and the level, "10101_3"
  static int getMaxLevelData(const std::string& str);
  static void members(Class&);
};

// From which level on the player may have one more copy of a building, and what it costs.
struct BuildingUnlockJsonData : TableRow<BuildingUnlockJsonData, std::string> {
  COLUMNS(int id, int F_building_id, int F_unlock_num, int f_level, int F_blockarea_level, int F_build_time,
          Text F_build_start_cost, Text F_build_finish_cost, int F_exp)

  ItemCounts buildStartCostDic;
  ItemCounts buildFinishCostDic;

  inline static OrderedMap<std::string, int>
      buildingUnlockLevelDic;  // building and level, to the most copies
  inline static OrderedMap<std::string, std::vector<int>> buildingUnlockNumDic;  // building to its copies
  inline static OrderedMap<int, OrderedMap<int, int>>
      UnLockLevelBuildingDic;  // level, building: how many more

  void init() override;
  static Row<BuildingUnlockJsonData> getItemData(const std::string& str);  // building and copy, "12_3"
  // The last copy with a row of its own, counted from this one back, while there are further ones.
  static int numberUpTo(int building, int copy);
  static void members(Class&);
};

// What speeds buildings up or makes them yield more.
struct BuffJsonData : TableRow<BuffJsonData> {
  COLUMNS(int id, int target_type, Text target_option, int buff_type, Text buff_option, Text name, Text des,
          Text icon)

  std::vector<int> buildingList;  // of target_option, "101:102"

  const std::vector<int>& BuildingList() const { return buildingList; }

  void init() override;
  static Row<BuffJsonData> getItemData(int id);
  static void members(Class&);
};
