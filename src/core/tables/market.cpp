#include "core/tables/market.h"

#include <algorithm>

ROW_MEMBERS(MarketSceneJsonData, costDic, levelDataDic, getItemData, getLevelItemData)
ROW_MEMBERS(FurnitureJsonData, costDic, groupData, groupList, counterList, getItemData, getItemList)

namespace {

const int counter = 2;  // container_group_type

void addOnce(std::vector<int>& list, int number) {
  if (std::ranges::count(list, number) == 0) list.push_back(number);
}

}  // namespace

void MarketSceneJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  levelDataDic[scene_lv] = self();
  readStrictCost(up_consume, costDic);
}

Row<MarketSceneJsonData> MarketSceneJsonData::getItemData(int id) {
  HOTFIX_VALUE(id);
  return lookUp(dataDic, id);
}

Row<MarketSceneJsonData> MarketSceneJsonData::getLevelItemData(int level) {
  HOTFIX_VALUE(level);
  return lookUp(levelDataDic, level);
}

void FurnitureJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  addOnce(groupList, container_group);
  if (container_group_type == counter) addOnce(counterList, container_group);
  readStrictCost(container_unlock_consume, costDic);

  auto& group = groupData[container_group];
  const auto place = std::ranges::upper_bound(group, container_unlock_lv, {},
                                              [](const auto& row) { return row->container_unlock_lv; });
  group.insert(place, self());
}

Row<FurnitureJsonData> FurnitureJsonData::getItemData(int id) {
  HOTFIX_VALUE(id);
  return lookUp(dataDic, id);
}

std::vector<Row<FurnitureJsonData>> FurnitureJsonData::getItemList(int id) {
  HOTFIX_VALUE(id);
  return lookUp(groupData, id);
}
