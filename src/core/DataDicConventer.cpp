/*
 * Turns the text of the table files into typed rows. The list comes first: it tells which files
 * there are and which tables each holds. Each file is then checked against it, and its listed
 * tables are kept as JSON in DataDicVariables. At last convertTableData() picks the row class by
 * the table's name, fills the columns and files the row. A broken list or file is thrown to the
 * caller with the file's name, while a bad row is logged and the others go on.
 */
#include "core/DataDicConventer.h"

#include <algorithm>
#include <unordered_map>

#include "core/DataDicVariables.h"
#include "core/OrlDebug.h"
#include "core/parse.h"
#include "core/tables/activity.h"
#include "core/tables/building.h"
#include "core/tables/general.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "core/tables/map.h"
#include "core/tables/market.h"
#include "core/tables/production.h"
#include "core/tables/shop.h"
#include "core/tables/task.h"

using nlohmann::json;

MEMBERS(DataDicConventer, void, convertListData, convertJsonData, convertTableData)

namespace {

// Each row class gets its own instance of this function, all with one signature, so that the map
// below can hold them as plain pointers.
template <class T>
void fileRow(const json& row) {
  DataDicConventer::convertData<T>(row)->init();
}

// All tables, and the classes of their rows. Others are ignored.
const std::unordered_map<std::string_view, void (*)(const json& row)> tables{
    {"t_activity", fileRow<ActivityJsonData>},
    {"t_activity_swap_shop", fileRow<ItemExchangeJsonData>},
    {"t_blockarea", fileRow<BlockareaJsonData>},
    {"t_buff", fileRow<BuffJsonData>},
    {"t_building_base", fileRow<BuildingBaseData>},
    {"t_building_level", fileRow<BuildingLevelJsonData>},
    {"t_building_unlock", fileRow<BuildingUnlockJsonData>},
    {"t_config", fileRow<ConfigJsonData>},
    {"t_default_head", fileRow<DefaultHeadJsonData>},
    {"t_exchange", fileRow<ExchangeJsonData>},
    {"t_fish_pole", fileRow<RodJsonData>},
    {"t_gift_pack", fileRow<GiftPckJsonData>},
    {"t_goods_exchange", fileRow<GoodsExchangeJsonData>},
    {"t_guide", fileRow<GuideJsonData>},
    {"t_guide_tag", fileRow<GuideTagJsonData>},
    {"t_hero_draw_config", fileRow<HeroDrawConfigJsonData>},
    {"t_hero_draw_info", fileRow<HeroDrawInfoJsonData>},
    {"t_hero_draw_preview", fileRow<HeroDrawPreviewJsonData>},
    {"t_hero_favor", fileRow<HeroFavorJsonData>},
    {"t_hero_item_exp", fileRow<HeroItemExpJsonData>},
    {"t_hero_relation_condition", fileRow<HeroRelationConditionJsonData>},
    {"t_hero_relation_main", fileRow<HeroRelationMainJsonData>},
    {"t_hero_star", fileRow<HeroStarJsonData>},
    {"t_item", fileRow<ItemJsonData>},
    {"t_item_random", fileRow<itemRandomJsonData>},
    {"t_item_time_repay", fileRow<ItemTimeRepayJsonData>},
    {"t_lv", fileRow<LevelJsonData>},
    {"t_market_container", fileRow<FurnitureJsonData>},
    {"t_market_scene", fileRow<MarketSceneJsonData>},
    {"t_menu_icon", fileRow<MenuIconJsonData>},
    {"t_monthly_card", fileRow<MonthlyCardJsonData>},
    {"t_name", fileRow<NameJsonData>},
    {"t_privilege_parameter", fileRow<PrivilegeParameterJsonData>},
    {"t_refresh_num", fileRow<RefreshNumJsonData>},
    {"t_scene_way", fileRow<SceneWayJsonData>},
    {"t_sgin_base_reward", fileRow<SignBaseRewardJsonData>},
    {"t_shop", fileRow<ShopJsonData>},
    {"t_skill_describe", fileRow<SkillDescribeJsonData>},
    {"t_smallgame_northeast_cauldron", fileRow<SmallGameNortheastCauldronJsonData>},
    {"t_sound_effect", fileRow<SoundEffectJsonData>},
    {"t_synthesis", fileRow<SynthesisJsonData>},
    {"t_task_base", fileRow<TaskBaseJsonData>},
    {"t_task_comp", fileRow<TaskCompJsonData>},
    {"t_tile", fileRow<TileJsonData>},
    {"t_time_accelerate", fileRow<TimeAccelerateJsonData>},
    {"t_tip", fileRow<TipJsonData>},
    {"t_travel", fileRow<TravelJsonData>},
};

// insert() leaves an existing key as it is and reports false, so a duplicate becomes an error
// instead of being dropped unseen.
template <class Map>
void addOnce(Map& map, const std::string& key, typename Map::mapped_type value) {
  if (!map.insert({key, std::move(value)}).second)
    throw std::invalid_argument("\"" + key + "\" is listed twice");
}

// The column that names a row in a log entry.
std::string keyOf(const json& row) {
  // The first column found wins: a row with both id and F_lv is named by its id. A row that is no
  // object counts as being without key.
  for (const char* column : {"id", "ID", "F_lv"})
    if (row.is_object() && row.contains(column)) return str(column, " ", row[column]);
  return "without key";
}

// Never returns, so the readers below can use their value right after the check.
[[noreturn]] void unreadable(const char* column, const json& value) {
  throw std::invalid_argument(str("column ", column, " can't be ", value));
}

// Wraps an error of any kind, from the JSON parser or from the checks here, into one type that
// names the file.
[[noreturn]] void wrong(const std::string& fileName, const std::exception& problem) {
  throw std::invalid_argument(fileName + ".json: " + problem.what());
}

// The column's value, or none when the row lacks it.
const json* valueIn(const json& row, const char* column) {
  // find() on anything but an object only reports the end; every column would then seem to be
  // lacking and a row of defaults would be filed.
  if (!row.is_object()) throw std::invalid_argument("a row must be an object");
  const auto found = row.find(column);
  // The pointer leads into the row itself and is good only as long as the row lives.
  return found == row.end() ? nullptr : &*found;
}

}  // namespace

