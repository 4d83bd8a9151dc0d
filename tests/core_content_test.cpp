// The tables that the game is delivered with: everything that the code and the tables name is there.
#include <gmock/gmock.h>

#include <set>

#include "building/BuildingType.h"
#include "building/workshops.h"
#include "core/DataDicConventer.h"
#include "core/DataDicVariables.h"
#include "core/DataManager.h"
#include "core/LoadExcelData.h"
#include "core/ids.h"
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
#include "core/tip.h"
#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/skeleton.h"
#include "engine/time.h"
#include "map/townDrawing.h"
#include "server/goodsPrices.h"
#include "server/guide.h"
#include "server/items.h"
#include "server/player.h"
#include "server/tables.h"
#include "server/tasks.h"
#include "server/town.h"
#include "task/Act.h"
#include "task/TaskJump.h"
#include "ui/WindowManager.h"

using nlohmann::json;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Loads the delivered tables as the game does and looks for names and numbers that lead nowhere.
// The need helpers don't fail by themselves: they put a text into the set `missing`, and a test
// that uses them has to end by expecting that set to be empty, so one run lists all gaps together.
// Complaints logged while the tables load land in the same set. Other checks compare row by row
// with EXPECT, above all where two tables must agree on a level, a name or a count.
class CoreContent : public testing::Test {
 protected:
  void SetUp() override {
    Clock::drive(1'700'000'000'000);
    Catalogue::openPackage();
    ASSERT_TRUE(Catalogue::open(programFolder() / "content")) << "pack it first: client --pack BUILD/content";
    // Subscribed before the tables are loaded, so that whatever is logged above the plain type
    // during loading becomes an entry in missing.
    const auto log = Log::subscribe(Log::On::WritingThread, [this](const LogEntry& entry) {
      if (entry.type != LogType::Log) missing.insert(entry.text);
    });
    Scene::root().addChild("LoadGD").add<DataManager>();
    LoadExcelData::LoadGameData();
    // Loading goes on over several frames. Sixty of them at 0.1 seconds make six seconds of game
    // time; if the tables aren't there by then, the test stops here.
    for (int i = 0; i < 60; ++i) Loop::frame(0.1f);
    ASSERT_TRUE(LoadExcelData::finished);
  }

  // Works with whatever has key_type and contains, so a std::set will do as well as a table's map.
  // The key type comes from the container, which lets callers write plain lists in braces.
  template <class Map>
  void need(const char* table, const Map& rows, std::initializer_list<typename Map::key_type> keys) {
    for (const auto& key : keys)
      if (!rows.contains(key)) missing.insert(str(table, " ", key));
  }
  // Takes the numbers from the enum itself, so a name added there is checked without a change
  // here.
  template <class Map>
  void needNumbers(const char* table, const Map& rows, const EnumNames& numbers) {
    for (const auto& [name, id] : numbers.all)
      if (!rows.contains(int(id))) missing.insert(str(table, " ", id, " ", name));
  }
  void needItem(const std::string& place, int id) {
    if (!ItemJsonData::getItemData(id)) missing.insert(str("item ", id, " of ", place));
  }
  void needSprite(const std::string& atlas, const std::string& name) {
    // "UI/Icons/ItemAtlas" becomes "Art/UI/Icons/ItemAtlas.spriteatlas". An atlas that can't be
    // loaded is reported like a sprite that isn't in it.
    const auto found = Assets::load<Atlas>("Art/" + atlas + ".spriteatlas");
    if (!found || !found->get(name)) missing.insert(str("sprite ", atlas, "/", name));
  }
  void needSkin(const std::string& figure, const std::string& name) {
    const auto found = Assets::load<Skeleton>("Figure/" + figure + ".figure");
    if (!found || !found->skins.contains(name)) missing.insert(str("skin ", name, " of ", figure, ".figure"));
  }
  // All values of a column, as texts.
  static std::vector<std::string> column(const std::string& table, const std::string& name) {
    // Rows without the column, or with an empty text in it, are left out, so callers check only
    // what is filled in. A number is turned into its text, 5 into "5". An unknown table throws,
    // but an unknown column just gives an empty list.
    std::vector<std::string> values;
    for (const json& row : DataDicVariables::tableJsonDic.at(table).at("datas"))
      if (row.contains(name) && row[name] != "")
        values.push_back(row[name].is_string() ? row[name].get<std::string>() : row[name].dump());
    return values;
  }

  // Being a set, it names a gap once, however many rows run into it, and in sorted order.
  std::set<std::string> missing;
};

}  // namespace

