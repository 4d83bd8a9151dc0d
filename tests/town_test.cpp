// The town as the player lives in it: from the lifted cover to a friend's town and back, through a lost
// connection, and to another player's login.
#include "core/AssetsConf.h"
#include "core/tables/building.h"
#include "engine/figure.h"
#include "game/BuildingMsg.pb.h"
#include "map/LoadingData.h"
#include "map/ULevelArea.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/news.h"
#include "server/ground.h"
#include "server/player.h"
#include "tests/support/otherPlayer.h"
#include "tests/support/places.h"
#include "ui/WindowManager.h"

using Manager = UBuildingManager;
using Tarn::UserData;
using Type = BuildingType;

using Town = InTown;

TEST_F(Town, AppearsWithEverythingThatItsPlayerHas) {
  EXPECT_EQ(drawn(), owned(player));
  EXPECT_GT(Manager::weijiesuoList.size(), 9);
  std::set<int> kinds;
  for (const auto& [id, one] : Manager::buildingDic) kinds.insert(one->buildingType);
  for (const auto& [type, row] : BuildingBaseData::dataDic) {
    const bool decoration = type > 8000;
    const bool hasNoDoor = type == Type::shougongfang || type == Type::yutang || type == Type::fengmichang;
    EXPECT_TRUE(decoration || hasNoDoor || kinds.contains(type))
        << "there is no " << std::string(row->F_name);
  }
  picture("town");

  const Vec2 before = CameraManager::instance->MainCamera->object().position().xy();
  drag({960, 540}, {-500, 200});
  EXPECT_GT(CameraManager::instance->MainCamera->object().position().x, before.x + 3);
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());  // what lay under the finger stays closed
  CameraManager::instance->MainCamera->halfHeight = 26;
  frames();
  picture("town_far");
}

// One thumb rests on the map, and slips while the other one presses a button.
TEST_F(Town, TakesTwoThumbs) {
  const Vec2 map = Screen::size() * Vec2{0.4f, 0.35f}, button = middleOf(*seen("特权"));
  Input::touch(0, TouchPhase::Began, map);
  frames();
  Input::touch(1, TouchPhase::Began, button);
  frames();
  Input::touch(0, TouchPhase::Moved, map + Vec2{100, 0});
  frames();
  Input::touch(1, TouchPhase::Ended, button);
  Input::touch(0, TouchPhase::Ended, map + Vec2{100, 0});
  frames(1);
  EXPECT_FALSE(MainButtonUi::_instance->checkNoneWindow());
}

TEST_F(Town, OpensTheWindowsOfItsBuildings) {
  for (const int type : {Type::shipinjiagongchang, Type::danjichang, Type::cangku, Type::shangdian,
                         Type::kuaidizhan, Type::gaotie}) {
    const Ref<UBuilding> building = Manager::buildingforTypeDic.at(type);
    goTo(building);
    tap(*building);
    frames(1);
    EXPECT_FALSE(MainButtonUi::_instance->checkNoneWindow()) << building->object().name;
    picture("town_window");
    MainButtonUi::_instance->CloseAllWnd();
    frames(1);
    ASSERT_TRUE(MainButtonUi::_instance->checkNoneWindow());
  }
}

TEST_F(Town, ShowsAFriendsTownAndLeadsHomeAgain) {
  const Places own = drawn();
  command("visit");
  ASSERT_TRUE(until([] { return UserData::IsVisitor && !covered(); }, 60));
  EXPECT_EQ(drawn(), owned(server.player(neighbour)));
  EXPECT_NE(drawn(), own);
  picture("town_visit");
  ASSERT_TRUE(until([] { return bool(seen("Tip")); }, 1)) << "visitors are greeted with a help text";
  MainButtonUi::_instance->CloseWindowUI(WindowType::Help);
  frames(0.5f);
  click("回家");
  ASSERT_TRUE(until([] { return !UserData::IsVisitor && !covered(); }, 60));
  EXPECT_EQ(drawn(), own);
}

