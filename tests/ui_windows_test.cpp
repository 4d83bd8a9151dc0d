// How the main screen opens windows: by number, by name, and what keeps it from doing so.
#include <random>

#include "core/cooldown.h"
#include "core/tables/item.h"
#include "core/tables/task.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/Fishing.pb.h"
#include "game/Item.pb.h"
#include "game/Notice.pb.h"
#include "inventory/NotEnoughUI.h"
#include "main/MainMenuManager.h"
#include "production/PlantManager.h"
#include "tests/support/town.h"
#include "tests/support/windows.h"
#include "toast/MessageBox.h"
#include "toast/ask.h"
#include "ui/Shade.h"
#include "ui/WindowManager.h"

using Type = BuildingType;

class UiWindows : public InTown {
 protected:
  void SetUp() override {
    InTown::SetUp();
    Settings::setInt("Show_Mini_Game_time", 1);  // else the mini games open by themselves
  }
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
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(UiWindows, OpenAndCloseByNumber) {
  const Ref<MainMenuManager> menu = MainMenuManager::instance;
  std::vector<std::string>
      problems;  // such as a part that the template lacks, or a request unknown to the server
  const auto logged = Log::subscribe(Log::On::MainThread, [&](const LogEntry& entry) {
    if (entry.type != LogType::Log) problems.push_back(entry.text);
  });
  for (const WindowManager::Row& row : WindowManager::Path) {
    SCOPED_TRACE(row.prefab);
    const Ref<UBuilding> building = placeOf(row.type);
    main().InitWindow(row.type, building, nullptr);
    main().InitWindow(row.type, building, nullptr);  // a second tap
    frames(building ? 1.2f : 0.6f);
    EXPECT_THAT(std::exchange(problems, {}), IsEmpty());
    EXPECT_THAT(shown(), ElementsAre(row.type));
    EXPECT_EQ(menu->btnBuild->position().y < -540, row.withEffect() && row.fromMainUI());
    main().CloseWindow(row.type, nullptr);
    frames(0.6f);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_GT(menu->btnBuild->position().y, -540);
  }
}

TEST_F(UiWindows, ANumberThatNoWindowHasBlocksNothing) {
  const auto show = [](int number) { return [=](MainButtonUi& main) { main.show(number); }; };
  EXPECT_THAT(after(show(999)), IsEmpty());
  EXPECT_TRUE(main().isMainUI());
  EXPECT_THAT(after(show(WindowType::Welfare)), ElementsAre(int(WindowType::Welfare)));
}

// Their pictures are build/shots/window_NAME_WIDTH.png.
class WindowsOnScreen : public UiWindows, public testing::WithParamInterface<Vec2> {
 protected:
  static void expectFitting(const Text& text) {
    const Rect box = text.object().rect(), place = text.object().worldRect();
    const auto& lines = text.lines();
    const size_t signs = text.text().size() / 3;  // Chinese ones
    if (box.w > 2 * text.fontSize && signs <= 6 && text.text().find('\n') == std::string::npos)
      EXPECT_EQ(lines.size(), 1) << "torn: " << text.text();
    for (const Text::Line& line : lines)
      if (box.w > 0) EXPECT_LE(line.width, box.w + 1) << "too long: " << text.text();
    if (text.object().inParents<ScrollView>()) return;  // its end may wait outside
    const Canvas& canvas = *text.object().inParents<Canvas>();
    const Rect screen = canvas.object().worldRect();
    const Vec2 middle = place.center();
    EXPECT_TRUE(screen.contains(middle)) << "outside: " << text.text();
  }
};

TEST_P(WindowsOnScreen, AreWhole) {
  Screen::resize(GetParam());
  for (const WindowManager::Row& row : WindowManager::Path) {
    SCOPED_TRACE(row.prefab);
    main().InitWindow(row.type, placeOf(row.type), nullptr);
    frames(1.5f);
    picture(str("window_", Path(row.prefab).filename().string(), "_", GetParam().x));
    for (const Text* text : MainButtonUi::Window.at(row.type)->object().inChildren<Text>())
      if (text->object().activeInScene() && !text->text().empty()) expectFitting(*text);
    main().CloseWindow(row.type, nullptr);
    frames(0.6f);
  }
}

INSTANTIATE_TEST_SUITE_P(Sizes, WindowsOnScreen,
                         testing::Values(Vec2{1280, 720}, Vec2{2400, 1080}, Vec2{1024, 768}),
                         [](const auto& size) { return str("Wide", size.param.x); });

TEST_F(UiWindows, HoweverTheyComeAndGoTheMainScreenIsFreeInTheEnd) {
  for (unsigned seed = 0; seed < 12; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 chance(seed);
    for (int i = 0; i < 8; ++i) {
      const int type = WindowManager::Path[chance() % WindowManager::Path.size()].type;
      if (chance() % 3)
        main().InitWindow(type, placeOf(type), nullptr);
      else
        main().CloseWindow(type, nullptr);
      frames(step * float(chance() % 12));
    }
    frames(1.5f);  // some open when the server has answered
    std::vector<int> open = shown();
    std::ranges::shuffle(open, chance);
    for (const int type : open) {
      SCOPED_TRACE(type);
      main().CloseWindow(type, nullptr);
      ASSERT_TRUE(until([&] { return !MainButtonUi::opened<BaseWindow>(type); }, 2));
    }
    frames(0.5f);
    EXPECT_THAT(shown(), IsEmpty());
    EXPECT_TRUE(seen("userPannel"));
    EXPECT_FALSE(CameraManager::instance->IsUsingUI);
    EXPECT_GT(MainMenuManager::instance->btnBuild->position().y, -540);
  }
}

// Whatever lies below: buttons of the main screen, buildings, other windows.
TEST_F(UiWindows, AFingerThatTapsOnClosesOneAndOpensNone) {
  for (const WindowManager::Row& row : WindowManager::Path) {
    SCOPED_TRACE(row.prefab);
    main().InitWindow(row.type, placeOf(row.type), nullptr);
    frames(1.5f);
    if (const Ref<SceneObject> cross = seen("close")) tapOn(middleOf(*cross), 3);
    EXPECT_THAT(shown(), testing::Each(row.type)) << "of two crosses one above the other, only one was meant";
    closeAll();
  }
}

TEST_F(UiWindows, TheInstituteOfAFieldsSeedsLeadsBackToTheTown) {
  main().openPlant(one(Type::gengdi), 0);
  frames(0.5f);
  click("btnManure");
  frames(1);
  EXPECT_THAT(shown(), ElementsAre(int(WindowType::Manure)));
  click("close");
  frames(1);
  EXPECT_TRUE(main().isMainUI() && seen("userPannel"));
}

TEST_F(UiWindows, CloseAtOnceWhileTheyAreStillOpening) {
  constexpr int window = WindowType::HeadEdit;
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

// A new level, which may come at any moment, closes them without a word.
TEST_F(UiWindows, LeaveTheAmountsOnTheMainScreen) {
  for (const char* button : {"仓库", "商店", "addJewel"})
    for (const float after : {0.05f, 0.2f, 0.4f, 1.f}) {
      click(button);
      pass(after);
      main().CloseAllWnd();
      frames(1);
      EXPECT_TRUE(seen("jewelNode") && seen("addJewel")) << button << " after " << after;
    }
}

// The camera still travels to the factory.
TEST_F(UiWindows, DontComeWhenANewLevelIsFaster) {
  goTo(one(Type::gangkou));
  main().openFactory(one(Type::siliaochang), nullptr);
  pass(0.2f);
  closeAll();
  frames(1);
  EXPECT_THAT(shown(), IsEmpty());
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
      {W::UnlockWindow, [](auto& m) { m.OpenUnlockBuildingWindow(one(Type::weijiesuodikuai)); }, {}},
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
       [](auto& m) { m.OpenGoodsNotEnoughPopUI({{5001, 2}}, 1, "Inv", {}, W::GoodsNotEnoughPop); },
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
    SCOPED_TRACE(WindowManager::row(window)->prefab);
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
  const std::pair<int, std::function<void(MainButtonUi&)>> cases[] = {
      {W::Welfare, [](auto& m) { m.UpdateWelfare(); }},
      {W::NoticeBox, [](auto& m) { m.checkEventNotice(true); }},
      {W::Setting, [](auto& m) { m.onUpdateHead(); }},
      {W::Inventory, [](auto& m) { m.checkRedDotInventory(); }},
      {W::Express, [](auto& m) { m.CheckRedDotExpress(); }},
      {W::Port,
       [](auto& m) {
         MainMenuManager::instance->btnPort->parent()->setActive(true);  // as from level 15 on
         m.CheckRedDotPort();
       }},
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
    EXPECT_TRUE(MainButtonUi::Window.contains(window)) << WindowManager::row(window)->prefab;
  }
}

TEST_F(UiWindows, AreToldWhatTheyAreOpenedFor) {
  main().openType2SkipUI(5001, 3, one(Type::siliaochang), WindowType::SkipUI);
  EXPECT_TRUE(until([] { return bool(seen(std::string(ItemJsonData::getItemData(5001)->F_name))); }, 3));
  closeAll();
  after(
      [](auto& m) { m.OpenGoodsNotEnoughPopUI({{5001, 20}}, 2, "Inv", {}, WindowType::GoodsNotEnoughPop); });
  EXPECT_EQ(NotEnoughUI::PreType, "Inv");
  EXPECT_EQ(main().window<NotEnoughUI>(WindowType::GoodsNotEnoughPop)->Infos.at(5001), 20);
}

TEST_F(UiWindows, ATapOnOneButtonBlocksTheOthersForAMoment) {
  main().openHero({});
  main().openSetting();
  frames(1);
  EXPECT_THAT(shown(), ElementsAre(int(WindowType::Hero)));
  closeAll();
  const Ref<SceneObject> thing = MainMenuManager::instance->btnBuild;
  main().openItemMessage(5001, thing, 0);
  pass(0.4f);
  EXPECT_FALSE(tapped(2));  // longer for the bubble
}

TEST_F(UiWindows, StayClosedBelowTheirLevelAndWithoutTheirBuilding) {
  const int level = std::exchange(Tarn::UserData::level, 1);
  EXPECT_THAT(after([](auto& m) { m.openEmploy(); }), IsEmpty());
  EXPECT_TRUE(wasTold(str("招募", MainMenuManager::GetEmployUnlockLevel(), "级开启")));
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

TEST_F(UiWindows, OnlyTheUppermostDarkensWhatLiesBelow) {
  const auto dark = [](int window) {
    const Shade& shade = *MainButtonUi::Window.at(window)->object().inChildren<Shade>().front();
    return shade.get<Image>()->enabled();
  };
  main().InitWindow(WindowType::RecommendTask, nullptr, nullptr);
  frames(1);
  EXPECT_TRUE(dark(WindowType::RecommendTask));
  main().InitWindow(WindowType::Help, nullptr, nullptr);
  frames(1);
  EXPECT_TRUE(dark(WindowType::Help));
  EXPECT_FALSE(dark(WindowType::RecommendTask));
  main().CloseWindow(WindowType::Help, nullptr);
  frames(1);
  EXPECT_TRUE(dark(WindowType::RecommendTask));
  closeAll();

  // One that opens late, under a question.
  askPlayer("要走吗？", {});
  frames(0.5f);
  main().InitWindow(WindowType::RecommendTask, nullptr, nullptr);
  frames(1);
  EXPECT_FALSE(dark(WindowType::RecommendTask));
  EXPECT_TRUE(seen("要走吗？")->inParents<MessageBox>()->object().find("shade")->get<Image>()->enabled());
  picture("window_under_question");
  click("btnCancel");
  frames(1);
  EXPECT_TRUE(dark(WindowType::RecommendTask));
  closeAll();

  // One that is opened from the town as well as from other windows darkens only these.
  main().InitWindow(WindowType::ChargeWnd, nullptr, nullptr);
  frames(1);
  EXPECT_FALSE(dark(WindowType::ChargeWnd));
  closeAll();
  main().InitWindow(WindowType::Shop, nullptr, nullptr);
  frames(1);
  click("addJewel");
  frames(1);
  EXPECT_TRUE(dark(WindowType::ChargeWnd));
  picture("window_on_window");
}
