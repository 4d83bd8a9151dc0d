/*
 * Feeds small sets of JSON rows to the tables as the loader does, then checks the typed rows, the
 * indexes kept beside them and the number of rows logged as faulty. Goods and unlocks take another
 * way in: they are built from single texts or server messages and filed by init(). The tables are
 * static, so within a test a second file() adds to what the first one left, and some checks need a
 * table that starts empty. The last tests reach the same rows through scripts, which may change a
 * row or replace a method.
 */
#include <gmock/gmock.h>

#include "core/DataDicConventer.h"
#include "core/cost.h"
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
#include "engine/scripts.h"
#include "game/General.pb.h"
#include "protocol/game/General.pb.h"

using nlohmann::json;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

namespace {

// Files the rows as the loader does, and hands back what was logged.
std::vector<std::string> file(const char* table, const char* rows) {
  std::vector<std::string> logged;
  // The subscription lasts for this call alone, so logged holds what these rows caused. A faulty
  // row is logged and not thrown, and the loop goes on with the next.
  const auto log =
      Log::subscribe(Log::On::WritingThread, [&](const LogEntry& entry) { logged.push_back(entry.text); });
  for (const json& row : json::parse(rows)) DataDicConventer::convertTableData(row, table);
  return logged;
}

template <class List>
std::vector<int> ids(const List& rows) {
  std::vector<int> numbers;
  for (const auto& row : rows) numbers.push_back(row->id);
  return numbers;
}

// Keeps the map's own order, which ElementsAre compares by.
template <class Map>
auto pairs(const Map& map) {
  return std::vector<std::pair<int, int>>(map.begin(), map.end());
}

}  // namespace

TEST(CoreTables, CostTexts) {
  // The three readers agree on good text and differ on faults. untilFailure keeps what came before
  // the first bad part, and withoutFailures leaves bad parts out. strict throws at a bad number or
  // a repeated item, but passes over a part without exactly one equals sign. So 1001=2;x=1;2003=5
  // gives 1001=2 to the first, both good parts to the second, and 1001=2 with a failure to the
  // third.
  struct Case {
    BaseFormData::Text text;
    const char *untilFailure, *withoutFailures, *strict;
  };
  // Absent is not the same as empty: withoutFailures and strict read an empty text as no cost, but
  // throw on an absent one.
  const BaseFormData::Text absent;
  const Case cases[] = {
      {"1001=2;2003=5", "1001=2 2003=5 ", "1001=2 2003=5 ", "1001=2 2003=5 "},
      {"1001=2;", "1001=2 ", "1001=2 ", "1001=2 "},
      {"", "", "", ""},
      {absent, "", "fails", "fails"},
      {" +1001 = -2 ;2003=5", "1001=-2 2003=5 ", "1001=-2 2003=5 ", "1001=-2 2003=5 "},
      {"1001=2;x=1;2003=5", "1001=2 ", "1001=2 2003=5 ", "1001=2 fails"},
      {"1001=2;1001=7", "1001=7 ", "1001=7 ", "1001=2 fails"},
      {"1001;2003=5", "", "2003=5 ", "2003=5 "},
      {"1001=2=9;2003=5", "1001=2 2003=5 ", "1001=2 2003=5 ", "2003=5 "},
      {"1001=99999999999;2003=5", "", "2003=5 ", "fails"},
  };
  const auto read = [](auto parse, const BaseFormData::Text& text) {
    ItemCounts counts;
    std::string failure;
    // The readers fill counts as they go, so after a throw the earlier parts are still there. The
    // result shows both, as in "1001=2 fails".
    try {
      parse(text, counts);
    } catch (const std::exception&) {
      failure = "fails";
    }
    std::string result;
    for (const auto& [item, count] : counts) result += str(item, "=", count, " ");
    return result + failure;
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.text.absent() ? "absent" : one.text);
    EXPECT_EQ(read(readCostUntilFailure, one.text), one.untilFailure);
    EXPECT_EQ(read(readCostWithoutFailures, one.text), one.withoutFailures);
    EXPECT_EQ(read(readStrictCost, one.text), one.strict);
  }
}