// Over what the designers laid: a floor in the place of a street, a street in the place of a floor, and
// neither.
TEST_F(Town, KeepsTheWaysThatThePlayerHasChanged) {
  constexpr Cell street{41, 46}, floor{24, 51}, bare{42, 46};
  Tarn::URoadManager& roads = *Tarn::URoadManager::Instance();
  Tarn::UPavementManager& floors = *Tarn::UPavementManager::Instance();
  roads.StartRoadEdit(false);
  for (const Cell cell : {street, bare}) roads.TryMarkRoadToErease(cell);
  roads.ConfirmRoadOperation();
  frames(1);
  floors.StartPavementEdit(false);
  floors.MarkTileForDelete(floor);
  floors.ConfirmOperation();
  frames(1);
  floors.SwitchDrawType(21);
  floors.StartPavementEdit(true);
  floors.TryDrawAt(street);
  floors.ConfirmOperation();
  frames(1);
  roads.SwitchDrawType(12);
  roads.StartRoadEdit(true);
  roads.TryAddRoadAt(floor);
  roads.ConfirmRoadOperation();
  frames(1);

  const auto ways = [&] {  // the road and the pavement of each cell
    std::vector<std::pair<int, int>> all;
    for (const Cell cell : {street, floor, bare}) {
      const auto road = Tarn::URoadManager::Instance()->RoadTileMatrix()[cell];
      const auto pavement = Tarn::UPavementManager::Instance()->PavementMatrix()[cell];
      all.emplace_back(road ? road->RoadType() : 0, pavement ? pavement->Type() : 0);
    }
    return all;
  };
  const auto laid = testing::ElementsAre(std::pair(0, 21), std::pair(12, 0), std::pair(0, 0));
  EXPECT_THAT(ways(), laid);
  command("visit");
  ASSERT_TRUE(until([] { return UserData::IsVisitor && !covered(); }, 60));
  command("home");
  ASSERT_TRUE(until([] { return !UserData::IsVisitor && !covered(); }, 60));
  EXPECT_THAT(ways(), laid) << "after a visit";
  MainButtonUi::_instance->CloseAllWnd();
  frames(1);
  logInAgain(account);
  EXPECT_THAT(ways(), laid) << "after another login";
}

// What the player draws is still there when the connection is, and can be confirmed then.
TEST_F(Town, KeepsADrawingWhileTheConnectionIsLost) {
  Tarn::URoadManager& roads = *Tarn::URoadManager::Instance();
  constexpr Cell cell{60, 62};
  roads.SwitchDrawType(12);
  roads.StartRoadEdit(true);
  roads.TryAddRoadAt(cell);
  server.game().setAway(true);
  server.game().drop();
  ASSERT_TRUE(until([] { return !Net::Connection::socket()->isConnected(); }));
  roads.ConfirmRoadOperation();
  frames(2);
  log.clear();
  server.game().setAway(false);
  const auto isLogin = [](const std::string& line) { return line.ends_with("登录成功"); };
  ASSERT_TRUE(until([&] { return std::ranges::any_of(log, isLogin); }, 60));
  frames(3);
  roads.ConfirmRoadOperation();
  EXPECT_TRUE(until([&] { return bool(roads.RoadTileMatrix()[cell]); }, 5));
  EXPECT_FALSE(roads.isRoadAddMode);
}

TEST_F(Town, HasBackOnlyWhatTheServerWasNotToldToTakeAway) {
  constexpr Cell street{41, 46}, bare{42, 46}, floor{24, 51};
  Tarn::URoadManager& roads = *Tarn::URoadManager::Instance();
  Tarn::UPavementManager& floors = *Tarn::UPavementManager::Instance();
  for (const Cell cell : {bare, street}) {
    roads.StartRoadEdit(false);
    roads.TryMarkRoadToErease(cell);
    roads.ConfirmRoadOperation();
    frames(1);
    server.game().silent = true;  // the later requests are lost
  }
  floors.StartPavementEdit(false);
  floors.MarkTileForDelete(floor);
  floors.ConfirmOperation();
  frames(1);
  EXPECT_FALSE(roads.RoadTileMatrix()[street] || floors.PavementMatrix()[floor]);
  server.game().silent = false;
  server.game().drop();
  EXPECT_TRUE(until([&] { return roads.RoadTileMatrix()[street] && floors.PavementMatrix()[floor]; }, 30));
  EXPECT_FALSE(roads.RoadTileMatrix()[bare]);
}

// He taps ✓ until the line stands again, and the server tells what lay there before.
TEST_F(Town, WhatIsTakenAwayRightBehindABreakStaysAway) {
  constexpr Cell road{60, 62}, floor{24, 51};
  player.of<Ground>().ways = {{{road.x, road.y}, 12}, {{floor.x, floor.y}, 22}};
  server.game().drop();
  Tarn::URoadManager& roads = *Tarn::URoadManager::Instance();
  Tarn::UPavementManager& floors = *Tarn::UPavementManager::Instance();
  ASSERT_TRUE(until([&] { return roads.RoadTileMatrix()[road] && floors.PavementMatrix()[floor]; }, 30));
  roads.StartRoadEdit(false);
  roads.TryMarkRoadToErease(road);
  server.setDelay(1);
  server.game().drop();
  ASSERT_TRUE(until([] { return !Net::lineStands(); }));
  ASSERT_TRUE(until([] { return Net::lineStands(); }));
  roads.ConfirmRoadOperation();
  pass(1);
  floors.StartPavementEdit(false);
  floors.MarkTileForDelete(floor);
  floors.ConfirmOperation();
  EXPECT_FALSE(roads.RoadTileMatrix()[road] || floors.PavementMatrix()[floor]);
  frames(8);
  EXPECT_FALSE(roads.RoadTileMatrix()[road] || floors.PavementMatrix()[floor]);
}