// The try covers the whole body, so a syntax error, a missing key and a duplicate all reach the
// caller under the list's name. What was stored before the error stays, so DataDicVariables must
// be cleared before another attempt.
void DataDicConventer::convertListData(const std::string& text) try {
  HOTFIX(text);
  const json list = json::parse(text);
  DataDicVariables::dataItemNum = list.at("totalLength").get<int>();
  // Only the name is required, since at() throws without it; the other three fall back to the
  // defaults given here.
  for (const json& table : list.at("t_tablelist"))
    DataDicVariables::tableList.push_back(
        {table.at("t_name"), table.value("MD5", ""), table.value("version", 0), table.value("length", 0)});
  for (const json& file : list.at("t_filelist")) {
    const DataDicVariables::FileListAttr attributes{file.at("fileName"), file.at("tables")};
    DataDicVariables::fileList.push_back(attributes.fileName);
    addOnce(DataDicVariables::fileContainerList, attributes.fileName, attributes);
    // A table may belong to one file only; a second file that claims it ends the reading of the
    // list.
    for (const std::string& table : attributes.tables)
      addOnce(DataDicVariables::fileContainer, table, attributes.fileName);
  }
} catch (const std::exception& problem) {
  wrong("t_filelist", problem);
}

void DataDicConventer::convertJsonData(const std::string& text, const std::string& fileName) try {
  HOTFIX(text, fileName);
  const auto* file = DataDicVariables::fileContainerList.get(fileName);
  // A file that the list doesn't name is passed over without being parsed.
  if (!file) return;
  json read = json::parse(text);
  if (!read.is_array()) throw std::invalid_argument("it is no list of tables");
  for (json& table : read) {
    // A copy, because the table is moved away below while its name is still needed as the key.
    const std::string name = table.at("name");
    // If the list gives this file t_item and t_buff, and the file holds t_item and t_shop, only
    // t_item is kept.
    if (std::ranges::count(file->tables, name))
      addOnce(DataDicVariables::tableJsonDic, name, std::move(table));
  }
} catch (const std::exception& problem) {
  wrong(fileName, problem);
}

void DataDicConventer::convertTableData(const json& row, const std::string& tableName) {
  HOTFIX(row, tableName);
  const auto table = tables.find(tableName);
  if (table == tables.end()) return;
  // Caught for each row, so that one bad row doesn't cost the table its others. For id 12 of
  // t_item the entry gives the file, then "t_item, id 12: " and the problem.
  try {
    table->second(row);
  } catch (const std::exception& problem) {
    OrlDebug::LogException(
        std::runtime_error(str(lookUp(DataDicVariables::fileContainer, tableName), ".json, ", tableName, ", ",
                               keyOf(row), ": ", problem.what())));
  }
}

// Takes numbers and also numbers written as strings. A null or a boolean is neither and counts as
// unreadable.
void DataDicConventer::read(const json& row, const char* column, int& field) {
  const json* value = valueIn(row, column);
  if (!value) return;
  std::optional<int> number;
  if (value->is_string())
    number = wholeNumber(value->get_ref<const std::string&>());
  else if (value->is_number())
    number = wholeNumber(value->get<double>());
  if (!number) unreadable(column, *value);
  // Written only after the value has been read, so a failure leaves the field as it was.
  field = *number;
}

// The same rules as for int, but a fraction is kept.
void DataDicConventer::read(const json& row, const char* column, double& field) {
  const json* value = valueIn(row, column);
  if (!value) return;
  std::optional<double> number;
  if (value->is_string())
    number = decimalNumber(value->get_ref<const std::string&>());
  else if (value->is_number())
    number = value->get<double>();
  if (!number) unreadable(column, *value);
  field = *number;
}

void DataDicConventer::read(const json& row, const char* column, BaseFormData::Text& field) {
  const json* value = valueIn(row, column);
  // Unlike in a number's column, null is treated here as if the column were lacking.
  if (!value || value->is_null()) return;
  if (value->is_structured()) unreadable(column, *value);
  // A number or a boolean becomes its JSON text: 12 gives "12" and true gives "true".
  field = value->is_string() ? value->get_ref<const std::string&>() : value->dump();
}