TEST(CoreTables, ColumnsAreReadByTypeAndFaultsNameThePlace) {
  // A number column takes the text "15" and the whole 2.0, but not a word, 1.5 or 3000000000,
  // which is beyond a 32-bit int. A faulty row is left out whole with one entry, so rows 1 and 6
  // stay and four are logged. Row 3 is the second to fail, hence index 1 below. The column that no
  // field matches does no harm.
  const auto logged = file("t_item", R"([
    {"id": 1, "F_name": "麦子", "F_type": "15", "unknown": [1]},
    {"id": 2, "F_type": "many"},
    {"id": 3, "F_type": 1.5},
    {"id": 4, "F_type": 3000000000},
    {"id": 5, "F_name": {"zh": "麦子"}},
    {"id": 6, "F_name": null, "F_type": 2.0}
  ])");
  EXPECT_EQ(ItemJsonData::getItemData(1)->F_name, "麦子");
  EXPECT_EQ(ItemJsonData::getItemData(1)->F_type, 15);
  EXPECT_TRUE(ItemJsonData::getItemData(1)->F_describe.absent());
  EXPECT_TRUE(ItemJsonData::getItemData(6)->F_name.absent());
  EXPECT_EQ(ItemJsonData::dataDic.size(), 2);
  ASSERT_EQ(logged.size(), 4);
  EXPECT_THAT(logged[1], HasSubstr("t_item, id 3: column F_type"));
}

TEST(CoreTables, AMissingRowEndsTheStepThatNeedsIt) {
  // A missing row can be tested like a null pointer, and reading a field through it throws. The
  // lookup must not leave an empty row behind in dataDic.
  EXPECT_FALSE(TipJsonData::getItemData(7));
  EXPECT_THROW((void)TipJsonData::getItemData(7)->F_des, MissingValue);
  EXPECT_TRUE(TipJsonData::dataDic.empty());
  // Of two rows with the same id the later one stays.
  file("t_tip", R"([{"id": 7, "F_des": "旧"}, {"id": 7, "F_des": "新", "f_module_id": 16}])");
  EXPECT_EQ(TipJsonData::getItemData(7)->F_des, "新");
  EXPECT_TRUE(TipJsonData::MasterDic.contains(7));
}