TEST_F(CoreContent, HasEveryRowThatTheCodeNames) {
  need("t_time_accelerate", TimeAccelerateJsonData::dataDic, {1, 2, 6, 21, 22});
  needNumbers("t_item", ItemJsonData::dataDic, ItemId::names());
  need("t_item", ItemJsonData::dataDic,
       {1, 2, 3, 4, 5, 9, 10, 11, 14, 41, 42, 43, 112, 1001, 2002, 7007, 10001, 10002, 99999, 201020});
  need("t_config", ConfigJsonData::dataDic, {12, 1001});
  need("t_config, places of the guide", ConfigJsonData::guideBuildingDic, {105, 202});
  need("t_refresh_num", RefreshNumJsonData::dataDic, {32, 34, 1004});
  // These rows are also found by a text of two numbers, here 34 with 1 and 34 with 2.
  need("t_refresh_num", RefreshNumJsonData::dataSDic, {"34_1", "34_2"});
  need("t_travel", TravelJsonData::dataDic, {900001, 900002, 900003, 900004, 900005, 900006, 900007});
  need("t_activity", ActivityJsonData::dataDic, {1, 2, 3, 4, 5, 6, 11, 201});
  need("t_hero_draw_config", HeroDrawConfigJsonData::dataDic, {1, 2});
  need("t_market_container", FurnitureJsonData::dataDic, {1, 2001});
  need("t_tile", TileJsonData::dataDic, {1, 2, 3, 4, 5});
  need("t_buff", BuffJsonData::dataDic, {101, 2001});
  needNumbers("t_sound_effect", SoundEffectJsonData::soundDic, Sound::names());
  needNumbers("t_building_base", BuildingBaseData::dataDic, BuildingType::names());
  needNumbers("t_tip", TipJsonData::dataDic, Tip::names());
  needNumbers("t_tip", TipJsonData::dataDic, Tarn::Ids::TipType::names());
  // Only the first step of each lesson is asked for here; the steps after it are followed through
  // F_Next_Step in NamesOnlyItemsTasksAndTagsThatExist.
  for (const auto& [name, group] : Tarn::Ids::GUIDE_ENTRY::names().all)
    need("t_guide", GuideJsonData::dataDic, {tableKey(int(group), 1)});
  // The stars of a hero have to begin with 1 and be five in number; other tests fetch star 1
  // without looking whether it is there.
  for (const auto& [hero, stars] : HeroStarJsonData::dataDic)
    if (stars->begin()->first != 1 || stars->size() != 5) missing.insert(str("the stars of hero ", hero));
  EXPECT_THAT(missing, IsEmpty());
}

// A row that was copied and has kept its number would take the place of the one it comes from.
TEST_F(CoreContent, GivesEachRowANumberOfItsOwn) {
  for (const auto& [name, table] : DataDicVariables::tableJsonDic) {
    // Begun afresh for each table, since ids need to differ only within one. The "id " in front
    // keeps ids apart from the lesson keys that go into the same set.
    std::set<std::string> taken;
    for (const json& row : table.at("datas")) {
      if (row.contains("id") && !taken.insert("id " + row["id"].dump()).second)
        missing.insert(str("another id for the second ", row["id"], " of ", name));
      if (name == "t_guide" && !taken.insert(tableKey(row["F_Guide_Group"], row["F_Step"])).second)
        missing.insert(str("another F_Step for lesson ", row["F_Guide_Group"], ", step ", row["F_Step"]));
    }
  }
  EXPECT_THAT(missing, IsEmpty());
}

// The game passes over tables that its lists don't name, and those for which it has no rows.
TEST_F(CoreContent, ReadsEveryTable) {
  // Set by whatever is logged. A converter that gets a text which is no row complains, and this
  // complaint is the only sign that a table's name is known to it.
  bool read = false;
  const auto complaint = Log::subscribe(Log::On::WritingThread, [&](const LogEntry&) { read = true; });
  Log::print(false);  // each table that is read complains below
  std::set<std::string> listed;
  for (const auto& table : DataDicVariables::tableList) listed.insert(table.t_name);
  // First direction: each file in the folder, apart from the list itself, must be named in the
  // list.
  for (const Path address : Catalogue::list("Data_GameData_json", "json"))
    if (const std::string file = address.stem();
        file != "t_filelist" && !DataDicVariables::fileContainerList.contains(file))
      missing.insert(file + " in t_filelist.json");
  // Second direction: a file can hold several tables, and each of them must stand both in the list
  // of tables and in the entry of its file.
  for (const auto& [file, attributes] : DataDicVariables::fileContainerList)
    for (const json& table : Tables::file("content/Data/GameData/json/" + file + ".json")) {
      const std::string name = table["name"];
      if (!listed.contains(name) || !std::ranges::count(attributes.tables, name))
        missing.insert(name + " in t_filelist.json, which names it twice");
      // Reset for each table, or the complaint of the one before would vouch for this one.
      read = false;
      DataDicConventer::convertTableData("no row", name);
      if (!read) missing.insert(name + " in src/core/DataDicConventer.cpp");
    }
  EXPECT_THAT(missing, IsEmpty());
}

