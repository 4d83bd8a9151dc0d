// The ground that the player sees: where things lie, what they look like, and what stays when another town is
// shown.
#include "core/UserData.h"
#include "engine/scripts.h"
#include "engine/spriteRenderer.h"
#include "game/Player.pb.h"
#include "map/BackGroudManager.h"
#include "map/ULevelArea.h"
#include "tests/support/ground.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class MapGround : public GroundTest {
 protected:
  static std::shared_ptr<Texture> shoot(const std::string& name, Vec2 at, float halfHeight) {
    view().object().setPosition({at, -200});
    view().halfHeight = halfHeight;
    const auto picture = captureScreen();
    picture->save("build/shots/ground_" + name + ".png");
    return picture;
  }

  // What the server tells: cells with their way type or kind of ground.
  using Told = std::vector<std::tuple<int, int, int>>;
  static void tellGround(const Told& corners) {
    SceneTexturesRes news;
    for (const auto& [x, y, type] : corners) {
      SceneTexturesDatas& told = *news.add_datas();
      told.set_x(x), told.set_y(y), told.set_textures(type);
    }
    LoadingData::terrainAlterData = std::make_shared<SceneTexturesRes>(news);
  }
  static void tellWays(std::shared_ptr<const SceneWayRes>& waiting, const Told& cells) {
    SceneWayRes news;
    for (const auto& [x, y, way] : cells) {
      SceneWay& told = *news.add_datas();
      told.set_x(x), told.set_y(y), told.set_way(way);
    }
    waiting = std::make_shared<SceneWayRes>(news);
  }

  static int roadAt(int x, int y) {
    const auto tile = roads().RoadTileMatrix().get({x, y});
    return tile ? tile->RoadType() : 0;
  }
  static int pavementAt(int x, int y) {
    const auto tile = pavement().PavementMatrix().get({x, y});
    return tile ? tile->Type() : 0;
  }
  static int groundAt(int x, int y) { return terrain().getMapdata()[{x, y}].type; }

  // The names of the pictures that a tile shows, with "<" for a mirrored one.
  static std::vector<std::string> looks(const Component& tile) {
    std::vector<std::string> names;
    for (const SpriteRenderer* picture : tile.object().inChildren<SpriteRenderer>())
      if (picture->active() && picture->sprite)
        names.push_back(picture->sprite->name + (picture->flipX ? "<" : ""));
    return names;
  }
};

TEST_F(MapGround, LooksLikeATown) {
  build();
  shoot("home", {0, -47}, 7);
  shoot("harbour", {27, -58}, 9);
  shoot("lake", {-24, -40}, 7);
  shoot("beach", {-35, -55}, 4);
  shoot("fields", {-33, -50}, 8);

  BackGroudManager::instance->clouds->setActive(false);  // by chance one hides what is looked at
  const auto picture = shoot("all", {-2, -49.5f}, 26);
  const auto color = [&](int x, int y) {
    const Vec2 at = onScreen({x, y});
    const uint32_t pixel = picture->pixels().at(int(at.x), 1080 - int(at.y));
    return Color{float(pixel & 255) / 255, float(pixel >> 8 & 255) / 255, float(pixel >> 16 & 255) / 255};
  };
  const auto isNear = [](Color a, Color b, float within = 0.12f) {
    return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < within;
  };
  const Color water{0.49f, 0.8f, 0.91f}, grass{0.6f, 0.82f, 0.4f}, dirt{0.85f, 0.73f, 0.54f},
      red{0.87f, 0.6f, 0.49f};
  EXPECT_TRUE(isNear(color(20, 70), water, 0.4f));  // with its waves
  EXPECT_TRUE(isNear(color(50, 35), grass));
  EXPECT_TRUE(isNear(color(35, 37), dirt));
  EXPECT_TRUE(isNear(color(48, 53), red));  // the middle of the square
}