TEST(CoreTables, Buildings) {
  file("t_building_base", R"([{"id": 1, "F_spine_animation": "stand;work;;rest"}, {"id": 2}])");
  // There are three places, so the fourth part, rest, is dropped. An empty part gives an empty
  // text, while a row without the column gives an absent one.
  EXPECT_THAT(BuildingBaseData::getItemData(1)->Actions(), ElementsAre("stand", "work", ""));
  EXPECT_FALSE(BuildingBaseData::getItemData(1)->Actions()[2].absent());
  EXPECT_TRUE(BuildingBaseData::getItemData(2)->Actions()[2].absent());

  const auto logged = file("t_building_level", R"([
    {"id": 1, "F_building_id": 7, "F_lv": 1, "F_capacity": 10, "F_upgrade_cost": "2=5"},
    {"id": 2, "F_building_id": 7, "F_lv": 2, "F_capacity": 20, "F_upgrade_cost": ""},
    {"id": 3, "F_building_id": 7, "F_lv": 3, "F_capacity": 30, "F_upgrade_cost": ""},
    {"id": 4, "F_building_id": 8, "F_lv": 1, "F_capacity": 40}
  ])");
  EXPECT_EQ(logged.size(), 2);
  // The value stays at the 20 of row 2, the first of building 7 with an empty upgrade cost; row 3
  // has an empty one too and does not raise it to 30. Row 4 has no cost at all and fails, so its
  // key is unknown and gives 0.
  EXPECT_EQ(BuildingLevelJsonData::getMaxLevelData("F_count_7"), 20);
  EXPECT_EQ(BuildingLevelJsonData::getMaxLevelData("F_count_8"), 0);
  EXPECT_EQ(BuildingLevelJsonData::getItemData("8_1")->F_capacity, 40);  // filed before it failed

  file("t_building_unlock", R"([
    {"id": 1, "F_building_id": 5, "F_unlock_num": 1, "f_level": 3, "F_build_start_cost": "2=9", "F_build_finish_cost": ""},
    {"id": 2, "F_building_id": 5, "F_unlock_num": 2, "f_level": 3, "F_build_start_cost": "", "F_build_finish_cost": ""},
    {"id": 3, "F_building_id": 5, "F_unlock_num": 3, "f_level": 8, "F_build_start_cost": "", "F_build_finish_cost": ""},
    {"id": 4, "F_building_id": 5, "F_unlock_num": 4, "f_level": 8, "F_build_start_cost": "2=x", "F_build_finish_cost": ""}
  ])");
  EXPECT_THAT(pairs(BuildingUnlockJsonData::getItemData("5_1")->buildStartCostDic), ElementsAre(Pair(2, 9)));
  // The value is the unlock number and not a count: 5_8 holds 3 although row 3 is the only one
  // filed for level 8. For level 3 the later number, 2, replaces 1. Row 4 fails at its cost 2=x
  // and is in none of these indexes.
  EXPECT_EQ(BuildingUnlockJsonData::buildingUnlockLevelDic.at("5_3"), 2);
  EXPECT_EQ(BuildingUnlockJsonData::buildingUnlockLevelDic.at("5_8"), 3);
  EXPECT_THAT(BuildingUnlockJsonData::buildingUnlockNumDic.at("5"), ElementsAre(1, 2, 3));
  EXPECT_THAT(pairs(BuildingUnlockJsonData::UnLockLevelBuildingDic.at(3)), ElementsAre(Pair(5, 2)));

  // Reading ends at the first part that is no number, so 104 is lost along with x.
  file("t_buff", R"([{"id": 1, "target_option": "101:102:x:104"}, {"id": 2}])");
  EXPECT_THAT(BuffJsonData::getItemData(1)->BuildingList(), ElementsAre(101, 102));
}

TEST(CoreTables, BuildMenu) {
  // Row 2 repeats the menu and building of row 1, and row 4 names no building. Both are logged,
  // and row 1 keeps its place.
  const auto logged = file("t_menu_icon", R"([
    {"id": 1, "menu_type": 3, "building_type": "scene_brick_12", "F_dismantle": 1},
    {"id": 2, "menu_type": 3, "building_type": "scene_brick_12"},
    {"id": 3, "menu_type": 4, "building_type": "building_base_12"},
    {"id": 4, "menu_type": 4}
  ])");
  EXPECT_EQ(logged.size(), 2);
  // The caller passes the bare number 12; menu 3 finds it as scene_brick_12 and menu 4 as
  // building_base_12.
  EXPECT_EQ(MenuIconJsonData::getMenuData(3, 12)->id, 1);
  EXPECT_EQ(MenuIconJsonData::getMenuData(4, 12)->id, 3);
  EXPECT_FALSE(MenuIconJsonData::getMenuData(5, 12));
  EXPECT_FALSE(MenuIconJsonData::getMenuData(9, 12));
  EXPECT_EQ(MenuIconJsonData::buildingDeletable.at("scene_brick_12"), 1);
  // Still menus 3 and 4 alone: the lookups for 5 and 9 must not add entries.
  EXPECT_EQ(MenuIconJsonData::menuTypeDic.size(), 2);
}

