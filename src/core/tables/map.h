#pragma once

#include "core/table.h"

// Areas of the map that open with the player's level.
struct BlockareaJsonData : TableRow<BlockareaJsonData> {
  COLUMNS(int id, int level, int x, int y, int sizeX, int sizeY)

  void init() override;
  static Row<BlockareaJsonData> getItemData(int id);
  static void members(Class&);
};

// Terrain, and the kind of surface it offers.
struct TileJsonData : TableRow<TileJsonData> {
  COLUMNS(int id, int F_tile_type, Text F_name, int F_supply_scene_type, Text F_icon)

  void init() override;
  static Row<TileJsonData> getItemData(int id);
  static void members(Class&);
};

// Roads and pavements. F_apply_scene_type lists the surfaces they may lie on, with commas.
struct SceneWayJsonData : TableRow<SceneWayJsonData> {
  COLUMNS(int id, int road_type, Text F_name, Text F_icon, int F_supply_scene_type, Text F_apply_scene_type)

  void init() override;
  static Row<SceneWayJsonData> getItemData(int id);
  static void members(Class&);
};

// The build menu.
struct MenuIconJsonData : TableRow<MenuIconJsonData> {
  // menu_type: 1 terrain, 2 roads, 3 pavement, 4 and 5 buildings. building_type names the thing that the
  // entry builds, such as "building_base_12". Entries with F_edit are left out of the lists.
  COLUMNS(int id, Text name, int menu_type, Text menu_name, Text menu_icon, int kind_type, int sort_type,
          Text icon, int level, Text building_type, int F_edit, int F_dismantle, int red_dot)

  inline static OrderedMap<std::string, int> buildingDeletable;  // building_type to F_dismantle
  inline static OrderedMap<int, OrderedMap<std::string, Row<MenuIconJsonData>>>
      menuTypeDic;  // by building_type

  void init() override;
  static Row<MenuIconJsonData> getItemData(int id);
  static Row<MenuIconJsonData> getMenuData(int menuType, int buildingType);
  static void members(Class&);
};

// Texts and pictures of the information pages.
struct TravelJsonData : TableRow<TravelJsonData> {
  COLUMNS(int id, Text F_key, Text F_text, Text F_model_picture, Text F_title_picture, Text F_link,
          Text F_ui_picture, Text F_ui_keyword)

  void init() override;
  static Row<TravelJsonData> getItemData(int id);
  static void members(Class&);
};
