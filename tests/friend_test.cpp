// Friends: finding them, being asked, visiting and helping them, and parting again.
#include "social/Friend.h"

#include "building/UBuilding.h"
#include "building/UBuildingWindow.h"
#include "core/PlayerPrefsOverride.h"
#include "engine/inputField.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/Chat.pb.h"
#include "game/Friend.pb.h"
#include "game/General.pb.h"
#include "map/LoadingData.h"
#include "map/URoadManager.h"
#include "map/brush.h"
#include "net/MsgManager.h"
#include "production/CropManager.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/otherPlayer.h"
#include "tests/support/served.h"
#include "tests/support/town.h"
#include "toast/GetItem.h"
#include "toast/ToastManager.h"
#include "ui/WindowManager.h"

using Tarn::UserData;
using testing::HasSubstr;

class Friends : public InTown {
 protected:
  static constexpr int peachFerry = neighbour + 1;

  void openWindow() {
    click("btnFriend");
    frames(1);
  }
  void ask(const std::string& code) {
    click("btnAdd");
    type("idInput", code);
    click("btnSend");
    frames(0.3f);
  }
  void arrive() {
    ASSERT_TRUE(until([] { return covered(); }, 3));
    ASSERT_TRUE(until([] { return !covered(); }, 60));
  }
  static std::string text(const char* name) { return seen(name)->get<Text>()->text(); }
};

TEST_F(Friends, AreFoundVisitedAndHelped) {
  openWindow();
  EXPECT_EQ(text("friendnum"), "好友数量:0/20");
  picture("friend_none");
  click("btnAdd");
  type("idInput", " 9002 ");
  picture("friend_add");
  click("btnSend");
  ASSERT_TRUE(until([] { return bool(seen("桃花渡")); }, 2));
  EXPECT_TRUE(seen("好友申请已发送"));
  EXPECT_EQ(text("friendnum"), "好友数量:1/20");
  picture("friend_list");

  click("btnVisit");
  arrive();
  ASSERT_TRUE(UserData::IsVisitor);
  EXPECT_EQ(UserData::TargetFriend->playerid(), peachFerry);
  EXPECT_EQ(text("townName"), "桃花渡");
  EXPECT_TRUE(seen("剩余帮助次数：<color=#9dbf3b>10</color>"));
  ASSERT_TRUE(until([] { return bool(seen("Tip")); }, 1)) << "the first visit is explained";
  frames(0.5f);
  picture("friend_first_visit");
  click(seen("Tip")->parent()->findDeep("close"));
  frames(1);
  click("btnShow");
  frames(1);
  EXPECT_TRUE(seen("没有其他好友可以拜访")) << "the host is not in the list";
  picture("friend_visit");
  click("btnHide");
  frames(1);

  click("btnGoHelp");
  frames(1);
  ASSERT_FALSE(UBuildingManager::helpBuilding.empty());
  const Ref<UBuilding> field = UBuildingManager::helpBuilding.front();
  const double coins = player.of<Bag>().count(Bag::Coin);
  press(CameraManager::instance->MainCamera->toScreen(field->helpGengDi->find("place")->worldPosition()));
  EXPECT_GT(player.of<Bag>().count(Bag::Coin), coins);
  EXPECT_TRUE(seen("剩余帮助次数：<color=#9dbf3b>9</color>"));
  picture("friend_helped");

  click("btnHome");
  arrive();
  EXPECT_FALSE(UserData::IsVisitor);
  EXPECT_EQ(text("townName"), player.name);
  EXPECT_FALSE(seen("btnGoHelp"));
}

TEST_F(Friends, AreVisitedOneAfterTheOther) {
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  openWindow();
  for (const char* code : {"9001", "9002", "9003"}) {
    ask(code);
    frames(0.5f);
  }
  EXPECT_EQ(text("friendnum"), "好友数量:3/20");
  EXPECT_FALSE(seen("requestBtn")) << "who had asked before is answered, too";
  click("btnVisit");  // the last one's
  arrive();
  ASSERT_EQ(text("townName"), "星星农场");
  click("btnShow");
  frames(1);
  picture("friend_bar");
  click("btnVisit");
  arrive();
  EXPECT_EQ(text("townName"), "桃花渡");
  EXPECT_TRUE(seen("btnShow")) << "the bar has slid back";
}