TEST(CoreTables, ItemsThatPayForTime) {
  file("t_item_time_repay", R"([
    {"id": 1, "module_type": 1, "fun_type": 1, "building_id": "5,7", "time_ratio": 60},
    {"id": 2, "module_type": 1, "fun_type": 1, "building_id": ""},
    {"id": 3, "module_type": 1, "fun_type": 2, "building_id": "5"},
    {"id": 4, "module_type": 2, "fun_type": 1, "building_id": "15, 5,5"}
  ])");
  using Repay = ItemTimeRepayJsonData;
  // The arguments are module, building and function; getItemDataByFunc takes function, building
  // and module. A 0 for the building or for the last argument drops that condition, but a 0 for
  // the module finds nothing. Row 2 names no building and so fits them all, which is why building
  // 6 finds it alone.
  EXPECT_THAT(ids(Repay::getItemDataByModule(1, 5, 1)), ElementsAre(1, 2));
  EXPECT_THAT(ids(Repay::getItemDataByModule(1, 6, 1)), ElementsAre(2));
  EXPECT_THAT(ids(Repay::getItemDataByModule(1, 0, 0)), ElementsAre(1, 2, 3));
  EXPECT_THAT(ids(Repay::getItemDataByModule(0, 0, 0)), IsEmpty());
  // Row 4 names building 5 twice, once after a space, and is listed once. The same question is
  // asked again below, because results must not pile up from call to call.
  EXPECT_THAT(ids(Repay::getItemDataByFunc(1, 5, 0)), ElementsAre(1, 2, 4));
  EXPECT_THAT(ids(Repay::getItemDataByFunc(2, 5, 1)), ElementsAre(3));
  EXPECT_THAT(ids(Repay::getItemDataByFunc(1, 5, 0)), ElementsAre(1, 2, 4));

  // The need is the time divided by time_ratio, rounded up: 121 / 60 is a little over 2 and gives
  // 3, while -61 / 60 is a little under -1 and gives -1. Row 2 has no ratio to divide by and gives
  // 1.
  const struct {
    int id;
    int64_t time;
    int items;
  } needs[] = {{1, 120, 2}, {1, 121, 3}, {1, 0, 0}, {1, -61, -1}, {2, 500, 1}};
  for (const auto& need : needs) EXPECT_EQ(Repay::getItemData(need.id)->getNeedNum(need.time), need.items);
}

TEST(CoreTables, RecipesAndGroups) {
  file("t_synthesis", R"([
    {"id": 1, "F_item_id": 300, "F_building": 9, "F_cost": "1001=2;x"},
    {"id": 2, "F_item_id": 300, "F_building": 9}
  ])");
  // getItemData asks by F_item_id, where the later of two recipes wins. getSynthesisData asks by
  // id, so recipe 1 can still be reached, and the building lists both.
  EXPECT_EQ(SynthesisJsonData::getItemData(300)->id, 2);
  EXPECT_THAT(pairs(SynthesisJsonData::getSynthesisData(1)->Cost()), ElementsAre(Pair(1001, 2)));
  EXPECT_THAT(ids(SynthesisJsonData::dataBuildingDic.at(9)), ElementsAre(1, 2));

  file("t_item_random", R"([
    {"id": 1, "F_group": 4, "F_group_name": "鲜果", "F_item": 9},
    {"id": 2, "F_group": 4, "F_group_name": "别名", "F_item": 9}
  ])");
  // The first row of a group gives its name, and item 9 is kept once, but both rows stay in the
  // list. An unknown group gives an empty list.
  EXPECT_EQ(itemRandomJsonData::getItemData(4), "鲜果");
  EXPECT_THAT(itemRandomJsonData::GroupDataDic.at(4), ElementsAre(9));
  EXPECT_THAT(ids(itemRandomJsonData::getGroupDataList(4)), ElementsAre(1, 2));
  EXPECT_THAT(itemRandomJsonData::getGroupDataList(5), IsEmpty());
}

