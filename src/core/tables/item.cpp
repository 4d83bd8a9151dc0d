/*
 * Files items, random groups and the items that pay for time, and works out which of the latter
 * fit a request. Both list lookups go through one search, whose answers are kept by module,
 * building and function. Filing another such row drops all kept answers, so the next request
 * searches the table anew.
 */
#include "core/tables/item.h"

#include <algorithm>
#include <map>
#include <optional>
#include <tuple>

#include "core/parse.h"

FILED_BY(TimeAccelerateJsonData, id)

ROW_MEMBERS(ItemJsonData, scoreDataDic, getItemData)
ROW_MEMBERS(ItemTimeRepayJsonData, getItemData, getItemDataByModule, getItemDataByFunc, getNeedNum)
ROW_MEMBERS(itemRandomJsonData, GroupDataDic, GroupListDic, getItemData, getGroupDataList)

LOOKED_UP_BY(ItemJsonData, int)
LOOKED_UP_BY(ItemTimeRepayJsonData, int)

namespace {

const int marketScore = 15;  // F_type

bool isFor(const ItemTimeRepayJsonData& row, int building) {
  // A row without a list fits every building, and building 0 fits every row. Whole pieces are
  // compared, so 5 is found in "5,7" but not in "15,7".
  if (row.building_id.empty() || building == 0) return true;
  const auto buildings = split(row.building_id, ',');
  return std::ranges::count(buildings, std::to_string(building)) > 0;
}

// None stands for any. The answers are kept, because labels ask on and on.
using Asked = std::tuple<std::optional<int>, int, std::optional<int>>;
std::map<Asked, ItemTimeRepayJsonData::List> asked;

const ItemTimeRepayJsonData::List& repaying(std::optional<int> module, int building,
                                            std::optional<int> function) {
  // The entry is made before the search, so an answer without rows is kept too and not searched
  // for again.
  const auto [kept, isNew] = asked.try_emplace({module, building, function});
  if (!isNew) return kept->second;
  // For a missing module or function the row's own value is put in, which makes that comparison
  // true.
  for (const auto& [id, row] : ItemTimeRepayJsonData::dataDic)
    if (row->module_type == module.value_or(row->module_type) &&
        row->fun_type == function.value_or(row->fun_type) && isFor(*row, building))
      kept->second.push_back(row);
  return kept->second;
}

std::optional<int> unlessZero(int number) {
  return number ? std::optional(number) : std::nullopt;
}

}  // namespace

void ItemJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  if (F_type == marketScore) scoreDataDic[id] = self();
}

void itemRandomJsonData::init() {
  HOTFIX(this);
  // Insert does not overwrite, so the group keeps the name from its first row.
  dataDic.insert({F_group, F_group_name});
  addOnce(GroupDataDic[F_group], F_item);
  addOnce(GroupListDic[F_group], self());
}

BaseFormData::Text itemRandomJsonData::getItemData(int id) {
  HOTFIX_VALUE(id);
  return lookUp(dataDic, id);
}

std::vector<Row<itemRandomJsonData>> itemRandomJsonData::getGroupDataList(int group) {
  HOTFIX_VALUE(group);
  return lookUp(GroupListDic, group);
}

void ItemTimeRepayJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  // The new row may belong in any kept answer, and a changed one may no longer fit.
  asked.clear();
}

ItemTimeRepayJsonData::List ItemTimeRepayJsonData::getItemDataByModule(int moduleid, int buildingtype,
                                                                       int funcType) {
  HOTFIX_VALUE(moduleid, buildingtype, funcType);
  // Only the function and the building may be 0 for any; module 0 is matched as it stands.
  return repaying(moduleid, buildingtype, unlessZero(funcType));
}

ItemTimeRepayJsonData::List ItemTimeRepayJsonData::getItemDataByFunc(int funcType, int buildingtype,
                                                                     int moduleType) {
  HOTFIX_VALUE(funcType, buildingtype, moduleType);
  return repaying(unlessZero(moduleType), buildingtype, funcType);
}

int ItemTimeRepayJsonData::getNeedNum(int64_t time) const {
  HOTFIX_VALUE(this, time);
  if (time_ratio < 1) return 1;
  // Rounds up: with a ratio of 60, a time of 120 takes 2 items and 121 takes 3. The test above
  // also keeps a ratio of 0 out of the division.
  return int(time / time_ratio + (time % time_ratio > 0));
}