TEST_F(MapGround, ATouchFindsTheCellWhoseTileIsDrawnThere) {
  for (const Cell cell : {Cell{47, 52}, Cell{41, 46}, Cell{50, 50}})
    for (const Vec2 aside : {Vec2{0, 0}, Vec2{0.9f, 0}, Vec2{-0.9f, 0}, Vec2{0, 0.45f}, Vec2{0, -0.45f}}) {
      tap(view().toScreen(terrain().calMapPos(cell.x, cell.y) + aside));
      const Vec3 found = CameraManager::ScreenPosToGround({});
      EXPECT_EQ(Vec3(float(cell.x), 0, float(cell.y)), found) << aside.x << " " << aside.y;
    }
}

TEST_F(MapGround, RoadsLeadToTheirNeighbours) {
  roads().startInit(false);
  frames(120);
  // Far out at sea nothing else lies: a cross with a bend.
  for (const Cell cell : {Cell{5, 5}, Cell{4, 5}, Cell{6, 5}, Cell{5, 4}, Cell{5, 6}, Cell{6, 6}})
    roads().createRoadAt(cell, 11);
  const auto look = [&](int x, int y) { return looks(*roads().RoadTileMatrix()[{x, y}]); };
  EXPECT_THAT(look(5, 5), ElementsAre("roadGravel_1111_street"));
  EXPECT_THAT(look(4, 5), ElementsAre("roadGravel_0001_street<"));  // leads to x + 1
  EXPECT_THAT(look(5, 4), ElementsAre("roadGravel_1000_street<"));  // to y + 1
  EXPECT_THAT(look(6, 6), ElementsAre("roadGravel_0110_street<"));  // to x - 1 and y - 1
  EXPECT_THAT(look(5, 6), ElementsAre("roadGravel_0011_street"));

  roads().createRoadAt({0, 0}, 12);
  EXPECT_THAT(look(0, 0), ElementsAre("roadAsphalt_0000_street"));
  EXPECT_FALSE(roads().createRoadAt({99, 5}, 12));
}

// Far out at sea nothing else lies.
TEST_F(MapGround, ShoresHaveSandAndSurf) {
  build();
  enum { sand = 1, dirt = 2, grass = 3, water = 4 };
  const struct {
    std::array<int, 4> corners;  // top, right, bottom, left
    std::vector<std::string> looks;
    std::vector<int> surfaces;
  } cases[] = {
      {{water, water, water, water}, {}, {4}},
      {{water, sand, sand, water}, {"Tile_Sand_0110", "shallow_0110", "foam_0110"}, {4, 1}},
      // Between grass and water there is sand, and a shape that the atlas lacks is drawn as in a mirror.
      {{water, water, grass, grass},
       {"Tile_Sand_0110<", "Tile_Grass_0110<", "shallow_0011", "foam_0011"},
       {4, 3}},
      {{grass, dirt, grass, dirt}, {"Tile_Grass_1010", "Tile_Dirt_0101"}, {2, 3}},
  };
  for (int x = 4; const auto& [corners, expected, surfaces] : cases) {
    constexpr int y = 5;
    tellGround(
        {{x - 1, y, corners[0]}, {x, y, corners[1]}, {x, y - 1, corners[2]}, {x - 1, y - 1, corners[3]}});
    terrain().checkInit();
    const UTerrainTile& tile = *terrain().TerrainTiles()[{x, y}];
    EXPECT_EQ(looks(tile), expected);
    EXPECT_EQ(tile.SupplySurface(), surfaces);
    x += 4;
  }
}

TEST_F(MapGround, ScriptsReadItCellByCell) {
  build();
  Scripts scripts;
  const auto answer = [&](const std::string& question) {
    return scripts.run("return Tarn.UTerrainManager.instance:" + question, "test").at(0).whole();
  };
  EXPECT_EQ(answer("getMapdata()['50 40'].type"), int(TerrainTileType::Grass));
  EXPECT_EQ(answer("TerrainTiles()['5 5']:CornerTypes()[1]"), int(TerrainTileType::Water));
}

