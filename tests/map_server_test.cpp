// The player's changes of the ground, and what the server makes of them.
#include "core/DataManager.h"
#include "core/LoadExcelData.h"
#include "core/UserData.h"
#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/scene.h"
#include "map/CameraManager.h"
#include "map/UPavementManager.h"
#include "map/UTerrainManager.h"
#include "net/NetManager.h"
#include "server/accounts.h"
#include "server/ground.h"
#include "server/player.h"
#include "startup/LoginSession.h"
#include "tests/support/play.h"

using testing::ElementsAre;
using testing::Pair;

class MapServer : public Play {
 protected:
  void SetUp() override {
    ASSERT_TRUE(Catalogue::open(programFolder() / "content"));
    SceneObject& services = Scene::keptRoot().addChild("LoadGD");
    services.add<DataManager>();
    LoadExcelData::LoadGameData();
    ASSERT_TRUE(until([] { return LoadExcelData::finished; }));

    Account& account = server.of<Accounts>().addReady("xiaomai", "secret");
    LoginSession::token = account.gameToken = "token of the test";
    LoginSession::initListener();
    ASSERT_TRUE(services.add<Net::NetManager>().connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([] { return Tarn::UserData::userId != 0; }));

    copy(*Assets::prefab("Prefab/Map/Ground.prefab"));
    frames();
    Tarn::UTerrainManager::instance->startInit();
    ASSERT_TRUE(until([&] { return pavement().initover; }));
  }
  static Tarn::UPavementManager& pavement() { return *Tarn::UPavementManager::Instance(); }
  Ground& ground() { return server.player(Tarn::UserData::userId).of<Ground>(); }
};

TEST_F(MapServer, KeepsThePavementThatThePlayerLays) {
  pavement().SwitchDrawType(23);
  pavement().StartPavementEdit(true);
  EXPECT_TRUE(pavement().TryDrawAt({50, 47}));
  EXPECT_TRUE(pavement().TryDrawAt({51, 47}));
  pavement().ConfirmOperation();
  frames(1);
  EXPECT_THAT(ground().ways, ElementsAre(Pair(Pair(50, 47), 23), Pair(Pair(51, 47), 23)));

  pavement().StartPavementEdit(false);
  pavement().MarkTileForDelete({47, 52});
  pavement().ConfirmOperation();
  EXPECT_FALSE(pavement().PavementMatrix().get({47, 52}));
  frames(1);
  EXPECT_EQ(ground().ways[std::pair(47, 52)], 0);
}

// The old floor lies there until a new one takes its place, and some aren't for everybody yet.
TEST_F(MapServer, RefusesAFloorAndLeavesTheOldOne) {
  server.player(Tarn::UserData::userId).of<Profile>().level = 1;
  constexpr Cell square{47, 52};
  const auto floor = pavement().PavementMatrix()[square];
  pavement().SwitchDrawType(24);
  pavement().StartPavementEdit(true);
  EXPECT_TRUE(pavement().TryDrawAt(square));
  pavement().ConfirmOperation();
  frames(1);
  EXPECT_TRUE(ground().ways.empty());
  EXPECT_TRUE(floor && pavement().PavementMatrix()[square] == floor);
}

TEST_F(MapServer, TheNeighbourHasAnotherTown) {
  Ground neighbour;
  neighbour.take("neighbour");
  EXPECT_EQ(neighbour.kinds[std::pair(47, 52)], int(TerrainTileType::Water));
  EXPECT_EQ(neighbour.ways[std::pair(47, 52)], 0);
  EXPECT_EQ(neighbour.ways[std::pair(41, 50)], 12);
  EXPECT_FALSE(neighbour.kinds.contains({5, 5}));
}
