/*
 * Files building rows and gathers side tables from them: top-level capacities, unlock numbers and
 * the buildings a buff applies to. As init() may run again on a changed row, steps that add up run
 * only when file() reports a new row, and the others simply overwrite.
 */
#include "core/tables/building.h"

#include "core/parse.h"

ROW_MEMBERS(BuildingBaseData, Actions, getItemData)
ROW_MEMBERS(BuildingLevelJsonData, MaxlevelDataDic, getItemData, getMaxLevelData)
ROW_MEMBERS(BuildingUnlockJsonData, buildStartCostDic, buildFinishCostDic, buildingUnlockLevelDic,
            buildingUnlockNumDic, UnLockLevelBuildingDic, getItemData)
ROW_MEMBERS(BuffJsonData, BuildingList, getItemData)

LOOKED_UP_BY(BuildingBaseData, int)
LOOKED_UP_BY(BuildingLevelJsonData, const std::string&)
LOOKED_UP_BY(BuildingUnlockJsonData, const std::string&)
LOOKED_UP_BY(BuffJsonData, int)

void BuildingBaseData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  actions = threeNames(F_spine_animation);
}

void BuildingLevelJsonData::init() {
  HOTFIX(this);
  const bool isNew = file(tableKey(F_building_id, F_lv));
  // An empty upgrade cost marks the top level; an absent one throws.
  if (!F_upgrade_cost.given().empty()) return;
  const auto [most, first] = MaxlevelDataDic.insert({"F_count_" + std::to_string(F_building_id), F_capacity});
  // A new row that finds an entry is a second top level. A row initialised again finds its own and
  // goes on to renew the capacity.
  if (isNew && !first)
    throw std::invalid_argument("building " + std::to_string(F_building_id) + " has two top levels");
  most->second = F_capacity;
}

int BuildingLevelJsonData::getMaxLevelData(const std::string& str) {
  HOTFIX_VALUE(str);
  return lookUp(MaxlevelDataDic, str);
}

void BuildingUnlockJsonData::init() {
  HOTFIX(this);
  const bool isNew = file(tableKey(F_building_id, F_unlock_num));
  readStrictCost(F_build_start_cost, buildStartCostDic);
  readStrictCost(F_build_finish_cost, buildFinishCostDic);
  // Costs are read anew each time, but a second pass below would list and count this copy twice.
  if (!isNew) return;

  // If copies 3 and 4 both unlock at level 10, the entry for that level ends at 4, in whichever
  // order they come.
  int& most = buildingUnlockLevelDic.insert({tableKey(F_building_id, f_level), F_unlock_num}).first->second;
  most = std::max(most, F_unlock_num);
  buildingUnlockNumDic[std::to_string(F_building_id)].push_back(F_unlock_num);
  ++UnLockLevelBuildingDic[f_level][F_building_id];
}

int BuildingUnlockJsonData::numberUpTo(int building, int copy) {
  // Sorting works on a copy, so the table keeps its order. With copies 1, 3 and 6, copy 4 gives 3;
  // 0 and 7 lie outside and come back unchanged.
  std::vector<int> copies = lookUp(buildingUnlockNumDic, std::to_string(building));
  std::ranges::sort(copies);
  const auto next = std::ranges::upper_bound(copies, copy);
  return next == copies.begin() || next == copies.end() ? copy : *std::prev(next);
}

void BuffJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  buildingList.clear();
  for (const std::string& piece : split(target_option, ':')) {
    const auto building = wholeNumber(piece);
    // The first piece that is no number ends the list: "101:102:x:103" keeps 101 and 102.
    if (!building) return;
    buildingList.push_back(*building);
  }
}