TEST(CoreTables, Furniture) {
  file("t_market_container", R"([
    {"id": 1, "container_group": 7, "container_unlock_lv": 3, "container_unlock_consume": "", "container_group_type": 2},
    {"id": 2, "container_group": 7, "container_unlock_lv": 1, "container_unlock_consume": ""},
    {"id": 3, "container_group": 7, "container_unlock_lv": 1, "container_unlock_consume": ""},
    {"id": 4, "container_group": 8, "container_unlock_lv": 2, "container_unlock_consume": "1=x"}
  ])");
  // Sorted by unlock level: 1, 1, 3. Rows 2 and 3 share level 1 and keep the order in which they
  // were filed.
  EXPECT_THAT(ids(FurnitureJsonData::getItemList(7)), ElementsAre(2, 3, 1));
  EXPECT_THAT(FurnitureJsonData::getItemList(8), IsEmpty());
  // Row 4 fails at its cost 1=x, when group 8 is already in groupList but its row is not yet in
  // groupData. The lookup of group 8 above must not create it there either.
  EXPECT_THAT(FurnitureJsonData::groupList, ElementsAre(7, 8));
  EXPECT_THAT(FurnitureJsonData::counterList, ElementsAre(7));
  EXPECT_FALSE(FurnitureJsonData::groupData.contains(8));
}

TEST(CoreTables, Heroes) {
  const auto logged = file("t_hero_star", R"([
    {"id": 1, "f_hero_id": 3, "F_hero_star": 1, "F_recommend_proportion": "1.2,0.8", "F_action": "walk;idle"},
    {"id": 2, "f_hero_id": 3, "F_hero_star": 2, "F_recommend_proportion": "9,9"},
    {"id": 3, "f_hero_id": 4, "F_hero_star": 1, "F_recommend_proportion": ""},
    {"id": 4, "f_hero_id": 5, "F_hero_star": 1}
  ])");
  EXPECT_EQ(logged.size(), 1);
  const Row<const HeroStars> stars = HeroStarJsonData::getItemData(3);
  EXPECT_EQ(stars->size(), 2);
  // Only the first row of hero 3 has its proportion read: star 1 gets 1.2 and 0.8, while the 9,9
  // of star 2 leaves Scale() at its default.
  EXPECT_EQ(stars->at(1)->Scale(), (Vec2{1.2f, 0.8f}));
  EXPECT_EQ(stars->at(2)->Scale(), Vec2());
  // Two actions are given, and the third place is filled with an empty text.
  EXPECT_THAT(stars->at(1)->Actions(), ElementsAre("walk", "idle", ""));
  // Hero 4, with an empty proportion, stays out; hero 5, whose column is absent, gets in.
  EXPECT_THAT(HeroStarJsonData::RecommendTaskdataDic, ElementsAre(3, 5));

  file(
      "t_hero_favor",
      R"([{"f_hero_id": 4, "f_favor_lv": 1}, {"f_hero_id": 4, "f_favor_lv": 5}, {"f_hero_id": 4, "f_favor_lv": 3}])");
  // The highest level counts, not the last: the rows come as 1, 5, 3.
  EXPECT_EQ(HeroFavorJsonData::maxLevelDataDic.at(4), 5);
}

TEST(CoreTables, GoodsFromTheServer) {
  // convertData only builds a row from the text; init() files it by id and under its showGroup. A
  // price may come as a number or as text.
  for (const char* goods : {R"({"id": 11, "showGroup": 4, "reward": "1001=2;bad;2003=5"})",
                            R"({"id": 12, "showGroup": 4, "moneyYuan": 6.5})",
                            R"({"id": 13, "showGroup": 4, "moneyYuan": "6.8"})"})
    DataDicConventer::convertData<ChargeJsonData>(std::string(goods))->init();
  EXPECT_THAT(pairs(ChargeJsonData::getItemData(11)->Reward()), ElementsAre(Pair(1001, 2), Pair(2003, 5)));
  // The second argument is a place in the group counted from 0, so 1 is id 12 and 2 is id 13.
  // Places outside, such as -1 and 3, give no row.
  EXPECT_EQ(ChargeJsonData::getItemData(4, 1)->moneyYuan, 6.5);
  EXPECT_EQ(ChargeJsonData::getItemData(4, 2)->moneyYuan, 6.8);
  for (const int outside : {-1, 3}) EXPECT_FALSE(ChargeJsonData::getItemData(4, outside));
  EXPECT_THAT(ChargeJsonData::getItemList(5), IsEmpty());
  // Must empty the rows by id and the lists by group alike, or one would still offer goods that
  // the other has dropped.
  ChargeJsonData::clear();
  EXPECT_FALSE(ChargeJsonData::getItemData(11));
  EXPECT_THAT(ChargeJsonData::getItemList(4), IsEmpty());
}

