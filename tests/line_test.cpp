// Ten minutes on a line that breaks every few seconds, while somebody plays as if nothing were the matter.
#include "tests/support/line.h"

#include <functional>
#include <random>

#include "engine/button.h"
#include "engine/desktopPhone.h"
#include "engine/device.h"
#include "engine/loop.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/time.h"
#include "game/Info.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/PortManager.h"
#include "logistics/PortTaskitem.h"
#include "map/LoadingData.h"
#include "map/UTerrainManager.h"
#include "market/MarketJarManager.h"
#include "market/MarketScene.h"
#include "market/MarketSceneUI.h"
#include "minigame/fishing/FishingWindow.h"
#include "minigame/hub/MiniGameFrontNew.h"
#include "net/ClientSocket.h"
#include "production/PlantIconManager.h"
#include "production/PlantManager.h"
#include "server/ground.h"
#include "server/items.h"
#include "server/notices.h"
#include "server/player.h"
#include "server/scores.h"
#include "shop/ExchangeGoodsManager.h"
#include "shop/ExchangeScore.h"
#include "social/Friend.h"
#include "tests/support/places.h"
#include "tests/support/windows.h"
#include "ui/WindowManager.h"

using Manager = UBuildingManager;

namespace {

std::minstd_rand chance(20);
int upTo(int most) {
  return std::uniform_int_distribution<int>(0, most)(chance);
}

Line* line = nullptr;
double nextCut = 0;
int cuts = 0;

const bool cutting = Loop::at(Phase::Input, [] {
  if (!line || Clock::seconds() < nextCut) return;
  line->cut();
  ++cuts;
  nextCut = Clock::seconds() + 5 + upTo(10);
});

}  // namespace

class BadLine : public InTown {
 protected:
  Line toServer{server.game().port()};
  int level = player.of<Profile>().level = 40;  // opens every window
  double coins = player.of<Bag>().items[Bag::Coin].num = 1'000'000;

  void SetUp() override {
    InTown::SetUp();
    DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
    Device::openAddressesBy([](const std::string&) {});
    ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", toServer.port));
    frames(1);
  }
  void TearDown() override { line = nullptr; }

  static MainButtonUi& main() { return *MainButtonUi::_instance; }

  // Whatever can be pressed in the open windows.
  void pressSomething() {
    std::vector<Ref<SceneObject>> buttons;
    for (const auto& group :
         {main().windowsGroup, main().frontWindowGroup, main().tipsGroup, main().AchievementGroup})
      for (const Button* one : group->inChildren<Button>())
        if (one->usable()) buttons.push_back(one->object());
    if (buttons.empty()) return;
    const Ref<SceneObject> button = buttons[size_t(upTo(int(buttons.size()) - 1))];
    press(button->inParents<Canvas>()->toScreen(button->worldRect().center()));
  }

  void openSomething() {
    const std::vector<Ref<UBuilding>> all = [] {
      std::vector<Ref<UBuilding>> found;
      for (const auto& [id, one] : Manager::buildingDic)
        if (one && !one->isPlot()) found.push_back(one);
      return found;
    }();
    if (all.empty()) return;
    const Ref<UBuilding> building = all[size_t(upTo(int(all.size()) - 1))];
    goTo(building);
    if (building) tap(*building);
  }

  // Pulls the first seed, or the sickle, over some fields.
  void farm() {
    const Ref<UBuilding> first = Manager::building(Manager::gengdiList.front());
    goTo(first);
    if (!first) return;
    const auto at = [&](int field) {
      return CameraManager::instance->MainCamera->toScreen(first->object().worldPosition() +
                                                           Vec3{1 + float(field), 0.5f - float(field) / 2});
    };
    press(at(0));
    Ref<SceneObject> tool = seen("liandaoIcon");
    if (!tool && PlantManager::_instance)
      if (const auto seeds = PlantManager::_instance->object().inChildren<PlantIconManager>(); !seeds.empty())
        tool = seeds[0]->object();
    if (!tool) return;
    const Vec2 from = tool->inParents<Canvas>()->toScreen(tool->worldRect().center());
    drag(from, at(0) - from);
  }

