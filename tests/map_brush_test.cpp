// The player's brushes for roads and for the ground.
#include <set>

#include "engine/files.h"
#include "engine/spriteRenderer.h"
#include "tests/support/ground.h"

using testing::HasSubstr;

class MapBrush : public GroundTest {
 protected:
  using Cells = std::set<std::pair<int, int>>;

  void SetUp() override {
    GroundTest::SetUp();
    build();
    view().object().setPosition({22, -48.5f, -200});
  }
  static Vec2 at(int x, int y) { return onScreen({x, y}); }

  static Cells previews() {
    Cells cells;
    for (const Tarn::UTileRoad* tile : Scene::find("Road")->inChildren<Tarn::UTileRoad>())
      if (tile->OffsetRenderOrder()) cells.insert({tile->IntCoord().x, tile->IntCoord().y});
    return cells;
  }
};

TEST_F(MapBrush, ARoadGrowsAndShrinksAtItsEnds) {
  const struct {
    const char* what;
    std::vector<Cell> touched;
    Cells path;
  } cases[] = {
      {"step by step", {{60, 62}, {60, 63}, {60, 64}}, {{60, 62}, {60, 63}, {60, 64}}},
      {"and back", {{60, 62}, {60, 63}, {60, 64}, {60, 63}}, {{60, 62}, {60, 63}}},
      {"back to the first cell", {{60, 62}, {60, 63}, {60, 62}}, {{60, 62}}},
      {"the end again", {{60, 62}, {60, 63}, {60, 63}}, {{60, 62}, {60, 63}}},
      {"a single cell begins elsewhere", {{60, 62}, {62, 64}}, {{62, 64}}},
      {"not across a corner", {{60, 62}, {60, 63}, {61, 64}}, {{60, 62}, {60, 63}}},
      {"at its beginning", {{60, 62}, {60, 63}, {60, 61}}, {{60, 61}, {60, 62}, {60, 63}}},
      {"shorter at its beginning",
       {{60, 62}, {60, 63}, {60, 64}, {60, 65}, {60, 63}},
       {{60, 63}, {60, 64}, {60, 65}}},
      {"through itself",
       {{60, 62}, {60, 63}, {61, 63}, {61, 62}, {62, 62}, {62, 63}, {61, 63}},
       {{60, 62}, {60, 63}, {61, 63}, {61, 62}, {62, 62}, {62, 63}}},
      {"not over a road, nor in the sea", {{54, 50}, {5, 5}, {99, 3}, {-1, 0}}, {}},
  };
  roads().SwitchDrawType(12);
  for (const auto& [what, touched, path] : cases) {
    roads().StartRoadEdit(true);
    for (const Cell cell : touched) roads().TryAddRoadAt(cell);
    EXPECT_EQ(previews(), path) << what;
    roads().CancelRoadOperation();
    EXPECT_EQ(previews(), Cells()) << what;
  }
}

TEST_F(MapBrush, AQuickStrokeLeavesNoGaps) {
  roads().SwitchDrawType(12);
  roads().StartRoadEdit(true);
  finger(TouchPhase::Began, at(60, 62));
  finger(TouchPhase::Moved, at(60, 66));
  finger(TouchPhase::Ended, at(62, 66));
  EXPECT_EQ(previews(), (Cells{{60, 62}, {60, 63}, {60, 64}, {60, 65}, {60, 66}, {61, 66}, {62, 66}}));
}

// What the server tells meanwhile is laid, and nothing else; the player goes on with the chosen road.
TEST_F(MapBrush, NewsLeaveTheDrawnRoadAlone) {
  roads().SwitchDrawType(13);
  roads().StartRoadEdit(true);
  for (const Cell cell : {Cell{60, 62}, {60, 63}, {60, 64}}) roads().TryAddRoadAt(cell);
  SceneWayRes news;
  for (const int y : {64, 66}) {
    SceneWay& told = *news.add_datas();
    told.set_x(60), told.set_y(y), told.set_way(11);
  }
  LoadingData::roadData = std::make_shared<SceneWayRes>(news);
  frames(2);
  EXPECT_EQ(previews(), (Cells{{60, 62}, {60, 63}}));
  EXPECT_TRUE(roads().RoadTileMatrix().get({60, 64}) && roads().RoadTileMatrix().get({60, 66}));
  EXPECT_FALSE(roads().RoadTileMatrix().get({60, 63}));
  roads().TryAddRoadAt({61, 62});
  EXPECT_EQ(roads().drawType, 13);
}

