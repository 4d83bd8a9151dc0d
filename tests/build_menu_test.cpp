// The build menu, and what the player paints and lays in the town with it.
#include "badges/RedDotSystem.h"
#include "building/UBuildingCell.h"
#include "building/UBuildingWindow.h"
#include "core/LoadExcelData.h"
#include "engine/capture.h"
#include "engine/image.h"
#include "engine/scripts.h"
#include "engine/text.h"
#include "map/BottomBarControl.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"
#include "server/ground.h"
#include "server/items.h"
#include "server/player.h"
#include "task/Guide.h"
#include "tests/support/town.h"

using Tarn::UPavementManager;
using Tarn::URoadManager;
using Tarn::UTerrainManager;
using testing::Each;

class BuildMenu : public InTown {
 protected:
  void choose(const std::string& category, const std::string& entry) {
    click("btnBuild");
    click(category);
    click(entry);
    frames(0.5f);
  }
  void lookAt(Cell cell) {
    CameraManager::instance->moveMainCameraToPosition(
        Vec3{UTerrainManager::instance->calMapPos(cell.x, cell.y)}, nullptr, 0.1f);
    frames(0.3f);
  }
  static Vec2 onScreen(Cell cell) {
    return CameraManager::instance->MainCamera->toScreen(
        UTerrainManager::instance->calMapPos(cell.x, cell.y));
  }
  // The finger goes from cell to cell.
  void draw(const std::vector<Cell>& cells) {
    Input::touch(0, TouchPhase::Began, onScreen(cells[0]));
    frames();
    for (const Cell cell : cells) {
      Input::touch(0, TouchPhase::Moved, onScreen(cell) + Vec2{1, 0});
      frames();
    }
    Input::touch(0, TouchPhase::Ended, onScreen(cells.back()));
    frames();
  }
  // What lies there, in the game.
  static std::vector<int> roads(const std::vector<Cell>& cells) {
    std::vector<int> types;
    for (const Cell cell : cells) {
      const auto tile = URoadManager::Instance()->RoadTileMatrix().get(cell);
      types.push_back(tile ? tile->RoadType() : 0);
    }
    return types;
  }
  static std::vector<int> ground(const std::vector<Cell>& cells) {
    std::vector<int> types;
    for (const Cell cell : cells) types.push_back(UTerrainManager::instance->getMapdata()[cell].type);
    return types;
  }

  const std::vector<Cell> meadow{{60, 62}, {61, 62}, {62, 62}, {62, 63}, {62, 64}};
};

TEST_F(BuildMenu, ARoadIsDrawnAndStaysForGood) {
  lookAt(meadow[2]);
  choose("道路", "柏油路");
  EXPECT_FALSE(seen("btnBuild"));
  draw(meadow);
  picture("road_drawn");
  EXPECT_THAT(roads(meadow), Each(0)) << "only a preview";
  click("cancel");
  EXPECT_TRUE(seen("btnBuild"));
  frames(1);
  EXPECT_THAT(roads(meadow), Each(0));

  choose("道路", "柏油路");
  draw(meadow);
  drag(Canvas::all().front()->toScreen(seen("cancel")->worldPosition().xy()), {0, 200});  // slips off it
  click("confirm");
  frames(1);
  EXPECT_THAT(roads(meadow), Each(12));
  EXPECT_EQ(player.of<Ground>().ways.size(), meadow.size());
  EXPECT_TRUE(seen("btnBuild"));
  picture("road_laid");
  logInAgain(account);
  EXPECT_THAT(roads(meadow), Each(12));

  lookAt(meadow[2]);
  click("btnBuild");
  click("道路");
  click("拆除");
  frames(0.5f);
  draw({meadow[0], meadow[1]});
  picture("road_marked");
  click("confirm");
  frames(1);
  EXPECT_THAT(roads(meadow), testing::ElementsAre(0, 0, 12, 12, 12));
  EXPECT_EQ(player.of<Ground>().ways.at({60, 62}), 0);
}

TEST_F(BuildMenu, GroundAndPavementAreLaidTheSameWay) {
  lookAt(meadow[2]);
  choose("地形", "水面");
  draw(meadow);
  picture("ground_drawn");
  click("confirm");
  frames(1);
  EXPECT_THAT(ground(meadow), Each(int(TerrainTileType::Water)));

  const auto floors = [] { return Scene::find("Pavement")->childCount(); };
  const int before = floors();
  choose("地砖", "红砖");
  const std::vector<Cell> terrace{{64, 62}, {65, 62}, {65, 63}};
  draw(terrace);
  draw({{60, 62}});  // in the water
  picture("pavement_drawn");
  click("confirm");
  frames(1);
  EXPECT_EQ(floors(), before + 3);
  logInAgain(account);
  EXPECT_THAT(ground(meadow), Each(int(TerrainTileType::Water)));
  EXPECT_EQ(floors(), before + 3);

  // The menu wouldn't offer it.
  UTerrainManager::instance->SwitchDrawType(int(TerrainTileType::Snow));
  player.of<Profile>().level = 9;
  lookAt(meadow[2]);
  UTerrainManager::instance->StartTerrainEditMode();
  draw(terrace);
  UTerrainManager::instance->ConfirmOperation();
  frames(1);
  EXPECT_THAT(ground(terrace), Each(int(TerrainTileType::Grass)));
}