  // A decoration, as the build menu hands it out.
  void build() {
    constexpr int fence = 8001, tree = 8102;
    const Ref<Manager> manager = Manager::Instance();
    manager->SwitchType(upTo(1) ? fence : tree);
    manager->createNewBuilding(0);
    frames(1);
    if (seen("confirm")) click("confirm");
    frames(1);
    manager->OnExitBuildingEditMode();
  }

  void play() {
    const int chosen = upTo(11);
    if (chosen < 3) farm();
    if (chosen == 3) command("visit");
    if (chosen == 4 && seen("回家")) click("回家");
    if (chosen == 5 || chosen == 6) build();
    if (chosen == 7) main().openInventory();
    if (chosen == 8) main().openTask(nullptr);
    if (chosen > 8) openSomething();
    for (int i = upTo(6); i-- > 0;) pressSomething();
    if (upTo(2) == 0) main().CloseAllWnd();
  }
};

// --- One loss at a time ---

class BrokenLine : public BadLine {
 protected:
  void SetUp() override {
    for (auto& [id, held] : player.of<Bag>().items) held.num = std::max(held.num, 5000.0);
    player.of<Bag>().capacity = 1'000'000;
    BadLine::SetUp();
    server.setDelay(0);  // nothing else is under way when an answer gets lost
  }
  // With letters read, and things in the bag for which there are panels.
  void fillBag() {
    ask("MailHandleReq mailId: 1 mailId: 2 mailId: 3 mailId: 4 state: 3");
    for (const char* gift : {"8101 12", "43 5", "7007 1", "201020 20"}) command(str("item ", gift));
    server.serve([&] {
      Reply reply(server);
      addScore(player, 5, 30, reply);
    });
  }
  // With what is under way on it; plays on until the game is there again and has heard all.
  void breakLine() {
    const auto connected = [] { return Net::Connection::socket()->isConnected(); };
    toServer.cut();
    ASSERT_TRUE(until([&] { return !connected(); }) && until(connected));
    frames(20);
  }
  long asked(const std::string& request) { return std::ranges::count(log, "发送消息：" + request); }

  // The server does it, but its answer is lost. For a request, or for the button that makes it.
  void askInVain(const std::string& deed) {
    server.setDelay(1);
    seen(deed) ? click(deed) : ask(deed);
    frames(0.5f);
    breakLine();
    server.setDelay(0);
    frames(5);
  }

  // The player, or whoever he visits.
  Player& host() {
    return Tarn::UserData::IsVisitor ? server.player(Tarn::UserData::TargetFriend->playerid()) : player;
  }
  // Cells that look otherwise than the server has them.
  static int wrongGround(Player& owner) {
    int wrong = 0;
    for (const auto& [at, kind] : owner.of<Ground>().kinds)
      wrong += Tarn::UTerrainManager::instance->getMapdata()[{at.first, at.second}].type != kind;
    return wrong;
  }
  void expectTown(const std::string& when) {
    ASSERT_TRUE(until([] { return !covered(); }, 60)) << when;
    frames(3);
    EXPECT_EQ(drawn(), owned(host())) << when;
    EXPECT_EQ(wrongGround(host()), 0) << when;
  }
};

TEST_F(BrokenLine, ShowsTheTownInWhichThePlayerIs) {
  server.setDelay(2);
  auto friendly = std::make_shared<PlayerMsg>();
  friendly->set_playerid(neighbour);
  const auto worlds = asked("LoginWorldReq");
  main().showFriendWnd();
  frames(3);
  toServer.cut();
  ASSERT_TRUE(until([&] { return asked("LoginWorldReq") > worlds; }));
  frames(1.2f);
  Friend::instance->visit(friendly);
  ASSERT_TRUE(until([] { return Tarn::UserData::IsVisitor; }, 20));
  expectTown("a visit while the own town is on its way");

  for (const float seconds : {1.f, 2.2f, 3.f, 4.f, 6.f})
    for (const int town : {player.id, neighbour}) {
      LoadingData::askForTown(town);
      frames(seconds);
      player.of<Bag>().items[Bag::Jewel].num += 500;
      breakLine();
      expectTown(str("broken ", seconds, " s after leaving for ", town));
    }
  LoadingData::askForTown(player.id);
  ASSERT_TRUE(until([] { return !Tarn::UserData::IsVisitor; }));
  expectTown("home again");
  EXPECT_EQ(InventoryManager::inquireAmount(Bag::Jewel), player.of<Bag>().count(Bag::Jewel));
}

