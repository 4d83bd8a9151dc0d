/*
 * Files the map tables by id, and the build menu also by menu and by the name of the thing built.
 */
#include "core/tables/map.h"

FILED_BY(BlockareaJsonData, id)
FILED_BY(TileJsonData, id)
FILED_BY(SceneWayJsonData, id)
FILED_BY(TravelJsonData, id)

ROW_MEMBERS(MenuIconJsonData, buildingDeletable, menuTypeDic, getItemData, getMenuData)

LOOKED_UP_BY(MenuIconJsonData, int)

void MenuIconJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  const std::string& thing = building_type.given();
  // The first entry that names a thing decides whether it can be dismantled; later ones leave that
  // value alone.
  if (!thing.empty()) buildingDeletable.insert({thing, F_dismantle});
  const auto [place, first] = menuTypeDic[menu_type].insert({thing, self()});
  if (!first && place->second != self())
    throw std::invalid_argument("menu " + std::to_string(menu_type) + " offers \"" + thing + "\" twice");
}

Row<MenuIconJsonData> MenuIconJsonData::getMenuData(int menuType, int buildingType) {
  HOTFIX_VALUE(menuType, buildingType);
  static const OrderedMap<int, std::string> prefixes{
      {1, "tile"}, {2, "scene_way"}, {3, "scene_brick"}, {4, "building_base"}, {5, "building_base"}};
  const auto* menu = menuTypeDic.get(menuType);
  // Menu 4 and building 12 look up "building_base_12" in menu 4 alone, though menu 5 uses the same
  // prefix. A menu without entries gives null.
  return menu ? lookUp(*menu, lookUp(prefixes, menuType) + "_" + std::to_string(buildingType)) : nullptr;
}