// On a slow line a floor is drawn where the road doesn't lie yet.
TEST_F(BuildMenu, OnlyTheLastWayLiesOnACell) {
  lookAt(meadow[0]);
  server.setDelay(3);
  for (const auto& [category, entry] : {std::pair("道路", "柏油路"), {"地砖", "红砖"}}) {
    choose(category, entry);
    draw({meadow[0]});
    click("confirm");
  }
  server.setDelay(0);
  frames(5);
  EXPECT_TRUE(UPavementManager::Instance()->PavementMatrix().get(meadow[0]));
  EXPECT_THAT(roads({meadow[0]}), Each(0));
}

// A new level is celebrated over the drawing, and a lesson is due.
TEST_F(BuildMenu, WhoDrawsIsNotDisturbed) {
  constexpr int signsIn = 80;
  constexpr Cell street{41, 46};
  const auto view = [] { return CameraManager::instance->MainCamera->object().position(); };
  int level = player.of<Profile>().level;
  for (const auto& [category, entry] : {std::pair("地形", "水面"), {"道路", "柏油路"}, {"地砖", "红砖"}}) {
    lookAt(street);
    choose(category, entry);
    command(str("level ", ++level));
    ASSERT_TRUE(until([] { return bool(seen("太棒了")); }, 5));
    Guide::guidelist.erase(signsIn);
    for (frames(1); seen("太棒了"); frames(1)) click("太棒了");
    const Vec3 before = view();
    draw({street, {41, 48}, {41, 50}});
    EXPECT_EQ(view(), before) << category << ": the map follows the finger";
    pass(12);
    EXPECT_FALSE(Guide::guiding) << category;
    click("cancel");
  }
  EXPECT_TRUE(until([] { return Guide::guiding; }, 12));
}

TEST_F(BuildMenu, ScriptsMayEndADrawing) {
  Scripts scripts;
  scripts.run(R"(hotfix('URoadManager.CancelRoadOperation', function(self)
                   self.isRoadAddMode = false
                   URoadManager.OnExitRoadEditMode()
                 end))",
              "");
  choose("道路", "柏油路");
  click("cancel");
  frames(1);
  EXPECT_TRUE(MainButtonUi::townIsFree());
}

// Who has looked something up may tap beside its window to leave it.
TEST_F(BuildMenu, NothingIsDrawnByOpeningAWindowOrBesideIt) {
  lookAt({54, 54});
  const struct {
    const char *category, *entry;
    Cell from;
  } brushes[] = {{"道路", "柏油路", {60, 62}}, {"地砖", "红砖", {60, 64}}, {"地形", "水面", {60, 66}}};
  for (const auto& [category, entry, from] : brushes) {
    choose(category, entry);
    draw({from, from + Cell{1, 0}});
    click("headImg");
    frames(1);
    draw(meadow);
    draw({meadow[2]});
    click("close");
    frames(1);
    click("confirm");
    frames(1);
  }
  EXPECT_EQ(player.of<Ground>().ways.size(), 4u);
  EXPECT_EQ(player.of<Ground>().kinds.size(), 2u);
}

TEST_F(BuildMenu, TheGroundAnswersToATap) {
  const auto tapAt = [&](Cell cell) {
    lookAt(cell);
    Input::touch(0, TouchPhase::Began, onScreen(cell));
    frames();
    Input::touch(0, TouchPhase::Ended, onScreen(cell));
    frames(0.2f);
  };
  tapAt(meadow[2]);
  EXPECT_TRUE(seen("tapGround"));
  picture("ground_tapped");
  frames(1);
  EXPECT_FALSE(seen("tapGround"));
  tapAt({30, 50});  // in the lake
  EXPECT_TRUE(seen("tapWater"));
}