TEST_F(BrokenLine, TellsWhatHasHappenedMeanwhile) {
  server.setDelay(2);
  const int field = Manager::gengdiList.front();
  const auto worlds = asked("LoginWorldReq");
  toServer.cut();
  ASSERT_TRUE(until([&] { return asked("LoginWorldReq") > worlds; }));
  frames(1);
  ask(str("BuildingSynthesisReq index: 1 synthesisId: 1001 buildingId: ", field));
  frames(10);
  EXPECT_TRUE(Manager::building(field)->isGrowed) << "the list that the login has brought is older";
  server.setDelay(0);
  frames(3);

  const auto plot =
      std::ranges::find_if(Manager::weijiesuoList, [](const auto& one) { return one->GetCheckCanUnlock(); });
  main().OpenUnlockBuildingWindow(*plot);
  frames(3);
  ASSERT_TRUE(MainButtonUi::opened<BaseWindow>(WindowType::UnlockWindow));
  askInVain(str("SceneLockBuildingReq id: ", (*plot)->id));
  EXPECT_FALSE(MainButtonUi::opened<BaseWindow>(WindowType::UnlockWindow));

  main().openEmploy();
  frames(4);
  askInVain("HeroDrawReq drawTpye: 2");
  EXPECT_TRUE(seen("获得奖励"));
  picture("line_draws");

  main().CloseAllWnd();
  main().openFishingPool(firstOf(BuildingType::fishing), nullptr);
  const auto is = [](FishingWindow::FishingState state) {
    return FishingWindow::instance && FishingWindow::instance->fishingState == state;
  };
  ASSERT_TRUE(until([&] { return is(FishingWindow::FishingState::Idle); }));
  FishingWindow::instance->OnClickPull();
  ASSERT_TRUE(until([&] { return is(FishingWindow::FishingState::Pull); }));
  server.setDelay(1);
  FishingWindow::instance->land(true);
  frames(0.5f);
  breakLine();
  server.setDelay(0);
  EXPECT_TRUE(seen("新发现"));
}

// The server may have done it, and would do it again.
TEST_F(BrokenLine, WhatIsBoughtIsOfferedNoMoreThoughTheGameHasStoodStill) {
  main().openInventory();
  frames(3);
  InventoryManager::instance->toShowUpgrade();
  frames(1);
  server.setDelay(1);
  click("confirm");
  ASSERT_TRUE(seen("confirm"));
  toServer.cut();
  Clock::advance(60);
  frames(20);
  EXPECT_FALSE(seen("confirm"));
}

// Its window closes by itself when the pass can't be bought any more.
TEST_F(BrokenLine, TheAnnualPassIsConfirmedWhenTheNewsOfItAreLost) {
  Tarn::CommonVariable::payBackUrl = server.address() + "/orlith/game/pay/tolvan/pay";
  DesktopPhone::chooseBy([this](const std::string&, const Phone::Texts&) {
    toServer.cut();
    return 0;
  });
  main().OpenAnnualPass();
  frames(3);
  click("298元");
  EXPECT_TRUE(until([] { return bool(seen("支付成功")); }));
  click("btnOK");
  EXPECT_TRUE(until([] { return !MainButtonUi::opened<BaseWindow>(WindowType::AnnualPassWnd); }));
}

TEST_F(BrokenLine, ANewLevelIsCelebratedWhenItsNewsAreLost) {
  const int next = Tarn::UserData::level + 1;
  const long before = asked("TaskListReq");
  askInVain(str("UseGmTokenReq token: 'level ", next, "'"));
  EXPECT_TRUE(seen(str("您已升级到", next, "级")));
  EXPECT_GT(asked("TaskListReq"), before) << "the mayor's task may have changed, too";
}

// A window, and a deed that changes what is seen in it, or in what has been opened on top of it.
struct Deed {
  int window;
  std::function<void(MainButtonUi&)> open;
  std::string deed;
  std::function<void()> onTop = [] {};
};

