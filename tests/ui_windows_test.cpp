// How the main screen opens windows: by number, by name, and what keeps it from doing so.
#include "core/LoadExcelData.h"
#include "core/tables/task.h"
#include "engine/pointer.h"
#include "game/Fishing.pb.h"
#include "game/Item.pb.h"
#include "game/Notice.pb.h"
#include "production/PlantManager.h"
#include "tests/support/town.h"
#include "ui/BaseWindow.h"
#include "ui/MainMenuManager.h"

using Type = BuildingType;

// A feature's window as the main screen knows it: by the names of its methods and fields.
class FeatureWindow : public Component {
 public:
  std::string heard;
  int ActiveType = 0;

  void showCreateStuff(int id, int num, int type) { heard = str(id, " ", num, " ", type); }
  void RewardShow(std::map<int, int> items, int children, std::string kind) {
    heard = str(items[1], " ", children, " ", kind);
  }
  void requestTrainList(int update, Ref<UBuilding> station) {
    heard = str(update, " ", station->buildingType);
  }
  static void members(Class&);
};
MEMBERS(FeatureWindow, Component, ActiveType, showCreateStuff, RewardShow, requestTrainList)

class UiWindows : public InTown {
 protected:
  MainButtonUi& main() { return *MainButtonUi::_instance; }
  static Ref<UBuilding> one(int type) { return UBuildingManager::buildingforTypeDic.at(type); }