// What no row class reads is 0 in the game, and nothing says so.
TEST_F(CoreContent, NamesOnlyColumnsThatAreRead) {
  // The fields of all row classes go into one set, so a column passes as soon as some row class
  // has a field of that name, be it the class of another table.
  std::set<std::string> columns;
  for (const Class* row : Class::all())
    if (row->is(Class::of<BaseFormData>()))
      for (const Member* member : row->fields()) columns.emplace(member->name);
  for (const auto& [name, table] : DataDicVariables::tableJsonDic)
    for (const json& row : table.at("datas"))
      for (const auto& [column, value] : row.items())
        if (!columns.contains(column)) missing.insert(str("column ", column, " of ", name));
  EXPECT_THAT(missing, IsEmpty());
}

// The separator differs from column to column. With the wrong one the text isn't taken apart:
// "1:2" in a list with commas stays one piece, which is no whole number, and the whole text is
// reported.
TEST_F(CoreContent, ListsNumbersInTheirOwnWay) {
  const struct {
    const char *table, *column;
    char between;
  } lists[] = {{"t_building_base", "F_apply_scene_type", ','},
               {"t_item_time_repay", "building_id", ','},
               {"t_buff", "target_option", ':'},
               {"t_buff", "buff_option", ':'}};
  for (const auto& [table, name, between] : lists)
    for (const std::string& text : column(table, name))
      for (const std::string& piece : split(text, between))
        if (!wholeNumber(piece)) missing.insert(str("a number in ", text, " of ", table, " ", name));
  EXPECT_THAT(missing, IsEmpty());
}