TEST_F(BrokenLine, LeavesNoWindowBehindTheServer) {
  using W = WindowType;
  constexpr int goldBag = 8101;
  fillBag();
  announceEvents(server);

  const Deed all[] = {
      {W::Port, [](MainButtonUi& main) { main.openPort(); }, "PortSendReq buildingId: $2301 portId: 1"},
      {W::Train, [](MainButtonUi& main) { main.openTrain(); },
       "TrainGetReq buildingId: $2201 trainId: 1 index: 1"},
      {W::Express, [](MainButtonUi& main) { main.openExpress(); },
       "ExpressResetReq buildingId: $2101 expressId: 1"},
      {W::MailBox, [](MainButtonUi& main) { main.showMailBox(); }, "MailHandleReq mailId: 2 state: 4"},
      {W::FriendWnd, [](MainButtonUi& main) { main.showFriendWnd(); }, "FriendRequestReq playerId: 9001"},
      {W::Inventory, [](MainButtonUi& main) { main.openInventory(); }, "ItemSellReq itemId: 1001 num: 4000"},
      {W::Welfare, [](MainButtonUi& main) { main.ShowWelfare(); },
       "SginBaseRewardReq signGroup: 11 signNum: 1"},
      {W::Shop, [](MainButtonUi& main) { main.openShop(nullptr); },
       "UseNumBugReq moduleId: 1004 buildingId: $501"},
      {W::Factory, [&](MainButtonUi& main) { main.openFactory(firstOf(105), nullptr); },
       "BuildingSynthesisReq buildingId: $105 synthesisId: 2006"},
      {W::Breed, [&](MainButtonUi& main) { main.openBreed(firstOf(202), nullptr); },
       "BuildingSynthesisReq buildingId: $202 index: 1 synthesisId: 3001"},
      {W::AchievementTask, [](MainButtonUi& main) { main.openAchievement(); },
       "PortSendReq buildingId: $2301 portId: 3"},
      {W::Hero, [](MainButtonUi& main) { main.openHero(nullptr); }, "HeroDrawReq drawTpye: 2"},
      {W::HeroEmploy, [](MainButtonUi& main) { main.openEmploy(); }, "HeroDrawReq drawTpye: 1"},
      {W::Privilege, [](MainButtonUi& main) { main.OpenPrivilege(); }, "BuyPrivilegeReq privilegeId: 1"},
      {W::ChargeWnd, [](MainButtonUi& main) { main.openChargeWnd(); },
       "ShopSwapMountBuyReq moduleId1: 62 mount: 6223"},
      {W::Market, [](MainButtonUi& main) { main.OpenMarket(nullptr); },
       "MarketFurnitureCreateReq containerGroup: 2"},
      {W::MarketWnd, [](MainButtonUi& main) { main.OpenMarketWnd(2, 2001); },
       "MarketGoodsChangeReq itemId: 1001 itemNum: 5 containerId: 2001"},
      {W::MiniGamesEntry, [](MainButtonUi& main) { main.OpenMiniGamesEntry(); },
       "RecoverCostReq activityId: 3 num: 1"},
      {W::SnowseasonWnd, [](MainButtonUi& main) { main.openSnowSeasonWnd(); },
       "RecoverCostReq activityId: 3 num: 1"},
      {W::Rank, [](MainButtonUi& main) { main.showRank(2); }, "PortSendReq buildingId: $2301 portId: 2"},
      {W::Setting, [](MainButtonUi& main) { main.openSetting(); }, "ChangeNameReq name: '星河湾'"},
      {W::Task, [](MainButtonUi& main) { main.openTask(nullptr); }, "ScoreRewardReq activityId: 5 score: 20"},
      {W::NoticeBox, [](MainButtonUi& main) { main.checkEventNotice(false); },
       "NoticeHandleReq id: 1 state: 3"},

      {W::Inventory, [](MainButtonUi& main) { main.openInventory(); }, "使用",
       [] { InventoryManager::instance->onItemClick(goldBag, 12); }},
      {W::Inventory, [](MainButtonUi& main) { main.openInventory(); }, "confirm",
       [] { InventoryManager::instance->toShowUpgrade(); }},
      {W::Market, [](MainButtonUi& main) { main.OpenMarket(nullptr); }, "costPriceText",
       [this] { click("添置"); }},
      {W::Market, [](MainButtonUi& main) { main.OpenMarket(nullptr); }, "use",
       [] {
         MarketScene::instance->OpenMarketJar();
         MarketScene::instance->sceneUI->marketJar->ShowWnd(1);
       }},
      {W::Port, [](MainButtonUi& main) { main.openPort(); }, "刷新",
       [] { PortManager::instance->requestJewelRefresh(1); }},
      {W::Port, [](MainButtonUi& main) { main.openPort(); }, "装货",
       [] { PortManager::instance->object().inChildren<PortTaskitem>()[0]->onClickFill(1); }},
      {W::FishingWnd,
       [](MainButtonUi& main) { main.openFishingPool(firstOf(BuildingType::fishing), nullptr); },
       "FishingChangeRodReq rodId: 7007",
       [] {
         FishingWindow::instance->closeHelpBoard();
         FishingWindow::instance->OnClickRod();
       }},
  };
  for (const auto& [window, open, deed, onTop] : all) {
    SCOPED_TRACE(deed);
    const auto opens = [&, open = open, window = window] {
      main().CloseAllWnd();
      frames(1);
      open(main());
      frames(5);
      return lookAt(window);
    };
    opens();
    onTop();
    frames(1);
    const Seen before = lookAt(window);
    askInVain(deed);
    const Seen now = lookAt(window);
    EXPECT_NE(now, before) << "nothing has changed";
    const Seen alone = difference(now, opens());
    onTop();
    frames(1);
    EXPECT_TRUE(alone.empty() || now == lookAt(window))
        << "what it shows isn't what the server has: " << testing::PrintToString(alone);
  }
}