TEST_F(Friends, AreVisitedWithoutTheWindowsOfHome) {
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  openWindow();
  ask("9001");
  frames(0.5f);
  server.setDelay(2);
  click("btnVisit");
  click(seen("friendnum")->inParents<Friend>()->object().findDeep("close"));
  frames(1);
  MainButtonUi::_instance->openInventory();
  frames(1);
  EXPECT_TRUE(MainButtonUi::opened<BaseWindow>(WindowType::Inventory)) << "the friend's town is on its way";
  MainButtonUi::_instance->openPlant(UBuildingManager::buildingforTypeDic.at(BuildingType::gengdi), 0);
  MainButtonUi::_instance->OpenGenrepanel();
  MainButtonUi::_instance->OpenMarket(nullptr);  // appears with the server's answer
  arrive();
  frames(3);
  ASSERT_TRUE(UserData::IsVisitor);
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
  EXPECT_FALSE(seen("furniture"));
  EXPECT_FALSE(seen("按住作物，拖到耕地上种植"));
  EXPECT_FALSE(seen("选择想要建造的东西"));
  EXPECT_TRUE(seen("回家"));
}

// What he paints there, he would get at home.
TEST_F(Friends, AreVisitedWithEmptyHands) {
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  openWindow();
  ask("9001");
  frames(0.5f);
  server.setDelay(2);
  const std::pair<const char*, const char*> things[] = {{"tile_1", "点击或拖动，改变地形"},
                                                        {"scene_way_11", "点击或拖动铺设路面"},
                                                        {"scene_brick_21", "点击或拖动铺设地砖"},
                                                        {"building_base_8101", "拖动装饰，让小镇更漂亮"}};
  for (const auto& [thing, tip] : things) {
    LoadingData::askForTown(neighbour);
    MainButtonUi::_instance->OpenGenrepanel();
    UBuildingWindow::instance->onItemClick(thing);
    ASSERT_TRUE(seen(tip)) << thing;
    drag({700, 400}, {100, 0});
    arrive();
    EXPECT_FALSE(seen(tip)) << thing;
    EXPECT_TRUE(seen("回家")) << thing;
    EXPECT_FALSE(seen("建造")) << thing;
    click("btnHome");
    arrive();
    EXPECT_TRUE(seen("建造")) << thing;
  }
}

TEST_F(Friends, DoNotGetWhatWasJustDoneAtHome) {
  constexpr int way = 11, x = 30, y = 50;
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  auto& [site, state] = *player.of<Standing>().buildings.rbegin();
  state.state = Standing::Working;
  state.end = server.millis() + 1'000'000;
  openWindow();
  ask("9002");
  frames(0.5f);
  server.setDelay(3);
  click("btnVisit");
  MainButtonUi::_instance->OpenGenrepanel();
  UBuildingWindow::instance->onItemClick("building_base_8101");
  frames(1);
  UBuildingManager::Instance()->settleDownBuilding();
  BuildingAccelerateReq hurries;
  hurries.set_id(site);
  Net::send(hurries);
  Tarn::Brush::askForWays({{x, y}}, way);
  arrive();
  frames(6);
  const int built = player.of<Standing>().buildings.rbegin()->first;
  ASSERT_NE(built, site);
  const auto road = [] { return bool(Tarn::URoadManager::Instance()->RoadTileMatrix().get({x, y})); };
  EXPECT_FALSE(UBuildingManager::buildingDic.contains(built));
  EXPECT_FALSE(UBuildingManager::buildingDic.contains(site));
  EXPECT_FALSE(road());
  server.setDelay(0);
  click("btnHome");
  arrive();
  EXPECT_TRUE(UBuildingManager::buildingDic.contains(built));
  EXPECT_TRUE(road());
}

// What a new level opens is announced where its button is, and introduces itself there.
class FriendsOfABeginner : public Friends {
 protected:
  static constexpr int miniGamesOpen = 11;

  void SetUp() override {
    player.of<Profile>().level = miniGamesOpen - 1;
    Friends::SetUp();
  }
};

TEST_F(FriendsOfABeginner, AreVisitedWithoutTheAnnouncementsOfHome) {
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  LoadingData::askForTown(neighbour);
  arrive();
  command(str("level ", miniGamesOpen));
  ASSERT_TRUE(until([] { return bool(seen("太棒了")); }, 3));
  frames(1);
  click("太棒了");
  frames(4);
  click("btnHome");
  arrive();
  EXPECT_TRUE(until([] { return bool(MainButtonUi::opened<BaseWindow>(WindowType::MiniGamesEntry)); }, 5));
}