TEST_F(BuildMenu, SaysWhatTheLevelAllowsAndWhatItCosts) {
  const auto cell = [](const std::string& name) {
    const Ref<SceneObject> found = seen(name);
    return found->get<UBuildingCell>() ? found->get<UBuildingCell>() : found->inParents<UBuildingCell>();
  };
  const auto shows = [&](const std::string& name, const std::string& text) {
    for (const Text* one : cell(name)->object().inChildren<Text>())
      if (one->text() == text && one->active()) return true;
    return false;
  };
  click("btnBuild");
  click("工厂");
  frames(0.5f);
  EXPECT_TRUE(shows("饲料厂", "1/2"));
  EXPECT_TRUE(shows("糕点店", "1/1"));
  EXPECT_TRUE(shows("果汁厂", "15级解锁"));
  click("糕点店");
  EXPECT_TRUE(seen("达到已有上限"));
  picture("build_menu_factories");

  const Vec2 mill =
      cell("饲料厂")->object().inParents<Canvas>()->toScreen(cell("饲料厂")->object().worldRect().center());
  Input::touch(0, TouchPhase::Began, mill);
  frames(0.8f);
  picture("build_menu_cost");
  EXPECT_TRUE(seen("costRoot") && seen("30秒"));
  Input::touch(0, TouchPhase::Ended, mill);
  frames(0.2f);
  EXPECT_FALSE(seen("costRoot"));
  EXPECT_FALSE(UBuildingManager::isEditMode) << "that was no tap";

  command("item 2 -19900");
  click("饲料厂");
  EXPECT_TRUE(seen("材料不足，长按建筑图标查看所需物品"));
  EXPECT_TRUE(seen("btnBack2MainList"));
  command("item 2 1000");
  click("饲料厂");
  frames(2);
  EXPECT_TRUE(UBuildingManager::isEditMode);
  EXPECT_FALSE(seen("btnBack2MainList"));
  picture("build_menu_placing");
  click("cancel");
  EXPECT_TRUE(seen("btnBuild"));
}

TEST_F(BuildMenu, MarksWhatIsNewUntilItIsSeen) {
  using Key = Pim::RedDotDefine;
  const auto count = [](Key key) { return Pim::RedDotSystem::mRedDotLogicDic.at(key).redDotCount; };
  const auto look = [&](const std::string& category) {
    click("btnBuild");
    click(category);
  };
  command("level 8");
  EXPECT_EQ(count(Key::BUilding_Factory), 1) << "there may be a second mill";
  look("工厂");
  EXPECT_EQ(count(Key::BUilding_Factory), 0);
  EXPECT_TRUE(seen("饲料厂")->inParents<UBuildingCell>()->object().findDeep("redDotItem")->active());
  click("close");
  look("种养");
  click("close");
  EXPECT_EQ(count(Key::BUilding_Breed), 0);

  command("level 9");
  EXPECT_EQ(count(Key::BUilding_Breed), 1) << "and a second henhouse";
  EXPECT_EQ(count(Key::BUilding_Factory), 0);
}

TEST_F(BuildMenu, TasksLeadToTheirEntry) {
  MainButtonUi::_instance->OpenGenrepanel();
  UBuildingWindow::instance->onClickMainButton(MenuIconJsonData::getItemData(8109));
  frames(1);
  picture("build_menu_task");
  const Ref<SceneObject> snowman = seen("雪人");
  EXPECT_TRUE(snowman->inParents<UBuildingCell>()->object().findDeep("select")->active());
  click(snowman);
  frames(2);
  EXPECT_EQ(UBuildingManager::currentType, 8109);
}

// One field follows the other, up to what the level allows.
TEST_F(BuildMenu, FieldsAreLaidInRows) {
  const auto fields = [] { return UBuildingManager::gengdiList.size(); };
  const size_t before = fields();
  choose("种养", "耕地");
  for (size_t laid = 1; laid <= 2; ++laid) {
    frames(2);
    picture(str("fields_", laid));
    click("confirm");
    frames(1);
    EXPECT_EQ(fields(), before + laid);
  }
  EXPECT_FALSE(UBuildingManager::isEditMode);
  EXPECT_TRUE(seen("btnBuild"));
  EXPECT_EQ(UBuildingManager::GengDiRedDotIdle.size(), fields()) << "the hint at idle land knows them";
}

// Each button of the designers' bar leads to its panel, and each end of an edit back to the bar.
TEST_F(BuildMenu, DesignersHaveABarOfTheirOwn) {
  Input::key("F11", true);
  frames();
  Input::key("F11", false);
  picture("designers");
  for (int round = 0; round < 2; ++round)
    for (const auto& [mode, kind] :
         {std::pair("地形", "tile_sand"), {"道路", "roadGravel"}, {"地砖", "brickRed"}}) {
      frames(0.5f);
      click(mode);
      EXPECT_FALSE(seen("bar")) << mode;
      frames(0.5f);
      click(kind);
      EXPECT_TRUE(CameraManager::instance->IsUsingUI) << mode;
      if (round) picture(str("designers_", kind));
      frames(0.5f);
      click("cancel");
      EXPECT_TRUE(seen("bar") && !seen("confirm")) << mode;
    }
  frames(0.5f);
  click("建筑");
  EXPECT_TRUE(UBuildingManager::isEditMode);
  frames(0.5f);
  click("cancel");
  EXPECT_TRUE(seen("bar") && !UBuildingManager::isEditMode);

  const auto press = [this] {
    Input::key("F11", true);
    frames();
    Input::key("F11", false);
    frames();
  };
  press();
  EXPECT_FALSE(seen("bar"));
  Tarn::UserData::IsVisitor = true;
  press();
  EXPECT_FALSE(seen("bar")) << "a friend's ground is not the player's";
}