// Every window, with all its answers lost. Some appear only with them, and the player opens them anew.
TEST_F(BrokenLine, AWindowThatHasHeardNothingHearsAllOfIt) {
  Settings::setInt("firstfishing", 1);  // the ground's rules are known
  fillBag();
  announceEvents(server);
  const std::map<int, std::function<void()>> special{
      {WindowType::MarketWnd, [] { main().OpenMarketWnd(2, 2001); }},
      {WindowType::Rank, [] { main().showRank(2); }},
      {WindowType::NoticeBox, [] { main().checkEventNotice(false); }}};
  for (const WindowManager::Row& row : WindowManager::Path) {
    SCOPED_TRACE(row.prefab);
    const auto opens = [&] {
      main().CloseAllWnd();
      frames(1);
      const auto own = special.find(row.type);
      own != special.end() ? own->second() : main().InitWindow(row.type, placeOf(row.type), nullptr);
    };
    server.setDelay(3);
    opens();
    frames(2);
    breakLine();
    server.setDelay(0);
    frames(4);  // what was asked for before takes its time
    const Seen now = lookAt(row.type);
    EXPECT_TRUE(main().isMainUI());
    opens();
    frames(8);
    if (!now.empty()) EXPECT_THAT(difference(now, lookAt(row.type)), testing::IsEmpty());
  }
}

// --- What lies on top of a window ---

struct Panel {
  std::string name;
  int window;
  std::function<void()> open, onTop;
};

class PanelsOnABrokenLine : public BrokenLine {
 protected:
  void SetUp() override {
    BrokenLine::SetUp();
    fillBag();
    Settings::setInt("firstfishing", 1);
  }
  static FishingWindow& ground() { return *FishingWindow::instance; }
  static MarketSceneUI& hall() { return *MarketSceneUI::instance; }
  void open(const Panel& panel) {
    main().CloseAllWnd();
    frames(1);
    panel.open();
    frames(5);
  }