// A typing error in a price would show only when a player meets it.
TEST_F(CoreContent, NamesOnlyItemsTasksAndTagsThatExist) {
  // Columns that hold prices or rewards, that is items with counts. Columns that hold a bare item
  // id are in the second list below.
  const std::pair<const char*, const char*> costs[] = {{"t_item", "F_sell"},
                                                       {"t_item", "value"},
                                                       {"t_synthesis", "F_cost"},
                                                       {"t_building_unlock", "F_build_start_cost"},
                                                       {"t_building_unlock", "F_build_finish_cost"},
                                                       {"t_building_level", "F_upgrade_cost"},
                                                       {"t_market_container", "container_unlock_consume"},
                                                       {"t_market_scene", "up_consume"},
                                                       {"t_hero_star", "F_star_upgrade_cost"},
                                                       {"t_hero_star", "F_hero_sell"},
                                                       {"t_hero_draw_config", "F_cost1"},
                                                       {"t_hero_draw_config", "F_cost2"},
                                                       {"t_shop", "F_purchase"},
                                                       {"t_exchange", "f_cost_item"},
                                                       {"t_exchange", "f_gain_item"},
                                                       {"t_goods_exchange", "F_purchase"},
                                                       {"t_goods_exchange", "F_item"},
                                                       {"t_refresh_num", "F_cost"},
                                                       {"t_sgin_base_reward", "f_reward"},
                                                       {"t_task_base", "f_random_reward"},
                                                       {"t_smallgame_northeast_cauldron", "F_cost"},
                                                       {"t_privilege_parameter", "price_now"}};
  for (const auto& [table, name] : costs)
    for (const std::string& text : column(table, name)) {
      ItemCounts counts;
      // A malformed price throws and is noted with its text, and the loop goes on to the next one.
      // A text that is read without an error but yields no item is reported below.
      EXPECT_NO_THROW(readStrictCost(text, counts)) << table << " " << text;
      if (counts.empty()) missing.insert(str(table, " ", name, " ", text));
      for (const auto& [item, count] : counts) needItem(str(table, " ", text), item);
    }
  const std::pair<const char*, const char*> items[] = {{"t_synthesis", "F_item_id"},
                                                       {"t_shop", "F_item_id"},
                                                       {"t_item_random", "F_item"},
                                                       {"t_item_time_repay", "item_id"},
                                                       {"t_time_accelerate", "F_item_type"},
                                                       {"t_hero_item_exp", "f_item_id"},
                                                       {"t_hero_draw_info", "f_reward_id"},
                                                       {"t_hero_draw_preview", "f_reward_id"},
                                                       {"t_gift_pack", "F_item"},
                                                       {"t_activity_swap_shop", "itemId"},
                                                       {"t_activity_swap_shop", "id"},
                                                       {"t_fish_pole", "id"}};
  for (const auto& [table, name] : items)
    for (const std::string& id : column(table, name)) needItem(str(table, " ", name), needWholeNumber(id));

  for (const char* file : {"charge", "letters", "levelPass"})  // what the server gives besides
    for (const json& row : Tables::file(str("server/", file, ".json")))
      for (const char* present : {"reward", "rewards", "free", "paid"})
        for (const auto& [item, count] : costOf(row.value(present, ""))) needItem(file, item);

  for (const auto& [id, task] : TaskBaseJsonData::dataDic) {
    // F_describe has one sentence for each goal, parted by ';' and in the order of ConList.
    // AsksInWordsForWhatIsCounted pairs them by index and relies on this.
    if (split(task->F_describe, ';').size() != task->ConList().size())
      missing.insert(str("a text of task ", id));
    // The thousands of a task's id tell its list: 3012 / 1000 is 3. Only tasks of the main line
    // may have more than one goal.
    if (task->ConList().size() > 1 && id / 1000 != Tarn::Ids::MODEL_ID::taskLine)
      missing.insert(str("a place that shows the second goal of task ", id));
    for (const int condition : task->ConList()) {
      need("t_task_comp", TaskCompJsonData::dataDic, {condition});
      // A goal's number begins with the list of its task: for task 3012, goal 30121 fits, as 30121
      // / 10000 is 3, while 40121 would belong to list 4.
      if (condition / 10000 != id / 1000)  // it would be counted, and forgotten, with another list
        missing.insert(str("a goal that begins with ", id / 1000, " for task ", id));
    }
  }
  for (const int group : {11, 12, 13})  // of days to sign in on
    for (int day = 1; day <= 7; ++day)
      need("t_sgin_base_reward", SignBaseRewardJsonData::dataDic, {tableKey(group, day)});
  for (const auto& [key, step] : GuideJsonData::dataDic) {
    for (const std::string& tag : {step->F_Start_Ui_Button, step->F_Stop_Ui_Button})
      if (!tag.empty()) need("t_guide_tag", GuideTagJsonData::dataDic, {needWholeNumber(tag)});
    // The two columns are joined by ';', so an empty one leaves an empty piece, which is skipped.
    // Of an act such as "Name=value" only the part before '=' must be known to the enum.
    for (const std::string& act : split(step->F_Act + ";" + step->F_Past, ';'))
      if (!act.empty() && !enumValue<Act>(split(act, '=')[0]))
        missing.insert(str("act ", act, " of step ", key));
    if (!step->F_Window.empty() && !WindowManager::row(needWholeNumber(split(step->F_Window, '=')[0])))
      missing.insert(str("window ", step->F_Window, " of step ", key));
    if (step->F_Class && step->F_Start_Ui_Button.empty())
      missing.insert(str("what the player is to touch in step ", key));
    // 0 ends the lesson. Any other value must be the number of the very next step, and that step
    // must exist in the same group.
    if (step->F_Next_Step) {
      need("t_guide", GuideJsonData::dataDic, {tableKey(step->F_Guide_Group, step->F_Next_Step)});
      if (step->F_Next_Step != step->F_Step + 1)
        missing.insert(str("the number after ", key, " as its F_Next_Step: lessons are counted through"));
    }
  }
  for (const auto& [id, recipe] : SynthesisJsonData::dataForIDDic) {
    if (recipe->F_building) need("t_building_base", BuildingBaseData::dataDic, {recipe->F_building});
    const auto item = ItemJsonData::getItemData(id);
    // The name is written in both tables, and the two must stay the same.
    if (!item || item->F_name != recipe->F_name) missing.insert(str("the item's name for recipe ", id));
  }
  // The level table names a single copy by the id in its unlock row, not by the key of that row,
  // so the ids are collected first.
  std::set<int> copies;
  for (const auto& [key, copy] : BuildingUnlockJsonData::dataDic) copies.insert(copy->id);
  for (const auto& [key, level] : BuildingLevelJsonData::dataDic) {
    need("t_building_unlock, named by t_building_level", copies, {level->F_building_id});
    // Each level above 1 needs the one below: 3 asks for 2, and 2 asks for 1. Together this means
    // that no copy has a gap in its levels.
    if (level->F_lv > 1)
      need("t_building_level", BuildingLevelJsonData::dataDic,
           {tableKey(level->F_building_id, level->F_lv - 1)});
  }
  EXPECT_THAT(missing, IsEmpty());
}

// Tasks lead to a building's entry by its number, and the entry tells from which level on it can be built.
TEST_F(CoreContent, OffersBuildingsAsTheyAre) {
  constexpr int farming = 4;  // behind ground, roads and pavement
  for (const auto& [id, entry] : MenuIconJsonData::dataDic) {
    // Entries of the first kinds aren't checked, neither for a building row nor for a price.
    if (entry->menu_type < farming) continue;
    EXPECT_EQ(entry->building_type, str("building_base_", id));
    const auto building = BuildingBaseData::getItemData(id);
    // The key means the first copy of the building; its level is the one that the menu has to
    // show.
    const auto first = BuildingUnlockJsonData::getItemData(tableKey(id, 1));
    if (!building) missing.insert(str("t_building_base ", id));
    if (!first) missing.insert(str("t_building_unlock for the first ", id));
    // Both gaps are noted by now; going on would read through an empty pointer.
    if (!building || !first) continue;
    EXPECT_EQ(entry->name, building->F_name) << "t_menu_icon and t_building_base, " << id;
    EXPECT_EQ(entry->level, first->f_level) << "t_menu_icon and t_building_unlock, " << entry->name;
  }
  EXPECT_THAT(missing, IsEmpty());
}