  static std::vector<int> shown() {
    std::vector<int> all;
    for (const auto& [number, window] : MainButtonUi::Window)
      if (window && window->object().activeInScene()) all.push_back(number);
    return all;
  }
  std::vector<int> after(const std::function<void(MainButtonUi&)>& call) {
    call(main());
    frames(1);
    return shown();
  }
  void closeAll() {
    main().CloseAllWnd();
    frames(0.4f);
  }
  // In the place of a feature's own, which may do more.
  void makePlain(int number) {
    main().UpdateWindow(number)->object().destroy();
    SceneObject& plain = copy(*Assets::prefab("Prefab/UI/Main/Plain.prefab"), &*main().windowsGroup);
    plain.setActive(false);
    MainButtonUi::Window[number] = plain.get<BaseWindow>();
  }
  FeatureWindow& feature(int number) { return main().UpdateWindow(number)->object().add<FeatureWindow>(); }
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(UiWindows, OpenAndCloseByNumber) {
  const Ref<MainMenuManager> menu = MainMenuManager::instance;
  for (const int needsBuilding : {WindowType::UnlockWindow, WindowType::BuildingFinish, WindowType::Port,
                                  WindowType::Express, WindowType::Train})
    makePlain(needsBuilding);
  for (int number = 0; number < int(WindowManager::Path.size()); ++number) {
    const WindowManager::Row& row = WindowManager::Path[size_t(number)];
    SCOPED_TRACE(row.prefab);
    int opened = 0, closed = 0;
    main().InitWindow(number, {}, [&] { ++opened; });
    main().InitWindow(number, {}, [&] { ++opened; });  // a second tap
    frames(0.6f);
    if (MainButtonUi::Window[number]->get<PlainWindow>()) EXPECT_EQ(opened, 1);  // others may keep it
    EXPECT_THAT(shown(), ElementsAre(number));
    EXPECT_EQ(menu->btnBuild->position().y < -540, row.effect && row.fromMainUI);
    main().CloseWindow(number, [&] { ++closed; });
    frames(0.6f);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_GT(menu->btnBuild->position().y, -540);
  }
}

TEST_F(UiWindows, CloseAtOnceWhileTheyAreStillOpening) {
  constexpr int window = WindowType::HeadEdit;
  makePlain(window);
  int opened = 0, closed = 0;
  const auto close = [&] { main().CloseWindow(window, [&] { ++closed; }); };
  main().InitWindow(window, {}, [&] { ++opened; });
  frames(0.1f);
  close();
  close();  // a second tap
  frames(0.6f);
  EXPECT_THAT(shown(), IsEmpty());
  close();  // nobody hears of a window that was closed already
  frames(0.6f);
  EXPECT_EQ(std::pair(opened, closed), std::pair(0, 1));
}

TEST_F(UiWindows, OpenByName) {
  using W = WindowType;
  const struct {
    int window;
    std::function<void(MainButtonUi&)> open, close;
  } cases[] = {
      {W::Red, [](auto& m) { m.openRed(one(Type::hongsejidi)); }, [](auto& m) { m.closeRed(); }},
      {W::Hero, [](auto& m) { m.openHero({}); }, [](auto& m) { m.closeHero(); }},
      {W::HeroEmploy, [](auto& m) { m.openEmploy(); }, {}},
      {W::Task, [](auto& m) { m.openTask({}); }, [](auto& m) { m.closeTask(); }},
      {W::AchievementTask, [](auto& m) { m.openAchievement(); }, [](auto& m) { m.closeAchievementTask(); }},
      {W::Inventory, [](auto& m) { m.openInventory(); }, [](auto& m) { m.closeInventory(); }},
      {W::Shop, [](auto& m) { m.openShop({}); }, [](auto& m) { m.closeShop(); }},
      {W::HeroShop, [](auto& m) { m.openHeroShop(one(Type::rencaishichang)); },
       [](auto& m) { m.closeHeroShop(); }},
      {W::Setting, [](auto& m) { m.openSetting(); }, [](auto& m) { m.closeSetting(); }},
      {W::Factory, [](auto& m) { m.openFactory(one(Type::siliaochang), {}); },
       [](auto& m) { m.CloseFactory(); }},
      {W::Breed, [](auto& m) { m.openBreed(one(Type::danjichang), {}); }, [](auto& m) { m.closeBreed(); }},
      {W::UnlockWindow, [](auto& m) { m.OpenUnlockBuildingWindow(one(Type::kuaidizhan)); }, {}},
      {W::HeadEdit, [](auto& m) { m.showHeadEdit(); }, {}},
      {W::BonusTip, [](auto& m) { m.showBonusTip(std::make_shared<ItemShowRes>()); }, {}},
      {W::BonusTip, [](auto& m) { m.showBonusTip(std::make_shared<FishingResultRes>()); }, {}},
      {W::Express, [](auto& m) { m.openExpress(); }, {}},
      {W::Express, [](auto& m) { m.openExpress(one(Type::kuaidizhan)); }, {}},
      {W::Train, [](auto& m) { m.openTrain(); }, [](auto& m) { m.CloseTrain(); }},
      {W::Train, [](auto& m) { m.openTrain(one(Type::gaotie)); }, [](auto& m) { m.CloseTrain(); }},
      {W::Port, [](auto& m) { m.openPort(); }, [](auto& m) { m.ClosePort(); }},
      {W::Port, [](auto& m) { m.openPort(one(Type::gangkou)); }, [](auto& m) { m.ClosePort(); }},
      {W::HeroWorkingSite, [](auto& m) { m.openWorkingSite(one(Type::fandian)); }, {}},
      {W::Rank, [](auto& m) { m.showRank(3); }, {}},
      {W::Help, [](auto& m) { m.showHelp(Tarn::Ids::TipType::helpPort); }, {}},
      {W::SkipUI, [](auto& m) { m.openType1SkipUI(5001, {}); }, [](auto& m) { m.CloseSkipUI(); }},
      {W::SkipUIExpress, [](auto& m) { m.openType2SkipUI(5001, 3, {}, W::SkipUIExpress); }, {}},
      {W::MailBox, [](auto& m) { m.showMailBox(); }, {}},
      {W::NoticeBox, [](auto& m) { m.showEventNotice(std::make_shared<NoticeListRes>()); }, {}},
      {W::ExchangeWnd, [](auto& m) { m.openExchangeWnd(); }, {}},
      {W::ChargeWnd, [](auto& m) { m.openChargeWnd(); }, {}},
      {W::Welfare, [](auto& m) { m.ShowWelfare(); }, {}},
      {W::FriendWnd, [](auto& m) { m.showFriendWnd(); }, {}},
      {W::MiniGamesEntry, [](auto& m) { m.OpenMiniGamesEntry(); }, {}},
      {W::steal, [](auto& m) { m.OpenSteal(); }, {}},
      {W::Manure, [](auto& m) { m.OpenManure(); }, {}},
      {W::SnowseasonWnd, [](auto& m) { m.openSnowSeasonWnd(); }, {}},
      {W::RecommendTask, [](auto& m) { m.OpenRecomTask(); }, {}},
      {W::Privilege, [](auto& m) { m.OpenPrivilege(); }, {}},
      {W::ActiveTicket, [](auto& m) { m.OpenActiveTicket(); }, {}},
      {W::ItemMessage, [](auto& m) { m.openItemMessage(5001, MainMenuManager::instance->btnBuild, 0); }, {}},
      {W::Market, [](auto& m) { m.OpenMarket({}); }, [](auto& m) { m.CloseWindow(W::Market, {}); }},
      {W::RedDotTips, [](auto& m) { m.OpenRedDotTips(); }, {}},
      {W::MasterStrokeManager, [](auto& m) { m.OpenMasterStroke(); }, {}},
      {W::BuildingFinish, [](auto& m) { m.openFinishBuilding(one(Type::nainiuchang)); },
       [](auto& m) { m.CloseFinishBuilding(); }},
      {W::Share, [](auto& m) { m.openShare(); }, [](auto& m) { m.CloseShare(); }},
      {W::FishingWnd, [](auto& m) { m.openFishingPool(one(Type::fishing), {}); },
       [](auto& m) { m.closeFishingPool({}); }},
      {W::MiniGamesEntryNew, [](auto& m) { m.OpenMiniGamesEntryNew(); }, {}},
      {W::MonthlyCardWnd, [](auto& m) { m.OpenMonthlyCard(); }, {}},
      {W::GoodsNotEnoughPop,
       [](auto& m) {
         m.OpenGoodsNotEnoughPopUI({{5001, 2}}, 1, "Inv", {}, W::GoodsNotEnoughPop);
       },
       {}},
      {W::bonusnode,
       [](auto& m) {
         m.OpenBonusnodeUI({{5001, 2}}, MainMenuManager::instance->btnBuild, 0, {}, W::bonusnode);
       },
       {}},
      {W::AnnualPassWnd, [](auto& m) { m.OpenAnnualPass(); }, {}},
      {W::MarketWnd, [](auto& m) { m.OpenMarketWnd(1, 2); }, {}},
  };
  for (const auto& [window, open, close] : cases) {
    SCOPED_TRACE(WindowManager::Path[size_t(window)].prefab);
    EXPECT_THAT(after(open), ElementsAre(window));
    if (close) {
      EXPECT_THAT(after(close), IsEmpty());
    }
    closeAll();
  }
}

TEST_F(UiWindows, AskForTheirBadgesWithoutBeingSeen) {
  using W = WindowType;
  MainButtonUi::Window.clear();
  Settings::setInt("Show_Mini_Game_time", 1);  // else the mini games open by themselves
  makePlain(W::Train);
  FeatureWindow& train = feature(W::Train);
  const std::pair<int, std::function<void(MainButtonUi&)>> cases[] = {
      {W::Welfare, [](auto& m) { m.UpdateWelfare(); }},
      {W::NoticeBox, [](auto& m) { m.checkEventNotice(true); }},
      {W::Setting, [](auto& m) { m.onUpdateHead(); }},
      {W::Inventory, [](auto& m) { m.checkRedDotInventory(); }},
      {W::Express, [](auto& m) { m.CheckRedDotExpress(); }},
      {W::Port, [](auto& m) { m.CheckRedDotPort(); }},
      {W::Train, [](auto& m) { m.CheckRedDotTrain(false); }},
      {W::ChargeWnd, [](auto& m) { m.CheckRedDotChargeWnd(); }},
      {W::MiniGamesEntry, [](auto& m) { m.CheckMiniGamesEntry(); }},
      {W::FriendWnd, [](auto& m) { m.CheckRedDotNewFriend(); }},
      {W::RecommendTask, [](auto& m) { m.CheckRedDotCommTask(); }},
      {W::Privilege, [](auto& m) { m.InitPrivilege(); }},
      {W::ActiveTicket, [](auto& m) { m.InitActiveTicket(); }},
      {W::MasterStrokeManager, [](auto& m) { m.CheckRedDotMasterTask(); }},
  };
  for (const auto& [window, call] : cases) {
    EXPECT_THAT(after(call), IsEmpty());
    EXPECT_TRUE(MainButtonUi::Window.contains(window)) << WindowManager::Path[size_t(window)].prefab;
  }
  EXPECT_EQ(train.heard, str("0 ", int(Type::gaotie)));
}

TEST_F(UiWindows, AreToldWhatTheyAreOpenedFor) {
  makePlain(WindowType::SkipUI);
  makePlain(WindowType::GoodsNotEnoughPop);
  makePlain(WindowType::Rank);
  FeatureWindow& recipe = feature(WindowType::SkipUI);
  main().openType2SkipUI(5001, 3, one(Type::siliaochang), WindowType::SkipUI);
  ASSERT_TRUE(until([&] { return !recipe.heard.empty(); }, 3));
  EXPECT_EQ(recipe.heard, str("5001 3 ", int(Type::siliaochang)));
  closeAll();
  FeatureWindow& missing = feature(WindowType::GoodsNotEnoughPop);
  after([](auto& m) { m.OpenGoodsNotEnoughPopUI({{1, 20}}, 2, "Inv", {}, WindowType::GoodsNotEnoughPop); });
  EXPECT_EQ(missing.heard, "20 2 Inv");
  closeAll();
  FeatureWindow& ranks = feature(WindowType::Rank);
  after([](auto& m) { m.showRank(3); });
  EXPECT_EQ(ranks.ActiveType, 3);
}

TEST_F(UiWindows, ATapOnOneButtonBlocksTheOthersForAMoment) {
  main().openHero({});
  main().openSetting();
  frames(1);
  EXPECT_THAT(shown(), ElementsAre(int(WindowType::Hero)));
  closeAll();
  const Ref<SceneObject> thing = MainMenuManager::instance->btnBuild;
  main().openItemMessage(5001, thing, 0);
  frames(0.4f);
  EXPECT_FALSE(LoadExcelData::AddLockMessageDic(UBuildingManager::pointerupID, 2));  // longer for the bubble
}

TEST_F(UiWindows, StayClosedBelowTheirLevelAndWithoutTheirBuilding) {
  const int level = std::exchange(Tarn::UserData::level, 1);
  EXPECT_THAT(after([](auto& m) { m.openEmploy(); }), IsEmpty());
  EXPECT_TRUE(seen(str("招募", MainMenuManager::GetEmployUnlockLevel(), "级开启")));
  EXPECT_THAT(after([](auto& m) { m.openTask({}); }), IsEmpty());
  EXPECT_THAT(after([](auto& m) { m.OpenMarket({}); }), IsEmpty());
  Tarn::UserData::level = level;
  const int warehouse = std::exchange(Tarn::CommonVariable::InventoryBuildingId, -1);
  EXPECT_THAT(after([](auto& m) { m.openInventory(); }), IsEmpty());
  Tarn::CommonVariable::InventoryBuildingId = warehouse;

  one(Type::kuaidizhan)->locked = true;
  EXPECT_THAT(after([](auto& m) { m.openExpress(); }), ElementsAre(int(WindowType::UnlockWindow)));
}

TEST_F(UiWindows, RipeFieldsAreHarvestedAtOnce) {
  for (const char* field : {"101", "102", "103", "104"}) {
    SceneObject& crop = Scene::root().addChild(field);
    crop.add<CropManager>().canHarvest = std::string(field) != "103";
    PlantManager::cropList.push_back(crop);
  }
  log.clear();
  main().harvestAllPlant();
  EXPECT_EQ(std::ranges::count(log, "发送消息：BuildingSynthesisCollectReq"), 3);
}