  const std::function<void()> bag = [] { main().openInventory(); }, port = [] { main().openPort(); },
                              market = [] { main().OpenMarket(nullptr); },
                              snow = [] { main().openSnowSeasonWnd(); },
                              games = [] { main().OpenMiniGamesEntryNew(); }, fishing = [] {
                                main().openFishingPool(firstOf(BuildingType::fishing), nullptr);
                              };
  const std::vector<Panel> panels{
      {"what is sold", WindowType::Inventory, bag,
       [this] {
         InventoryManager::instance->onItemClick(1001, 4000);
         click("more");
       }},
      {"pieces", WindowType::Inventory, bag, [] { InventoryManager::instance->onItemClick(201020, 20); }},
      {"more room", WindowType::Inventory, bag, [] { InventoryManager::instance->toShowUpgrade(); }},
      {"counters", WindowType::Market, market, [this] { click("添置"); }},
      {"cash desk", WindowType::Market, market, [] { hall().OpenMarketJar(); }},
      {"sales", WindowType::Market, market, [] { hall().OpenMarketLogs(); }},
      {"another order", WindowType::Port, port, [] { PortManager::instance->requestJewelRefresh(1); }},
      {"a crate", WindowType::Port, port,
       [] { PortManager::instance->object().inChildren<PortTaskitem>()[0]->onClickFill(1); }},
      {"draws", WindowType::HeroEmploy, [] { main().openEmploy(); }, [this] { click("奖池预览"); }},
      {"ranks", WindowType::Rank, [] { main().showRank(2); }, [this] { click("奖励"); }},
      {"friends", WindowType::FriendWnd, [] { main().showFriendWnd(); },
       [] { Friend::instance->onClickMsg(); }},
      {"rods", WindowType::FishingWnd, fishing, [] { ground().OnClickRod(); }},
      {"handbook", WindowType::FishingWnd, fishing, [] { ground().OnClickHandBook(true); }},
      {"season", WindowType::SnowseasonWnd, snow,
       [this] {
         click("雪地乐园");
         click("赛季任务");
         click("排行");
       }},
      {"season's shop", WindowType::SnowseasonWnd, snow, [this] { click("btnShop"); }},
      {"tickets", WindowType::MiniGamesEntryNew, games,
       [] { MiniGameFrontNew::instance->OnClickGetTicket(); }},
      {"coming games", WindowType::MiniGamesEntryNew, games, [this] { click("活动预告"); }},
      {"points", WindowType::ExchangeWnd, [] { main().openExchangeWnd(); },
       [] { ExchangeGoodsManager::instance->scoreNode->Open(); }},
  };
};

TEST_F(PanelsOnABrokenLine, StayAsTheyAreWhenNothingWasOnItsWay) {
  for (const Panel& panel : panels) {
    SCOPED_TRACE(panel.name);
    open(panel);
    const Seen alone = lookAt(panel.window);
    panel.onTop();
    frames(4);
    const Seen before = lookAt(panel.window);
    EXPECT_NE(before, alone);
    breakLine();
    EXPECT_THAT(difference(lookAt(panel.window), before), testing::IsEmpty());
  }
}

TEST_F(PanelsOnABrokenLine, HearAllWhenTheirFirstAnswerIsLost) {
  for (const Panel& panel : panels) {
    SCOPED_TRACE(panel.name);
    open(panel);
    server.setDelay(5);
    panel.onTop();
    frames(1);
    breakLine();
    server.setDelay(0);
    frames(6);  // what was asked for before takes its time
    const Seen now = lookAt(panel.window);
    open(panel);
    panel.onTop();
    frames(4);
    EXPECT_THAT(difference(now, lookAt(panel.window)), testing::IsEmpty());
  }
}

// --- Many losses ---

TEST_F(BadLine, LosesNothingThatTheServerHas) {
  line = &toServer;
  const double end = Clock::seconds() + 600;
  while (Clock::seconds() < end) {
    guarded([&] { play(); });
    frames(0.5f);
    ASSERT_EQ(Scene::current(), "MapScene") << "the player was thrown out";
  }
  line = nullptr;
  EXPECT_GT(cuts, 40);

  frames(30);
  main().CloseAllWnd();
  Manager::Instance()->OnExitBuildingEditMode();
  if (Tarn::UserData::IsVisitor) main().onClickBackHome();
  ASSERT_TRUE(until([] { return !Tarn::UserData::IsVisitor && !covered(); }, 60));
  frames(10);
  picture("line_end");
  Places differing;
  std::ranges::set_symmetric_difference(drawn(), owned(player), std::inserter(differing, differing.end()));
  EXPECT_THAT(differing, testing::IsEmpty());
  EXPECT_EQ(Tarn::UserData::level, player.of<Profile>().level);
  EXPECT_EQ(Tarn::UserData::exp, player.of<Profile>().experience);
  for (const auto& [id, held] : player.of<Bag>().items)
    EXPECT_EQ(InventoryManager::inquireAmount(id), int(held.num)) << "item " << id;
  for (const auto& [id, count] : InventoryManager::itemDic)
    EXPECT_EQ(count, player.of<Bag>().count(id)) << "item " << id;
}