TEST_F(MapGround, InWinterSnowLiesOnLockedLand) {
  LoadingData::weathId = 101;
  build();
  EXPECT_THAT(looks(*terrain().TerrainTiles()[{30, 64}]), Contains("Tile_Snow_0000"));
  EXPECT_THAT(looks(*terrain().TerrainTiles()[{50, 40}]), Not(Contains(HasSubstr("Snow"))));
  int shores = 0;
  for (const Ref<UTerrainTile>& tile : terrain().TerrainTiles()) {
    if (!tile || !std::ranges::count(tile->SupplySurface(), int(TerrainTileType::Water))) continue;
    const auto seen = looks(*tile);
    shores += std::ranges::any_of(seen, [](const std::string& one) { return one.starts_with("Tile_Snow"); });
    EXPECT_THAT(seen, Not(Contains("Tile_Snow_0000"))) << "it lies on the sea";
  }
  EXPECT_GT(shores, 0);
  shoot("winter", {-14, -35}, 9);
}

TEST_F(MapGround, TakesInWhatTheServerTells) {
  build();
  // Cells beyond the map, and ways that no table knows, change nothing.
  tellGround({{10, 10, 3}, {10, 10, 1}, {99, 3, 3}, {-1, 0, 3}});
  tellWays(LoadingData::roadData, {{41, 46, 0}, {42, 46, 12}, {10, 10, 13}, {99, 0, 11}, {9, 9, 77}});
  tellWays(LoadingData::pavementData, {{47, 52, 0}, {48, 52, 24}, {10, 10, 21}, {0, -1, 21}});
  const auto replaced = pavement().PavementMatrix()[{48, 52}];
  frames(2);
  EXPECT_EQ(groundAt(10, 10), 1);
  EXPECT_THAT((std::vector{roadAt(41, 46), roadAt(42, 46), roadAt(10, 10), roadAt(9, 9)}),
              ElementsAre(0, 12, 13, 0));
  EXPECT_THAT((std::vector{pavementAt(47, 52), pavementAt(48, 52), pavementAt(10, 10)}),
              ElementsAre(0, 24, 21));
  EXPECT_FALSE(replaced);  // the old floor is gone, not hidden under the new one
  EXPECT_FALSE(LoadingData::terrainAlterData || LoadingData::roadData || LoadingData::pavementData);
}

TEST_F(MapGround, AReconnectionKeepsTheTownAndAVisitShowsAnother) {
  build();
  tellGround({{50, 40, 2}});
  tellWays(LoadingData::roadData, {{50, 40, 12}, {41, 46, 0}});
  tellWays(LoadingData::pavementData, {{51, 40, 21}, {47, 52, 0}});
  frames(2);
  const auto changes = [&] {
    return std::vector{groundAt(50, 40), roadAt(50, 40), roadAt(41, 46), pavementAt(51, 40),
                       pavementAt(47, 52)};
  };
  EXPECT_THAT(changes(), ElementsAre(2, 12, 0, 21, 0));

  terrain().updateTerrain();
  frames(150);
  EXPECT_THAT(changes(), ElementsAre(2, 12, 0, 21, 0));

  // The friend's changes come before the ground is built anew, and belong to the friend's town alone.
  auto visited = std::make_shared<PlayerMsg>();
  visited->set_playerid(7);
  Tarn::UserData::TargetFriend = visited;
  Tarn::UserData::IsVisitor = true;
  tellGround({{52, 40, 1}});
  frames(2);
  EXPECT_EQ(groundAt(52, 40), 3);
  terrain().updateTerrain();
  frames(150);
  EXPECT_THAT(changes(), ElementsAre(3, 0, 11, 0, 22));
  EXPECT_EQ(groundAt(52, 40), 1);
}