// What the build menu sells has a window, and when a recipe opens, its workshop and all that goes into it are
// open, too. So whatever somebody orders can be made by then.
TEST_F(CoreContent, LetsPlayersMakeAllGoods) {
  constexpr int water = 4181, bait = 64, corn = 1002;  // newcomers are given the first corn
  using Type = BuildingType;
  // The types whose tap opens a window. A new kind of workshop that isFactory and isFarm don't
  // cover has to be added here, or the two checks below fail.
  const auto works = [](int type) {
    return isFactory(type) || isFarm(type) || type == Type::gengdi || type == Type::shuichang ||
           type == Type::fishing;
  };
  for (const auto& [id, entry] : MenuIconJsonData::dataDic)
    if (isWorkshop(id)) EXPECT_TRUE(works(id)) << entry->name << " opens no window when it is tapped";
  for (const auto& [id, recipe] : SynthesisJsonData::dataForIDDic) {
    // A recipe with 0 here is made in no building, so there is nothing to compare.
    if (!recipe->F_building) continue;
    const auto workshop = BuildingUnlockJsonData::getItemData(str(recipe->F_building, "_1"));
    EXPECT_TRUE(works(recipe->F_building)) << recipe->F_name << " is made where no window opens";
    ASSERT_TRUE(workshop) << "t_building_unlock has no " << recipe->F_building << " to make "
                          << recipe->F_name;
    // Recipe 4181 is the only one that this building may have.
    EXPECT_TRUE(recipe->F_building != Type::shuichang || id == water) << recipe->F_name;
    // The recipe may open with its workshop or later, never before: a workshop of level 8 fits a
    // recipe of level 8 or 9, but not one of 7.
    EXPECT_LE(workshop->f_level, recipe->F_unlocking) << recipe->F_name;
    // Levels are looked up by the id of the copy, not by the type of the building. For gengdi no
    // level row is asked for.
    EXPECT_TRUE(recipe->F_building == Type::gengdi ||
                BuildingLevelJsonData::getItemData(tableKey(workshop->id, 1)))
        << "t_building_level says nothing of the room where they make " << recipe->F_name;
    // An ingredient is either had without a recipe, as coins, the first corn and baits are, or has
    // a recipe that opens no later than this one. As each recipe is checked in this way, the rule
    // holds for the ingredients of ingredients, too.
    for (const auto& [item, count] : recipe->Cost()) {
      const auto part = SynthesisJsonData::getItemData(item);
      const bool sold =
          item == ItemId::coin || item == corn || ItemJsonData::getItemData(item)->F_type == bait;
      EXPECT_TRUE(sold || (part && part->F_unlocking <= recipe->F_unlocking)) << recipe->F_name << item;
    }
  }
}

// The main line leads on once what it asks for can be had. Until level 15 a level or two pass while a task is
// done; from then on there are tasks that wait for a level first.
TEST_F(CoreContent, AsksInTheMainLineForWhatIsOpen) {
  constexpr int never = 1000;
  // Tells from which level a goal can be reached. For Owned, the count picks the copy: to own
  // three, the third must be open, so the row looked up ends in 3. Without such a row the answer
  // is 1000, which no level in the check reaches. Goals of other kinds count as open from level 1.
  const auto opensAt = [](const TaskCompJsonData& goal) {
    const int thing = goal.f_Jump_comparisonvalue;
    switch (goal.F_type) {
      case Counted::Owned: {
        const auto copy = BuildingUnlockJsonData::getItemData(tableKey(thing, goal.f_comp_num));
        return copy ? copy->f_level : never;
      }
      case Counted::Gained:
      case Counted::Made:
      case Counted::Planted:
        return SynthesisJsonData::getItemData(thing)->F_unlocking;
    }
    return 1;
  };
  // The level that the player has at least, carried from task to task. The loop therefore depends
  // on the rows of t_task_base standing in the order in which the main line is played.
  int level = levelFor(Tarn::Ids::MODEL_ID::taskLine);
  for (const json& row : Tables::rows("t_task_base")) {
    const auto task = TaskBaseJsonData::getItemData(row["id"]);
    if (task->id / 1000 != Tarn::Ids::MODEL_ID::taskLine) continue;
    for (const int condition : task->ConList()) {
      const auto goal = TaskCompJsonData::getItemData(condition);
      // At level 10 a goal that opens at 12 still passes, one that opens at 13 doesn't. From 15 on
      // there is no such margin.
      EXPECT_LE(opensAt(*goal), level < 15 ? level + 2 : level) << task->F_title;
      // Whoever has done the goal has reached the level it needed, so later tasks are measured
      // from there. A goal that asks for a level raises it directly: after "reach 15", level is 15
      // at least.
      level = std::max({level, opensAt(*goal), goal->F_type == Counted::Level ? goal->f_comp_num : 0});
    }
  }
}

