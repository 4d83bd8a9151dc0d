#pragma once

#include "core/table.h"

// Everything that can lie in the store.
struct ItemJsonData : TableRow<ItemJsonData> {
  // F_sell and value are one item and its count, "2=15".
  COLUMNS(int id, Text F_name, int F_type, Text F_group, int F_parameter, Text F_picture, Text F_describe,
          Text F_sell, int F_can_sell, int F_need_show, int F_level, Text F_spine, int quality,
          int occupation_warehouse, Text F_access_description, Text value)

  inline static OrderedMap<int, Row<ItemJsonData>> scoreDataDic;  // what counts as the market's score

  void init() override;
  static Row<ItemJsonData> getItemData(int id);
  static void members(Class&);
};

// Groups of items, one of which is given at random.
struct itemRandomJsonData : TableRow<itemRandomJsonData, int, BaseFormData::Text> {
  COLUMNS(int id, int F_group, Text F_group_name, int F_item, int f_num, int f_weight)

  inline static OrderedMap<int, std::vector<int>> GroupDataDic;  // group to its items, each once
  inline static OrderedMap<int, std::vector<Row<itemRandomJsonData>>> GroupListDic;

  void init() override;
  static Text getItemData(int id);  // the group's name
  static std::vector<Row<itemRandomJsonData>> getGroupDataList(int group);
  static void members(Class&);
};

// Items that pay for time: each covers time_ratio of it.
struct ItemTimeRepayJsonData : TableRow<ItemTimeRepayJsonData> {
  // building_id limits the row to some types of buildings, "5,7".
  COLUMNS(int id, int item_id, int fun_type, Text building_id, int module_type, int time_ratio)

  void init() override;
  static Row<ItemTimeRepayJsonData> getItemData(int id);

  using List = std::vector<Row<ItemTimeRepayJsonData>>;
  // The second and the third may be 0, for any.
  static List getItemDataByModule(int moduleid, int buildingtype, int funcType);
  static List getItemDataByFunc(int funcType, int buildingtype, int moduleType);

  int getNeedNum(int64_t time) const;  // how many items cover the time
  static void members(Class&);
};

// What time costs: F_ratio of it for F_item_num items.
struct TimeAccelerateJsonData : TableRow<TimeAccelerateJsonData> {
  COLUMNS(int id, int F_ratio, int F_item_type, int F_item_num)

  void init() override;
  static Row<TimeAccelerateJsonData> getItemData(int id);
  static void members(Class&);
};