TEST_F(MapBrush, PaintedGroundCanBeTakenBack) {
  const auto look = [] {
    std::vector<std::pair<Sprite, bool>> pictures;
    for (const SpriteRenderer* one : Scene::find("Terrain")->inChildren<SpriteRenderer>())
      if (one->active()) pictures.push_back({one->sprite, one->flipX});
    return pictures;
  };
  const auto before = look();
  finger(TouchPhase::Began, at(58, 60));
  terrain().SwitchDrawType(int(TerrainTileType::Sand));
  terrain().StartTerrainEditMode();
  finger(TouchPhase::Ended, at(58, 60));
  EXPECT_EQ(look(), before) << "the touch that chose the sand paints nothing";

  tap(at(60, 62));
  finger(TouchPhase::Began, at(61, 62));
  for (const int x : {62, 63, 62}) finger(TouchPhase::Moved, at(x, 62));
  finger(TouchPhase::Ended, at(62, 62));
  EXPECT_NE(look(), before);
  const Cell painted{60, 62};
  EXPECT_EQ(terrain().getMapdata()[painted].type, int(TerrainTileType::Grass)) << "the server decides";
  terrain().CancelOperation();
  EXPECT_EQ(look(), before);
  EXPECT_FALSE(camera().IsUsingUI);
}

TEST_F(MapBrush, ADrawingMayBeginWhereTheLastOneEnded) {
  const auto corner = [] { return terrain().TerrainTiles()[{60, 62}]->CornerTypes()[1]; };
  for (const auto ground : {TerrainTileType::Sand, TerrainTileType::Dirt}) {
    terrain().SwitchDrawType(int(ground));
    terrain().StartTerrainEditMode();
    tap(at(60, 62));
    EXPECT_EQ(corner(), ground);
    terrain().CancelOperation();
  }
}

// Without a connection nobody can be asked.
TEST_F(MapBrush, ADrawingStaysOpenUntilTheServerHasHeardOfIt) {
  roads().SwitchDrawType(12);
  roads().StartRoadEdit(true);
  roads().TryAddRoadAt({60, 62});
  roads().ConfirmRoadOperation();
  EXPECT_EQ(previews(), (Cells{{60, 62}}));
  roads().CancelRoadOperation();

  const auto corner = [] { return terrain().TerrainTiles()[{60, 62}]->CornerTypes()[1]; };
  terrain().SwitchDrawType(int(TerrainTileType::Sand));
  terrain().StartTerrainEditMode();
  tap(at(60, 62));
  terrain().ConfirmOperation();
  EXPECT_EQ(corner(), TerrainTileType::Sand);
  terrain().updateTerrain();  // the connection is back, and the ground is built anew
  frames(150);
  EXPECT_EQ(corner(), TerrainTileType::Sand);
  terrain().CancelOperation();
  EXPECT_EQ(corner(), TerrainTileType::Grass);
}

TEST_F(MapBrush, DesignersGetTheLayersAsSpreadsheets) {
  terrain().WriteExcel("ground.xlsx", "ground & sea");
  roads().WriteExcel("roads.xlsx", "roads");
  const std::string ground = readFile(dataFolder() / "ground.xlsx").value();
  EXPECT_TRUE(ground.starts_with("PK\3\4"));
  EXPECT_THAT(ground, HasSubstr("name=\"ground &amp; sea\""));
  EXPECT_THAT(ground, HasSubstr("<t>invisible</t>"));
  EXPECT_THAT(ground,
              HasSubstr("<row><c><v>60</v></c><c><v>62</v></c><c><v>3</v></c><c t=\"b\"><v>0</v></c></row>"));
}