// With a price for one plot more, the game would go on offering land when there is none left.
TEST_F(CoreContent, HasAPriceForEachPlot) {
  constexpr int plot = BuildingType::weijiesuodikuai;
  const TownDrawing map = TownDrawing::read(readFile("content/Data/home.town").value());
  // Counts the cells of the drawn map on which such a plot stands. The unlock table must have
  // exactly as many rows for this type, neither more nor fewer.
  const auto plots = std::ranges::count_if(
      map.cells, [](const TownDrawing::Cell& cell) { return cell.thing("building") == plot; });
  EXPECT_EQ(BuildingUnlockJsonData::buildingUnlockNumDic.at(std::to_string(plot)).size(), plots);
}

// A skill for a building that nobody can build is none.
TEST_F(CoreContent, TeachesHeroesWhatTheyCanUse) {
  for (const auto& [hero, stars] : HeroStarJsonData::dataDic)
    for (const auto& [star, row] : *stars) {
      need("t_skill_describe", SkillDescribeJsonData::dataDic, {row->F_skill_id});
      // 0 means that the hero has no such relation, and no row is needed.
      if (row->F_hero_relation_main)
        need("t_hero_relation_main", HeroRelationMainJsonData::dataDic, {row->F_hero_relation_main});
      // Two dashes part the fields, so splitting at one dash leaves an empty piece between them:
      // "more", "", "1", "", "103:104" and so on. Hence the buildings are piece 4, and at() throws
      // if the text is too short.
      const std::vector<std::string> skill = split(row->f_property, '-');  // "more--1--103:104--240:1"
      for (const std::string& building : split(skill.at(4), ':'))
        need(row->F_hero_name.c_str(), BuildingUnlockJsonData::buildingUnlockNumDic, {building});
    }
  EXPECT_THAT(missing, IsEmpty());
}

// Buffs and vouchers speed up all that players have built: a new workshop is easily left out of their lists.
TEST_F(CoreContent, SpeedsUpEveryWorkshop) {
  // Numbers of rows in t_buff. Adding privilege to one of the first three gives its privileged
  // counterpart: 103 becomes 123.
  constexpr int fields = 101, farms = 102, factories = 103, privilege = 20, everywhere = 110, savesTime = 1;
  for (const auto& [id, entry] : MenuIconJsonData::dataDic) {
    if (!isWorkshop(id)) continue;
    const bool field = id == BuildingType::gengdi;  // it stands at once: only its crops take time
    const bool factory = BuildingBaseData::getItemData(id)->F_code_type == Tarn::Ids::BUILDING_CODE::FACTORY;
    // The order of the questions matters: whatever is neither field nor factory is looked up among
    // the farms.
    const int own = field ? fields : factory ? factories : farms;
    // A factory has to be in the lists of 103, 123 and 110, a field in those of 101, 121 and 110.
    for (const int buff : {own, own + privilege, everywhere})
      if (!std::ranges::count(BuffJsonData::getItemData(buff)->BuildingList(), id))
        missing.insert(str("building ", id, " in t_buff ", buff));
    // Two vouchers at least for a workshop, which takes time both to build and to work; a field
    // needs only one, for its crops.
    if (ItemTimeRepayJsonData::getItemDataByFunc(savesTime, id, 0).size() < (field ? 1 : 2))
      missing.insert(str("building ", id, " in t_item_time_repay"));
  }
  EXPECT_THAT(missing, IsEmpty());
}

TEST_F(CoreContent, SellsInTheMarketWhatIsMade) {
  // Recipes whose building is no workshop are left out. For the others goodsGroup must give a
  // number above 0, or the market has no place for the good.
  for (const auto& [item, recipe] : SynthesisJsonData::dataForIDDic)
    if (isWorkshop(recipe->F_building))
      EXPECT_GT(goodsGroup(item), 0) << recipe->F_name << ": no counter for " << recipe->F_building
                                     << " in server/goodsPrices.cpp, or no price";
}

// The market shows all cards that let it earn more, and the fishing ground all baits.
TEST_F(CoreContent, GivesEachCardAndEachBait) {
  constexpr int bait = 64;
  // Item ids as texts, since column() gives texts; numbers are turned into texts before they are
  // compared. Of the level pass only the free rewards count, so that nobody has to pay for the
  // pass to get a card or a bait.
  std::set<std::string> given;
  for (const std::string& item : column("t_shop", "F_item_id")) given.insert(item);
  for (const json& level : Tables::file("server/levelPass.json"))
    for (const auto& [item, count] : costOf(level["free"])) given.insert(std::to_string(item));
  for (const auto& [id, card] : ItemJsonData::scoreDataDic)
    EXPECT_TRUE(given.contains(std::to_string(id))) << card->F_name;
  // Items that aren't baits pass at once; only for baits does the second half decide.
  for (const auto& [id, item] : ItemJsonData::dataDic)
    EXPECT_TRUE(item->F_type != bait || given.contains(std::to_string(id))) << item->F_name;
}