// Another player of the same server helps at home, while this one is out.
class FriendsOfTwo : public Friends {
 protected:
  std::unique_ptr<OtherPlayer> other;

  void SetUp() override {
    constexpr int enough = 1000;
    server.of<Accounts>().addReady("laowang", "secret").gameToken = "his token";
    host().name = "老王农场";
    host().of<Bag>().items[Bag::Coin].num = enough;
    other = std::make_unique<OtherPlayer>(server.game().port(), "his token");
    Friends::SetUp();
  }
  Player& host() { return server.player(server.of<Accounts>().with(&Account::name, "laowang")->id); }
  void help(int building) {
    other->ask("HelpBuildReq", str("otherId: ", player.id, " buildId: ", building));
    other->news();
  }
};

TEST_F(FriendsOfTwo, HelpAtHomeShowsThereAndNotInTheTownThatIsVisited) {
  constexpr int aWhile = 1'000'000;
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  auto& [id, site] = *player.of<Standing>().buildings.rbegin();
  site.state = Standing::Working;
  site.start = server.millis();
  site.end = site.start + aWhile;
  openWindow();
  ask("9002");
  click("btnVisit");
  arrive();
  ASSERT_FALSE(UBuildingManager::buildingDic.contains(id));
  help(id);
  frames(0.5f);
  EXPECT_LT(site.end, site.start + aWhile);
  EXPECT_FALSE(UBuildingManager::buildingDic.contains(id)) << "it has come along";

  click("btnHome");
  arrive();
  EXPECT_EQ(UBuildingManager::buildingDic.at(id)->endTime, site.end / 1000);
  help(id);
  frames(0.5f);
  EXPECT_EQ(UBuildingManager::buildingDic.at(id)->endTime, site.end / 1000) << "who is at home sees it";
}

TEST_F(FriendsOfTwo, WhatOneSowsAndHarvestsIsSeenByHisGuest) {
  constexpr int wheat = 1001, corn = 1002, anHour = 3600;
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  auto& buildings = host().of<Standing>().buildings;
  const int field = std::ranges::find(buildings, BuildingType::gengdi, [](const auto& one) {
                      return one.second.type;
                    })->first;
  LoadingData::askForTown(host().id);
  arrive();
  click("btnGoHelp");
  EXPECT_TRUE(seen("已经没有可帮助的建筑了"));

  other->ask("BuildingSynthesisReq", str("buildingId: ", field, " index: 1 synthesisId: ", wheat));
  other->news();
  frames(0.5f);
  const Ref<UBuilding> shown = UBuildingManager::buildingDic.at(field);
  ASSERT_TRUE(shown->crop);
  EXPECT_TRUE(shown->CheckHelpGengDi());
  EXPECT_EQ(UBuildingManager::helpBuilding.size(), 1);

  const std::string harvests = str("buildingId: ", field, " index: 1");
  server.setAhead(anHour);
  shown->RequestHelpBuild();  // too late
  frames(0.2f);
  other->ask("BuildingSynthesisCollectReq", harvests);
  other->ask("BuildingSynthesisReq", str("buildingId: ", field, " index: 1 synthesisId: ", corn));
  other->news();
  frames(0.2f);
  ASSERT_TRUE(shown->crop);
  EXPECT_EQ(shown->crop->baseId, corn) << "the guest hears both at once";
  EXPECT_TRUE(shown->CheckHelpGengDi());

  server.setAhead(2 * anHour);
  other->ask("BuildingSynthesisCollectReq", harvests);
  other->news();
  frames(0.2f);
  EXPECT_FALSE(shown->crop);
  EXPECT_TRUE(ToastManager::Instance->object().inChildren<GetItem>().empty()) << "it is the host's";
}