TEST_F(Town, OpensMoreOfItsLandWithTheLevel) {
  const auto look = [&](const std::string& name) {
    CameraManager::instance->MainCamera->object().setPosition({20, -36, -200});
    frames();
    picture(name);
  };
  const auto clouds = [] {
    int all = 0;
    for (const Ref<SceneObject>& area : Scene::find("Areas")->children()) all += area->child(0).active();
    return all;
  };
  const int before = clouds();
  look("town_clouds");
  command("level 14");
  ASSERT_TRUE(until([] { return bool(seen("太棒了")); }, 5));
  frames(4);
  EXPECT_EQ(clouds(), before) << "they go when the player looks";
  click("太棒了");
  frames(1.5f);
  look("town_clouds_drift");
  ASSERT_TRUE(until([] { return bool(seen("解锁了新的地图区域")); }, 5));
  EXPECT_EQ(clouds(), before - 1);
  look("town_clouds_gone");
}

TEST_F(Town, LiesUnderNoCloudsWhereThePlayerHasOpenedIt) {
  constexpr Cell land{45, 74};
  const SceneObject& areas = *Scene::find("Areas");
  const auto cloud = [&]() -> const SceneObject* {
    for (const Ref<SceneObject>& area : areas.children())
      if (area->get<ULevelArea>()->Coord() == land && area->child(0).active()) return &area->child(0);
    return nullptr;
  };
  ASSERT_TRUE(cloud());
  protocol::SceneLockBuildingReq request;
  request.set_id(UBuildingManager::buildingCoordList.at(land)->id);
  Net::send(request);
  frames(6);
  EXPECT_FALSE(cloud());

  server.player(neighbour).of<Profile>().level = 10;
  command("visit");
  ASSERT_TRUE(until([] { return UserData::IsVisitor && !covered(); }, 60));
  EXPECT_TRUE(cloud()) << "he hasn't";
  ASSERT_TRUE(until([] { return bool(seen("Tip")); }, 1));
  MainButtonUi::_instance->CloseWindowUI(WindowType::Help);
  frames(0.5f);
  click("回家");
  ASSERT_TRUE(until([] { return !UserData::IsVisitor && !covered(); }, 60));
  EXPECT_FALSE(cloud());
}

// Winter comes with the year, or when a tester wants it.
TEST_F(Town, WearsSnowInWinter) {
  EXPECT_EQ(LoadingData::weathId / 100 * 100, int(WeatherConfig::Weath::autumn));
  command("weather 101");
  logInAgain(account);
  EXPECT_EQ(LoadingData::weathId, int(WeatherConfig::Weath::snow));
  EXPECT_TRUE(seen("snowEffectNode"));
  const Ref<UBuilding> mill = UBuildingManager::buildingforTypeDic.at(BuildingType::siliaochang);
  const auto roof = mill->spineObj->inChildren<Figure>().front()->data->skins.at("siliaochang")[0].sprite;
  const auto winter = Assets::load<Atlas>(AssetsConf::assetPath + AssetsConf::buildingWinterPath);
  EXPECT_EQ(roof, winter->get("siliaochang_house")) << "also on houses that move";
  picture("town_winter");
}

TEST_F(Town, LeadsHomeFromAVisitOnWhichTheConnectionWasLost) {
  const Places own = drawn();
  command("visit");
  ASSERT_TRUE(until([] { return UserData::IsVisitor && !covered(); }, 60));
  const auto lost = Net::Connection::socket();
  server.game().drop();
  ASSERT_TRUE(until([&] { return Net::Connection::socket() != lost; }, 60));
  frames(1);
  EXPECT_EQ(drawn(), owned(server.player(neighbour)));
  MainButtonUi::_instance->CloseWindowUI(WindowType::Help);  // it greets visitors
  frames(0.5f);
  click("回家");
  ASSERT_TRUE(until([] { return !UserData::IsVisitor && !covered(); }, 60));
  EXPECT_EQ(drawn(), own);
}

TEST_F(Town, TakesInWhatHasChangedWhileTheConnectionWasLost) {
  const Ref<UBuilding> shop = Manager::buildingforTypeDic.at(Type::shangdian);
  auto& buildings = player.of<Standing>().buildings;
  Tarn::MsgManager::KeyMsgOver = false;  // a visit has been asked for, and the answer is lost
  server.game().drop();
  buildings[shop->id].x += 1;
  buildings[77] = {Type::yutang, 60, 66};
  ASSERT_TRUE(until([] { return bool(Manager::building(77)); }, 60));
  EXPECT_EQ(drawn(), owned(player));
  ASSERT_TRUE(shop) << "the town was built anew";
  EXPECT_FALSE(covered());
  EXPECT_TRUE(Tarn::MsgManager::KeyMsgOver);
}