// What nothing counts is never done, and neither is what the player can't find.
TEST_F(CoreContent, KnowsWhatTasksCountAndWhereTheyLead) {
  for (const auto& [id, goal] : TaskCompJsonData::dataDic) {
    // A kind of goal without a name in Counted is one that nothing counts.
    EXPECT_FALSE(Counted::names().name(goal->F_type).empty()) << "nothing counts what " << id << " asks for";
    const int place = goal->f_comp_jump;  // 0 where the player needn't go anywhere
    EXPECT_TRUE(!place || TaskJump::knows(place)) << "no way leads to " << place << " of " << id;
  }
}

// What a task names: a building, an item, or nothing.
static std::string nameIn(const TaskCompJsonData& goal) {
  // The kind of the goal decides whether this is a building's type or an item's id. A number
  // without a row gives a text such as "item 77", which the task's sentence won't contain, so the
  // caller's check fails. An item of 0 gives an empty text, which is found in every sentence: such
  // goals mean no particular item.
  const int thing = goal.f_Jump_comparisonvalue;
  switch (goal.F_type) {
    case Counted::Owned: {
      const auto building = BuildingBaseData::getItemData(thing);
      return building ? building->F_name : str("building ", thing);
    }
    case Counted::Gained:
    case Counted::Made:
    case Counted::Planted:
    case Counted::Sold:
    case Counted::Caught: {
      const auto item = ItemJsonData::getItemData(thing);
      return item ? item->F_name : thing ? str("item ", thing) : "";
    }
  }
  return "";
}

// A good that was renamed, or a number that was changed, would live on in the sentence that tells it.
TEST_F(CoreContent, AsksInWordsForWhatIsCounted) {
  for (const auto& [id, task] : TaskBaseJsonData::dataDic) {
    const std::vector<std::string> texts = split(task->F_describe, ';');
    // Sentence i belongs to goal i. A count of 1 needn't be written out, but from 2 on the figure
    // itself must be in the sentence.
    for (size_t i = 0; i < task->ConList().size(); ++i) {
      const auto goal = TaskCompJsonData::getItemData(task->ConList()[i]);
      ASSERT_TRUE(goal) << "t_task_comp " << task->ConList()[i];
      EXPECT_THAT(texts.at(i), HasSubstr(nameIn(*goal))) << id;
      if (goal->f_comp_num > 1) EXPECT_THAT(texts[i], HasSubstr(std::to_string(goal->f_comp_num))) << id;
    }
  }
  // The title of an exchange has to name the goods of both sides, those given and those received.
  for (const json& offer : Tables::rows("t_exchange"))  // "小麦换木板"
    for (const char* goods : {"f_cost_item", "f_gain_item"})
      for (const auto& [item, count] : costOf(offer[goods]))
        EXPECT_THAT(offer["F_title"].get<std::string>(), HasSubstr(ItemJsonData::getItemData(item)->F_name));
}

// A new level closes all windows, also the one that a lesson has just had opened.
TEST_F(CoreContent, PaysNoExperienceForOpeningAWindow) {
  for (const json& step : Tables::rows("t_guide"))
    if (costOf(step.value("F_reward", "")).contains(ItemId::experience))
      EXPECT_THAT(step.value("F_Act", ""), Not(HasSubstr("Opened"))) << step["id"];
}

// What a new town has in ruins can only be repaired.
TEST_F(CoreContent, SendsNobodyToBuildWhatLiesInRuins) {
  constexpr int buildMenu = 1000;
  Standing town;
  beginAnew(town);
  std::set<int> ruins;
  // Takes the types of all buildings that beginAnew puts into a new town. A task that asks for one
  // of them mustn't lead to the build menu.
  for (const auto& [id, one] : town.buildings) ruins.insert(one.type);
  for (const auto& [id, goal] : TaskCompJsonData::dataDic)
    EXPECT_FALSE(goal->f_comp_jump == buildMenu && ruins.contains(goal->f_Jump_comparisonvalue)) << id;
}

TEST_F(CoreContent, HasAFileForEachSound) {
  // The table doesn't say whether a name is an effect or music, so either folder will do. A gap is
  // reported under the effects.
  for (const std::string& name : column("t_sound_effect", "f_effect"))
    if (!Catalogue::exists("audio/se/" + name + ".mp3") && !Catalogue::exists("audio/bgm/" + name + ".mp3"))
      missing.insert("content/audio/se/" + name + ".mp3");
  EXPECT_THAT(missing, IsEmpty());
}

