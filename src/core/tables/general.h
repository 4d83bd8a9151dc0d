#pragma once

#include "core/table.h"

// The texts that the player is shown by number.
struct TipJsonData : TableRow<TipJsonData> {
  // F_explain tells more about an error code.
  COLUMNS(int id, Text f_key, Text F_des, int client_display, Text F_explain, int f_module_id)

  inline static OrderedMap<int, Row<TipJsonData>> MasterDic;  // of which a window shows one at random

  void init() override;
  static Row<TipJsonData> getItemData(int id);
  static void members(Class&);
};

// Single values, by number or by name.
struct ConfigJsonData : TableRow<ConfigJsonData> {
  COLUMNS(int id, Text f_key, Text f_des, Text f_option)

  inline static OrderedMap<std::string, Row<ConfigJsonData>> dataKeyDic;
  inline static OrderedMap<int, Vec2> guideBuildingDic;  // building type to its place while the guide runs

  void init() override;
  static Row<ConfigJsonData> getItemData(int id);
  static Row<ConfigJsonData> getItemData(const std::string& key);
  static void members(Class&);

 private:
  void placeGuideBuilding(bool isNew);
};

// The price of refreshing something for the first time, the second, ...
struct RefreshNumJsonData : TableRow<RefreshNumJsonData> {
  COLUMNS(int id, int F_type, int F_num, int F_vip, Text F_des, Text F_cost, int F_option)

  int costUnit = 0;  // the item
  int costNum = 0;

  inline static OrderedMap<std::string, Row<RefreshNumJsonData>> dataSDic;

  int CostUnit() const { return costUnit; }
  int CostNum() const { return costNum; }

  void init() override;
  static Row<RefreshNumJsonData> getItemData(int typeId);              // the last row of the type
  static Row<RefreshNumJsonData> getItemData(const std::string& key);  // type and number, "2_1"
  static void members(Class&);
};

// The experience that each of the player's levels takes.
struct LevelJsonData : TableRow<LevelJsonData, int, int> {
  COLUMNS(int F_lv, int F_exp)

  void init() override;
  static int getItemData(int lv);
  static void members(Class&);
};

// Parts of which random names are made.
struct NameJsonData : TableRow<NameJsonData> {
  COLUMNS(int id, Text FirstName, Text SecondName)

  void init() override;
  static Row<NameJsonData> getItemData(int id);
  static void members(Class&);
};

// The heads that a player can choose.
struct DefaultHeadJsonData : TableRow<DefaultHeadJsonData> {
  COLUMNS(int id, Text F_url, Text F_name)

  void init() override;
  static Row<DefaultHeadJsonData> getItemData(int id);
  static void members(Class&);
};

// The files of the sound effects.
struct SoundEffectJsonData : TableRow<SoundEffectJsonData> {
  COLUMNS(int id, Text f_effect)

  inline static auto& soundDic = dataDic;

  void init() override;
  static Row<SoundEffectJsonData> getItemData(int id);
  static void members(Class&);
};