TEST_F(FriendsOfTwo, WhatOneBuildsIsSeenByHisGuest) {
  constexpr int tree = 8102;
  PlayerPrefsOverride::SetInt("ShowHelpFriend", 1);
  auto& buildings = host().of<Standing>().buildings;
  auto& [id, old] = *std::ranges::find(buildings, tree, [](const auto& one) { return one.second.type; });
  const auto [x, y] = std::pair(old.x, old.y);
  LoadingData::askForTown(host().id);
  arrive();
  other->ask("BuildingSellReq", str("id: ", id));
  other->news();
  frames(0.2f);
  EXPECT_FALSE(UBuildingManager::buildingDic.contains(id));

  other->ask("BuildingCreateReq", str("modelId: ", tree, " location { x: ", x, " y: ", y, " }"));
  other->news();
  frames(0.2f);
  const int another = buildings.rbegin()->first;
  ASSERT_TRUE(UBuildingManager::buildingDic.contains(another));
  EXPECT_EQ(UBuildingManager::buildingDic.at(another)->dx, x);
  EXPECT_TRUE(seen("回家")) << "he has nothing in hand";
}

TEST_F(Friends, AskTheMayorAndPart) {
  openWindow();
  click("requestBtn");
  frames(0.5f);
  ASSERT_TRUE(seen("隔壁的小镇"));
  picture("friend_requests");
  click("btnAccept");
  ASSERT_TRUE(until([] { return bool(seen("暂时没有新的申请")); }, 2));
  EXPECT_TRUE(seen("好友添加成功"));
  EXPECT_FALSE(seen("requestBtn"));
  click(seen("nonttip")->parent()->findDeep("close"));
  EXPECT_EQ(text("friendnum"), "好友数量:1/20");

  frames(0.5f);
  click("btnDelete");
  frames(0.3f);
  picture("friend_delete");
  click("确认删除");
  ASSERT_TRUE(until([] { return bool(seen("还没有好友")); }, 2));
  EXPECT_EQ(text("friendnum"), "好友数量:0/20");
}

TEST_F(Friends, WhoHasAnsweredAndClosedTheBoxIsNotLedBackToIt) {
  openWindow();
  click("requestBtn");
  frames(1);
  server.setDelay(1.2);
  click("btnAccept");
  click(seen("btnAllAccept")->parent()->findDeep("close"));
  frames(5);
  EXPECT_EQ(text("friendnum"), "好友数量:1/20");
  EXPECT_FALSE(seen("暂时没有新的申请"));
  EXPECT_FALSE(seen("requestBtn"));
}

TEST_F(FriendsOfTwo, AreAnsweredOneAfterTheOtherOnASlowLine) {
  other->ask("FriendRequestReq", str("playerId: ", player.id));
  other->news();
  openWindow();
  click("requestBtn");
  frames(1);
  server.setDelay(2);
  const Vec2 first = middleOf(*seen("btnAllAccept")->parent()->findDeep("btnAccept"));
  tapOn(first, 1);
  EXPECT_FALSE(seen("隔壁的小镇"));
  tapOn(first, 3, 0.5f);
  EXPECT_FALSE(seen("老王农场"));
  EXPECT_EQ(std::ranges::count(log, "发送消息：FriendRespondReq"), 2);
  frames(8);
  EXPECT_EQ(text("friendnum"), "好友数量:2/20");
  EXPECT_TRUE(seen("暂时没有新的申请"));
}

TEST_F(Friends, CodesAreCheckedBeforeTheyAreSent) {
  openWindow();
  const std::pair<const char*, const char*> cases[] = {
      {"  ", "好友身份码不能为空"},    {"12a", "身份码格式错误"},        {"-5", "身份码格式错误"},
      {"1 2", "身份码格式错误"},       {"2147483648", "身份码格式错误"}, {"404", "没有找到这位玩家"},
      {"10001", "不能添加自己为好友"},
  };
  for (const auto& [code, answer] : cases) {
    ask(code);
    EXPECT_TRUE(seen(answer)) << code;
    EXPECT_EQ(seen("idInput")->get<InputField>()->text(), code) << "it can be corrected";
    if (seen("idInput")) click(seen("idInput")->parent()->findDeep("close"));
    frames(4);
  }
}

TEST_F(Friends, CanBeAskedAgainWhenTheLineHasBroken) {
  openWindow();
  server.game().silent = true;
  ask("9002");
  ASSERT_FALSE(seen("idInput"));
  server.game().drop();
  server.game().silent = false;
  ASSERT_TRUE(until([] { return bool(seen("idInput")); }));
  click("btnSend");
  EXPECT_TRUE(until([] { return bool(seen("桃花渡")); }, 2));
}

