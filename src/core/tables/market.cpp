/*
 * Files the market's floor levels and its furniture, and reads what each costs. Furniture is also
 * gathered by group, in a list that stays sorted by unlock level while rows arrive in any order.
 */
#include "core/tables/market.h"

#include <algorithm>

ROW_MEMBERS(MarketSceneJsonData, costDic, levelDataDic, getItemData, getLevelItemData)
ROW_MEMBERS(FurnitureJsonData, costDic, groupData, groupList, counterList, getItemData, getItemList)

LOOKED_UP_BY(MarketSceneJsonData, int)
LOOKED_UP_BY(FurnitureJsonData, int)

namespace {

const int counter = 2;  // container_group_type

}  // namespace

void MarketSceneJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  levelDataDic[scene_lv] = self();
  readStrictCost(up_consume, costDic);
}

Row<MarketSceneJsonData> MarketSceneJsonData::getLevelItemData(int level) {
  HOTFIX_VALUE(level);
  return lookUp(levelDataDic, level);
}

void FurnitureJsonData::init() {
  HOTFIX(this);
  const bool isNew = file(id);
  addOnce(groupList, container_group);
  if (container_group_type == counter) addOnce(counterList, container_group);
  readStrictCost(container_unlock_consume, costDic);

  auto& group = groupData[container_group];
  // A row filed again must leave its old place first: otherwise it would be listed twice, and a
  // changed level would upset the order that the search below relies on.
  if (!isNew) std::erase(group, self());
  // The place is after rows of the same level: a row of level 2 goes into 1, 2, 3 right before the
  // 3.
  const auto place = std::ranges::upper_bound(group, container_unlock_lv, {},
                                              [](const auto& row) { return row->container_unlock_lv; });
  group.insert(place, self());
}

std::vector<Row<FurnitureJsonData>> FurnitureJsonData::getItemList(int id) {
  HOTFIX_VALUE(id);
  return lookUp(groupData, id);
}