// The list of activities, for which the town waits, is lost with the second loss of the connection.
TEST_F(Town, KeepsItsBuildingsWhenTheConnectionIsLostTwice) {
  const Places own = drawn();
  server.setDelay(1);
  log.clear();
  server.game().drop();
  ASSERT_TRUE(until([&] { return std::ranges::count(log, "==========> request activities "); }, 60));
  server.game().drop();
  frames(30);
  EXPECT_EQ(drawn(), own);
  EXPECT_FALSE(covered());
}

// On a slow line the player presses again, and the second answer finds the town that it leads to.
TEST_F(Town, OpensAfterTwoPressesOnTheWayHome) {
  command("visit");
  ASSERT_TRUE(until([] { return UserData::IsVisitor && !covered(); }, 60));
  frames(2);
  MainButtonUi::_instance->CloseWindowUI(WindowType::Help);  // it greets visitors
  server.setDelay(4);
  click("回家");
  frames(2.6f);
  click("回家");
  ASSERT_TRUE(until([] { return !UserData::IsVisitor && covered(); }, 60));
  frames(20);
  EXPECT_FALSE(covered());
  EXPECT_EQ(drawn(), owned(player));
}

TEST_F(Town, BelongsToWhoeverLogsIn) {
  Account& other = server.of<Accounts>().addReady("fisher", "old-net");
  Player& fisher = server.player(other.id);
  fisher.name = "渔村";
  fisher.of<Standing>().take("neighbour");
  fisher.of<Ground>().take("neighbour");
  logInAgain(other);
  EXPECT_EQ(drawn(), owned(fisher));
  EXPECT_TRUE(seen("渔村"));
}

class UnfinishedTown : public Town {
 protected:
  void SetUp() override { comeIn(); }
};

TEST_F(UnfinishedTown, IsNotAwaitedForEver) {
  ASSERT_TRUE(until([] { return Scene::find("Road") != nullptr; }));
  Scene::find("Road")->destroy();
  ASSERT_TRUE(until([] { return bool(seen("小镇加载失败，请重新登录")); }, 90));
  frames(1);
  picture("town_failed");
  click("确定");
  EXPECT_TRUE(until([] { return Scene::current() == "LaunchScene"; }));
}

// The connection breaks off before the town stands, each time a little later.
class TownOnItsWay : public UnfinishedTown, public testing::WithParamInterface<float> {};
INSTANTIATE_TEST_SUITE_P(After, TownOnItsWay, testing::Values(0.05f, 0.2f, 0.35f, 0.6f, 1.5f));

TEST_P(TownOnItsWay, AppearsAllTheSame) {
  frames(GetParam());
  server.game().drop();
  ASSERT_TRUE(until([] { return !covered(); }, 90));
  EXPECT_EQ(drawn(), owned(player));
}

TEST_F(Town, IsNotLeftForALoginThatWasGivenUp) {
  const auto logins = [&] { return std::ranges::count(log, "发送消息：LoginReq"); };
  server.setDelay(6);
  Net::NetManager::instance->ToCloseTest();
  const auto before = logins();
  ASSERT_TRUE(until([&] { return logins() > before; }, 30));
  server.setDelay(0);  // the next login overtakes this one
  Net::NetManager::instance->ToCloseTest();
  ASSERT_TRUE(until([&] { return logins() > before + 1; }, 5.5f));
  frames(10);
  EXPECT_TRUE(Net::Connection::socket()->isConnected());
}

TEST_F(Town, IsPlayedOnOneDeviceAtATime) {
  const std::string why = "账号在其他设备登录";
  Net::NetManager::instance->ToCloseTest();
  frames(10);
  ASSERT_TRUE(Net::Connection::socket()->isConnected());
  EXPECT_FALSE(seen(why)) << "a line that was lost is nobody else's";

  account.gameToken = "of the other device";
  OtherPlayer device(server.game().port(), account.gameToken);
  ASSERT_TRUE(until([&] { return bool(seen(why)); }, 5));
  frames(10);
  EXPECT_FALSE(Net::Connection::socket()->isConnected()) << "it has come back";
  device.ask("ChangeNameReq", "name: \"新名字\"");
  EXPECT_THAT(device.news(), testing::HasSubstr("ChangeNameRes"));
  click("btnOK");
  EXPECT_TRUE(until([] { return Scene::current() == "LaunchScene"; }));
}
