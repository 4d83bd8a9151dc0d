// The town, from the login to the way home from a friend's.
#include "building/UBuildingManager.h"
#include "core/UserData.h"
#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/scene.h"
#include "game/Friend.pb.h"
#include "net/NetManager.h"
#include "net/send.h"
#include "server/accounts.h"
#include "startup/FrameEntry.h"
#include "startup/LoginSession.h"
#include "tests/support/play.h"
#include "ui/MainButtonUi.h"

using Tarn::UserData;

class Town : public Play {
 protected:
  void SetUp() override {
    ASSERT_TRUE(Catalogue::open(programFolder() / "content"));
    Assets::setRoot("Assets/Velmora/Res/");
    FrameEntry::Entry().LoadData();
    frames(3);
    Account& account = server.of<Accounts>().addReady("xiaomai", "secret");
    LoginSession::token = account.gameToken = "token";
    LoginSession::initListener();
    server.player(account.id).name = "云上小镇";
    ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([] { return UserData::userId != 0; }));
    Scene::load("MapScene");
    frames();
    ASSERT_TRUE(until([] { return MainButtonUi::_instance && !coverShown(); }, 60));
  }
  static bool coverShown() { return bool(seen("fadeCover")); }
};

TEST_F(Town, AppearsWithItsBuildingsAndItsButtons) {
  EXPECT_GT(UBuildingManager::buildingObjectsList.size(), 200);
  picture("town");
  click("角色");
  frames(1);
  picture("town_window");
  EXPECT_TRUE(seen("这里正在建设中"));
  click("close");
  frames(1);
  EXPECT_FALSE(seen("这里正在建设中"));
}

TEST_F(Town, ShowsAFriendsTownAndLeadsHomeAgain) {
  const size_t own = UBuildingManager::buildingObjectsList.size();
  protocol::VisitPlayerReq visit;
  visit.set_playerid(9001);
  Net::send(MSG::VisitPlayerReq, visit);
  ASSERT_TRUE(until([] { return UserData::IsVisitor && !coverShown(); }, 60));
  EXPECT_NE(UBuildingManager::buildingObjectsList.size(), own);
  picture("town_visit");
  click("回家");
  ASSERT_TRUE(until([] { return !UserData::IsVisitor && !coverShown(); }, 60));
  EXPECT_EQ(UBuildingManager::buildingObjectsList.size(), own);
}