TEST(CoreTables, GuideAndTasks) {
  file("t_guide", R"([
    {"F_Guide_Group": 5, "F_Step": 2, "F_Open_Class": 1, "F_Open_Parameter": "3,x,7", "F_Head_Position": ""},
    {"F_Guide_Group": 5, "F_Step": 3, "F_Open_Class": 1, "F_Open_Parameter": "3", "F_Head_Position": "1.5,2"},
    {"F_Guide_Group": 5, "F_Step": 4, "F_Open_Class": 2, "F_Open_Parameter": "9", "F_Head_Position": "1.5,2,0.5"}
  ])");
  // Steps 2 and 3 both open at level 3, yet group 5 is listed there once. The x is skipped, so 7
  // is the other level; the 9 belongs to another F_Open_Class and is not counted.
  EXPECT_THAT(GuideJsonData::levelGuideDic.at(3), ElementsAre(5));
  EXPECT_EQ(GuideJsonData::levelGuideDic.size(), 2);
  // An empty position gives 0, 0, 1. Two numbers are not enough and give all zeros; three are
  // taken as they stand.
  EXPECT_EQ(GuideJsonData::getItemData("5_2")->headPosition, Vec3(0, 0, 1));
  EXPECT_EQ(GuideJsonData::getItemData("5_3")->headPosition, Vec3());
  EXPECT_EQ(GuideJsonData::getItemData("5_4")->headPosition, Vec3(1.5f, 2, 0.5f));

  EXPECT_EQ(file("t_task_base", R"([{"id": 1, "F_condition": "101&abc&103"}, {"id": 2, "F_condition": ""}])")
                .size(),
            1);
  // Unlike the building list of a buff, this one skips the bad part and reads on, so 103 is kept.
  EXPECT_THAT(TaskBaseJsonData::getItemData(1)->ConList(), ElementsAre(101, 103));
  EXPECT_THAT(TaskBaseJsonData::getItemData(2)->ConList(), IsEmpty());
}

TEST(CoreTables, AFunctionIsUnlockedAtOneLevelAlone) {
  // Two logins in a row: function 12 stays at level 5, and function 22 moves from 5 to 7. The
  // second login must take 22 off the list of level 5 and must not enter 12 there twice.
  const std::pair<int, int> logins[][2] = {{{12, 5}, {22, 5}}, {{12, 5}, {22, 7}}};
  for (const auto& functions : logins)
    for (const auto& [function, level] : functions) {
      protocol::Functioninfo info;
      info.set_id(function);
      info.set_level(level);
      UnlockJsonData().init(info);
    }
  EXPECT_EQ(UnlockJsonData::getItemData(22), 7);
  // A function the server has not named gives level 0.
  EXPECT_EQ(UnlockJsonData::getItemData(99), 0);
  EXPECT_THAT(UnlockJsonData::dataLevelDic.at(5), ElementsAre(12));
  EXPECT_THAT(UnlockJsonData::dataLevelDic.at(7), ElementsAre(22));
}