TEST_F(MapGround, AReconnectionWhileTheTownIsBuiltStartsAnew) {
  Tarn::CommonVariable::resetOver();
  terrain().startInit();
  frames(5);
  terrain().updateTerrain();
  frames(3);
  terrain().updateTerrain();
  frames(200);
  EXPECT_TRUE(terrain().initover && pavement().initover && roads().initover);
  EXPECT_EQ(roadAt(41, 46), 11);
  EXPECT_LE(Tarn::CommonVariable::initleft, 4) << "each layer has told once that it stands";
}

TEST_F(MapGround, WhatCanStandWhere) {
  build();
  const std::vector<int> land{1, 2, 3, 5};
  const auto buildable = [&](Vec2 at, std::optional<std::vector<int>> surfaces, int size = 1) {
    return terrain().getBuildable(at, surfaces, size, size);
  };
  EXPECT_TRUE(buildable({50, 40}, land));
  EXPECT_FALSE(buildable({5, 5}, land));  // at sea
  EXPECT_TRUE(buildable({5, 5}, std::vector{4}));
  EXPECT_FALSE(buildable({50, 40}, std::vector<int>{}));
  EXPECT_TRUE(buildable({5, 5}, std::nullopt));
  EXPECT_FALSE(buildable({25, 61}, std::nullopt));  // in the locked woods
  EXPECT_FALSE(buildable({99, 0}, std::nullopt));
  EXPECT_TRUE(terrain().isWalterPostion(5, 5));
  EXPECT_FALSE(terrain().isWalterPostion(50, 40));
}

TEST_F(MapGround, ThePlayerChoosesCellsForPavement) {
  build();
  const SceneObject& tiles = *Scene::find("Pavement");
  const int before = tiles.childCount();
  const auto startWith = [&](bool add) {
    finger(TouchPhase::Began, onScreen({50, 47}));
    pavement().SwitchDrawType(23);
    pavement().StartPavementEdit(add);
    finger(TouchPhase::Ended, onScreen({50, 47}));  // belongs to the menu still
  };

  startWith(true);
  EXPECT_TRUE(camera().IsUsingUI);
  finger(TouchPhase::Began, onScreen({49, 48}));
  for (const Cell cell : {Cell{50, 48}, Cell{51, 48}, Cell{50, 48}})
    finger(TouchPhase::Moved, onScreen(cell));
  finger(TouchPhase::Ended, onScreen({52, 48}));
  EXPECT_EQ(tiles.childCount(), before + 4);
  tap(onScreen({54, 50}));  // a road lies there
  EXPECT_EQ(tiles.childCount(), before + 4);
  pavement().CancelOperation();
  frames(1);
  EXPECT_EQ(tiles.childCount(), before);
  EXPECT_FALSE(camera().IsUsingUI);

  startWith(false);
  tap(onScreen({47, 52}));
  tap(onScreen({47, 52}));
  tap(onScreen({50, 47}));  // nothing to take away
  pavement().StartErasePavement();
  EXPECT_EQ(pavementAt(47, 52), 22) << "marked, and still there";
  pavement().ConfirmOperation();
  EXPECT_EQ(pavementAt(47, 52), 22) << "nobody has heard of it";
  EXPECT_TRUE(pavement().isPavementEreaseMode) << "the player can try again";

  // The server changes what the player has marked.
  tellWays(LoadingData::pavementData, {{47, 52, 24}});
  frames(1);
  pavement().CancelOperation();
  EXPECT_FALSE(camera().IsUsingUI);
  EXPECT_EQ(pavementAt(47, 52), 24);
}

TEST_F(MapGround, CloudsDriftAwayFromOpenedLand) {
  build();
  SceneObject& place = Scene::root().addChild("area");
  place.setWorldPosition(terrain().calMapPos(48, 52));
  ULevelArea& area = place.add<ULevelArea>();
  area.init({48, 52}, {4, 4}, 3);
  shoot("clouds", {0, -47}, 7);
  area.unlock();
  frames(60, 0.05f);
  EXPECT_TRUE(place.child(0).active());
  frames(15, 0.05f);
  EXPECT_FALSE(place.child(0).active());
}