TEST_F(Friends, AVisitThatFailsChangesNothing) {
  openWindow();
  auto nobody = std::make_shared<PlayerMsg>();
  nobody->set_playerid(404);
  Friend::instance->visit(nobody);
  EXPECT_FALSE(Tarn::MsgManager::KeyMsgOver);
  frames(1);
  EXPECT_TRUE(Tarn::MsgManager::KeyMsgOver) << "what belongs to the town may come again";
  EXPECT_FALSE(covered());
  EXPECT_TRUE(seen("friendnum"));
}

// --- What the server makes of visitors ---

class Visitors : public Served {
 protected:
  static constexpr int minute = 60, day = 24 * 60 * minute;
  Visitor me{"xiaomai"}, other{"laowang"};

  void SetUp() override {
    Clock::drive(1'790'000'000'000);
    start();
    logIn(me);
    logIn(other);
  }
  BuildingInitRes visit(Visitor& guest, int host) {
    guest.client->ask("VisitPlayerReq", str("playerId: ", host));
    return guest.client->heard<BuildingInitRes>(MSG::BuildingInitRes).back();
  }
  bool helps(Visitor& guest, int host, int building) {
    guest.client->news();
    const std::string news = ask(guest, str("HelpBuildReq otherId: ", host, " buildId: ", building));
    return news.find("reward") != news.npos;
  }
  // A field on which something still grows for a while, or 0.
  int growing(const BuildingInitRes& town) {
    for (const auto& field : town.husbandry())
      if (field.synthesisdata_size() && field.synthesisdata(0).endtime() > server->millis() + minute * 1000)
        return field.buildingid();
    return 0;
  }
};

TEST_F(Visitors, HelpTheNeighboursOnEveryDay) {
  for (const int later : {0, 25 * minute, 10 * minute, 15 * minute, 31 * minute, day, 9 * day + 7 * minute}) {
    Clock::advance(later);
    for (int host = neighbour; isNeighbour(host); ++host)
      EXPECT_TRUE(helps(me, host, growing(visit(me, host)))) << host << " after " << later;
    Clock::advance(day);
  }
}

TEST_F(Visitors, FindEverythingToBeHelpedAnewInTheMorning) {
  int building = 0;
  server->serve([&] {
    auto& [id, site] = *player(other).of<Standing>().buildings.begin();
    building = id;
    site.state = Standing::Working;
    site.end = server->millis() + 7000 * int64_t(day);
  });
  const auto left = [&] {
    const BuildingInitRes town = visit(me, other.id);
    for (const BuildingInfo& one : town.infos().datas())
      if (one.id() == building) return one.canusehelpnum();
    return -1;
  };
  for (const int before : {3, 2, 1}) {
    EXPECT_EQ(left(), before);
    EXPECT_TRUE(helps(me, other.id, building));
  }
  EXPECT_EQ(left(), 0);
  Clock::advance(day);
  EXPECT_EQ(left(), 3);
}

TEST_F(Visitors, HearWhenAnotherHasUsedUpTheHelp) {
  const int field = growing(visit(me, neighbour));
  visit(other, neighbour);
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(helps(other, neighbour, field));
  const std::string nothingLeft = str("HelpBuildRes buildId: ", field, "\n");
  EXPECT_THAT(me.client->news(), HasSubstr(nothingLeft));
  EXPECT_THAT(ask(me, str("HelpBuildReq otherId: ", neighbour, " buildId: ", field)), HasSubstr(nothingLeft))
      << "the tap was on its way";
}

// What would cover the lists and the talk of others.
TEST_F(Visitors, TakeNoMoreRoomThanTheirClientsAllow) {
  const std::pair<std::string, std::string> names[] = {
      {"云上小镇", "云上小镇"},  {" 一二三四五六七八九 ", "一二三四五六七八"}, {"1234567😀", "1234567"},
      {"上\n\n\n下", "上   下"}, {std::string(100'000, 'a'), "aaaaaaaa"},      {"\n\t ", ""}};
  for (const auto& [name, taken] : names) {
    protocol::ChangeNameReq request;
    request.set_name(name);
    me.client->send(request);
    const auto answers = me.client->heard<protocol::ChangeNameRes>(MSG::ChangeNameRes);
    EXPECT_EQ(taken.empty() ? "" : answers.back().name(), taken);
    me.client->news();
  }
  protocol::ChatSendReq words;
  words.set_channel(2);
  words.set_chat("你\n\n\n好");
  me.client->send(words);
  EXPECT_EQ(other.client->heard<protocol::ChatSendOtherRes>(MSG::ChatSendOtherRes).back().chat(), "你   好");
}