TEST(CoreTables, SingleValues) {
  const auto logged = file("t_config", R"([
    {"id": 405, "f_key": "hut", "f_option": "1001,3.5,-2"},
    {"id": 406, "f_key": "mill", "f_option": "1001,1,1"},
    {"id": 500, "f_key": "far", "f_option": "1002,3,4"}
  ])");
  // Row 406 names building 1001 again. It can be found by its key, but the position from row 405
  // stays. Row 500 adds no position, so the size is 1.
  EXPECT_EQ(logged.size(), 1);
  EXPECT_EQ(ConfigJsonData::getItemData("mill")->id, 406);
  EXPECT_EQ(ConfigJsonData::guideBuildingDic.at(1001), (Vec2{3.5f, -2}));
  EXPECT_EQ(ConfigJsonData::guideBuildingDic.size(), 1);

  file("t_refresh_num", R"([
    {"F_type": 2, "F_num": 1, "F_cost": "1001=10"},
    {"F_type": 2, "F_num": 2, "F_cost": "1001=10;1002=20;x;1003=y"}
  ])");
  // The key 2_1 joins type and number; the type alone gives the row with number 2.
  EXPECT_EQ(RefreshNumJsonData::getItemData("2_1")->CostNum(), 10);
  // Each part sets the unit before the count is read. So 1003=y still changes the unit, then fails
  // at y, and the count stays at the 20 of 1002=20.
  EXPECT_EQ(RefreshNumJsonData::getItemData(2)->CostUnit(), 1003);
  EXPECT_EQ(RefreshNumJsonData::getItemData(2)->CostNum(), 20);

  file("t_lv", R"([{"F_lv": 2, "F_exp": 30}])");
  EXPECT_EQ(LevelJsonData::getItemData(2), 30);
  EXPECT_EQ(LevelJsonData::getItemData(3), 0);
}

TEST(CoreTables, ScriptsReadChangeAndReplaceRows) {
  file("t_item", R"([{"id": 1, "F_name": "麦子"}, {"id": 2, "F_name": "玉米"}])");
  const Member* lookup = Class::named("ItemJsonData")->find("getItemData");
  const Values found = lookup->call(*lookup, nullptr, {toValue(1)});
  // The script gets hold of the table's own row and not of a copy, so a name set through it
  // appears in the next ordinary lookup. A column the row lacks reads as none.
  const auto row = std::get<std::shared_ptr<Look>>(found.at(0).held);
  EXPECT_EQ(row->get("F_name").text(), "麦子");
  EXPECT_TRUE(row->get("F_describe").none());
  row->set("F_name", toValue("小麦"));
  EXPECT_EQ(ItemJsonData::getItemData(1)->F_name, "小麦");

  // The replacement also serves calls from C++: id 2 now gets row 1, found above, and id 1 gets an
  // empty value, which arrives as a missing row.
  Hotfix::fill("ItemJsonData.getItemData",
               [&](const Values& ids) -> Values { return ids.at(0).whole() == 2 ? found : Values{Value{}}; });
  EXPECT_EQ(ItemJsonData::getItemData(2)->id, 1);
  EXPECT_FALSE(ItemJsonData::getItemData(1));
}

TEST(CoreTables, AScriptCorrectsARowAndItsPriceIsWorkedOutAnew) {
  // The hook must be in place before the rows are filed, because filing calls init(). It changes
  // F_cost first and then lets original() work out the price, so 1002=1 is gone as well.
  Scripts scripts;
  scripts.run(R"(hotfix("SynthesisJsonData.init", function(self)
                   if self.id == 7 then self.F_cost = "1001=5" end
                   original()
                 end))",
              "prices");
  file("t_synthesis", R"([{"id": 7, "F_item_id": 1, "F_building": 3, "F_cost": "1001=9;1002=1"},
                          {"id": 8, "F_item_id": 2, "F_building": 3, "F_cost": "1001=4"}])");
  EXPECT_THAT(SynthesisJsonData::getSynthesisData(7)->Cost(), ElementsAre(Pair(1001, 5)));

  // A row already filed keeps its old price until init() runs again. That second run must replace
  // the price and not add to it, and must not enter the recipe under building 3 again, where rows
  // 7 and 8 make two.
  scripts.run(R"(local recipe = SynthesisJsonData.getSynthesisData(8)
                 recipe.F_cost = "1002=3"
                 recipe:init())",
              "prices");
  EXPECT_THAT(SynthesisJsonData::getSynthesisData(8)->Cost(), ElementsAre(Pair(1002, 3)));
  EXPECT_EQ(SynthesisJsonData::dataBuildingDic.at(3).size(), 2) << "it is filed once";
}
