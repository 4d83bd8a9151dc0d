/*
 * Files the rows of several general tables in static maps and answers lookups from them. Each init
 * puts its row under the keys that the lookups use, so rows must be filed before anyone asks for
 * them. Tips and configuration rows also go into narrower side maps, chosen by module or by
 * number.
 */
#include "core/tables/general.h"

#include "core/parse.h"

FILED_BY(NameJsonData, id)
FILED_BY(DefaultHeadJsonData, id)
ROW_MEMBERS(SoundEffectJsonData, soundDic, getItemData)
LOOKED_UP_BY(SoundEffectJsonData, int)
void SoundEffectJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
}

ROW_MEMBERS(TipJsonData, MasterDic, getItemData)
ROW_MEMBERS(ConfigJsonData, dataKeyDic, guideBuildingDic,
            (getItemData, Row<ConfigJsonData>(int), Row<ConfigJsonData>(const std::string&)))
ROW_MEMBERS(RefreshNumJsonData, CostUnit, CostNum, dataSDic,
            (getItemData, Row<RefreshNumJsonData>(int), Row<RefreshNumJsonData>(const std::string&)))
ROW_MEMBERS(LevelJsonData, getItemData)

LOOKED_UP_BY(TipJsonData, int)
LOOKED_UP_BY(ConfigJsonData, int)
LOOKED_UP_BY(RefreshNumJsonData, int)

void TipJsonData::init() {
  HOTFIX(this);
  const int shownAtRandom = 16;
  dataDic[id] = self();
  if (f_module_id == shownAtRandom) MasterDic[id] = self();
}

void ConfigJsonData::init() {
  HOTFIX(this);
  // A row without a key can be found by number only. Of rows that share a key, the last one filed
  // stays.
  if (!f_key.absent()) dataKeyDic[f_key] = self();
  const bool isNew = file(id);
  if (id >= 400 && id <= 499) placeGuideBuilding(isNew);
}

// The option is "1001,3.5,-2": the building type and its place.
void ConfigJsonData::placeGuideBuilding(bool isNew) {
  const auto pieces = split(f_option.given(), ',');
  if (pieces.size() < 3) throw std::invalid_argument("\"" + f_option + "\" is no building with its place");
  const int building = needWholeNumber(pieces[0]);
  const Vec2 place{needDecimalNumber(pieces[1]), needDecimalNumber(pieces[2])};
  // Only a new row is refused here. One that is filed again meets its own building and may
  // overwrite the place.
  if (isNew && guideBuildingDic.contains(building))
    throw std::invalid_argument("building " + std::to_string(building) + " has a place in the guide already");
  guideBuildingDic[building] = place;
}

Row<ConfigJsonData> ConfigJsonData::getItemData(const std::string& key) {
  HOTFIX_VALUE(key);
  return lookUp(dataKeyDic, key);
}

void RefreshNumJsonData::init() {
  HOTFIX(this);
  dataDic[F_type] = self();
  dataSDic[tableKey(F_type, F_num)] = self();
  // The last readable piece wins: "1=100;2=50" leaves item 2 and count 50. A piece without exactly
  // two parts is skipped, but a part that is no whole number ends the reading and keeps what is
  // set by then.
  for (const std::string& piece : split(F_cost, ';')) {
    const auto parts = split(piece, '=');
    if (parts.size() != 2) continue;
    const auto item = wholeNumber(parts[0]);
    if (!item) return;
    costUnit = *item;
    const auto count = wholeNumber(parts[1]);
    if (!count) return;
    costNum = *count;
  }
}

Row<RefreshNumJsonData> RefreshNumJsonData::getItemData(const std::string& key) {
  HOTFIX_VALUE(key);
  return lookUp(dataSDic, key);
}

void LevelJsonData::init() {
  HOTFIX(this);
  // The table keeps the bare number, not the row.
  dataDic[F_lv] = F_exp;
}

int LevelJsonData::getItemData(int lv) {
  HOTFIX_VALUE(lv);
  return lookUp(dataDic, lv);
}