TEST_F(CoreContent, HasAPictureForEveryName) {
  for (const auto& [id, item] : ItemJsonData::dataDic) {
    // The type picks the atlas: 21 and 24 are among the hero heads, 60 to 69 among the fishing
    // icons, all others in ItemAtlas. Only these others need the small "60x60" picture as well.
    const bool head = item->F_type == 21 || item->F_type == 24,
               fishing = item->F_type >= 60 && item->F_type < 70;
    needSprite(head      ? "UI/Hero/heros/HeroHeadAtlas"
               : fishing ? "UI/Icons/FishingIconAtlas"
                         : "UI/Icons/ItemAtlas",
               item->F_picture);
    if (!head && !fishing) needSprite("UI/Icons/LitterItemAtlas", item->F_picture + "60x60");
    // Four pictures of growth for each item of this type, numbered from _0 to _3.
    if (item->F_type == 1)
      for (int stage = 0; stage < 4; ++stage)
        needSprite("Map/Crop/CropGrowAtlas", str(item->F_picture, "_", stage));
  }
  const std::string buildings = "Map/Building/Weather/BuildingAtlas";
  for (const auto& [id, building] : BuildingBaseData::dataDic) {
    // Building 601 alone needs no picture under F_prefab in this atlas; the other pictures are
    // asked of it, too.
    if (id != 601) needSprite(buildings, building->F_prefab);
    needSprite(buildings, building->F_unlocked_prefab);
    needSprite("UI/Icons/Tip", building->F_prefab);
    // Only buildings that name an animation need a template for it.
    const std::string moving = str("Prefab/Map/Buildings/spine/", building->F_prefab, ".prefab");
    if (!building->F_spine_animation.empty() && !Assets::prefab(moving)) missing.insert(moving);
    // One picture for each size of ground plan: a building of 2 by 3 needs "2x3".
    needSprite("Map/Building/BuildingModelAtlas", str(building->F_size_x, "x", building->F_size_y));
    // F_fence is the number of kinds: with 2, the pictures end in _01_01 and _01_02; with 0, the
    // loop asks for none.
    for (int kind = 1; kind <= building->F_fence; ++kind)
      needSprite(buildings, str(building->F_prefab, "_01_0", kind));
  }
  // The model at star 1 stands for the hero; the skin is looked up under that name in the figure
  // shared by all.
  for (const auto& [hero, stars] : HeroStarJsonData::dataDic)
    needSkin("folk", HeroStarJsonData::star(hero, 1)->F_hero_model);
  for (const std::string& rod : column("t_fish_pole", "id"))
    needSkin("rod", ItemJsonData::getItemData(needWholeNumber(rod))->F_spine);
  // Six kinds in two states each, so twelve pictures, from weijiesuodikuai0 to
  // weijiesuodikuai5_unlock.
  for (int kind = 0; kind < 6; ++kind)
    for (const char* state : {"", "_unlock"}) needSprite(buildings, str("weijiesuodikuai", kind, state));
  needSprite(buildings, "weijiesuodikuaijiesuo");
  needSprite("UI/Icons/BuildingMenuAtlas", "chaichu");
  needSprite("UI/Hero/heros/HeroHeadAtlas", "TX_default");
  // The boards run from 1 to 7, the last one included.
  for (int board = 1; board <= 7; ++board) needSprite("UI/signin/itemBoardAtlas", str("qdwpk_", board));
  for (const char* headline : {"light_achieven", "LevelIcon", "expanIcon"})
    needSprite("UI/Factory/FactoryMessage", headline);

  // Columns whose texts are names of sprites, each with the atlas it is looked up in. Since
  // column() skips empty cells, a row without a picture is no gap. A new column with pictures only
  // needs a line here.
  const struct {
    const char *table, *column, *atlas;
  } columns[] = {{"t_menu_icon", "icon", "UI/Icons/BuildingMenuAtlas"},
                 {"t_menu_icon", "menu_icon", "UI/Icons/BuildingMenuAtlas"},
                 {"t_market_container", "container_icon", "UI/Icons/FurnitureIcon"},
                 {"t_market_container", "container_state_empty", "UI/Market/Ver2/Furniture"},
                 {"t_market_container", "container_state_full", "UI/Market/Ver2/Furniture"},
                 {"t_task_comp", "f_icon", "UI/Icons/TaskTypeIconAtlas"},
                 {"t_hero_star", "F_hero_icon", "UI/Hero/heros/HeroHeadAtlas"},
                 {"t_hero_star", "F_hero_model", "UI/Hero/heros/HerosAtlas"},
                 {"t_hero_star", "F_hero_mark", "UI/Hero/heros/HeroTypeAtlas"},
                 {"t_hero_star", "F_quality", "UI/WorkingSite/RolesystemNew/heroTitleAtlas"},
                 {"t_default_head", "F_url", "UI/Hero/heros/HeroHeadAtlas"},
                 {"t_buff", "icon", "UI/Privilege"},
                 {"t_monthly_card", "F_icon", "UI/Activity/MonthlyCard/Icons"},
                 {"t_goods_exchange", "F_goods_icon", "UI/Exchange/ExchangeIconAtlas"},
                 {"t_goods_exchange", "F_goods_photo", "UI/Exchange/ExchangeIconAtlas"}};
  for (const auto& one : columns)
    for (const std::string& name : column(one.table, one.column)) needSprite(one.atlas, name);
  EXPECT_THAT(missing, IsEmpty());
}
