// The main screen as the player uses it: its buttons and windows, the settings, what a new level brings.
#include "core/PlayerPrefsOverride.h"
#include "engine/device.h"
#include "engine/group.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "game/Info.pb.h"
#include "main/MainMenuManager.h"
#include "main/Setting.h"
#include "main/UserInfo.h"
#include "map/LoadingData.h"
#include "net/MsgManager.h"
#include "server/player.h"
#include "social/TalkManager.h"
#include "tests/support/town.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

using Tarn::UserData;

class UiMain : public InTown {
 protected:
  // What the template has put into a field.
  template <class T>
  static T& part(Component& owner, const char* field) {
    const Member& member = *owner.type().find(field);
    return *member.type->get(member.field(&owner)).template as<Ref<T>>();
  }
  void dragTo(const Slider& slider, float part) {
    const Rect bar = slider.object().worldRect();
    const Canvas& canvas = *slider.object().inParents<Canvas>();
    const Vec2 from = canvas.toScreen(slider.handle->worldPosition().xy());
    const Vec2 to = canvas.toScreen({bar.x + bar.w * part, bar.center().y});
    drag(from, to - from);
  }
};

TEST_F(UiMain, OpensWindowsAndComesBack) {
  picture("main");
  const auto places = [] {
    const MainMenuManager& menu = *MainMenuManager::instance;
    return std::array{menu.btnBuild->worldPosition(), menu.btnHero->worldPosition(),
                      menu.uid->object().worldPosition()};
  };
  const auto rest = places();
  const std::pair<const char*, const char*> buttons[] = {{"建造", "选择想要建造的东西"},
                                                         {"任务", "每日任务"},
                                                         {"仓库", "仓库"},
                                                         {"伙伴", "伙伴"},
                                                         {"商店", "商店"},
                                                         {"好友", "好友"},
                                                         {"邮件", "邮件"},
                                                         {"高铁", "高铁站"},
                                                         {"招募", "招募"},
                                                         {"特权", "特权"},
                                                         {"镇长", "镇长任务"}};
  for (const auto& [button, title] : buttons) {
    SCOPED_TRACE(button);
    frames(0.3f);
    click(button);
    ASSERT_TRUE(until([&, &title = title] { return seen("close") && seen(title); }, 3));
    frames(0.3f);
    EXPECT_FALSE(seen("btnBuild") && seen("userPannel"));
    click("close");
    ASSERT_TRUE(until([] { return !seen("close") && seen("userPannel"); }, 3));
    EXPECT_FALSE(MainButtonUi::_instance->uiusing);
  }
  frames(0.3f);
  EXPECT_TRUE(MainButtonUi::_instance->isMainUI());
  for (size_t i = 0; i < rest.size(); ++i) EXPECT_EQ(places()[i], rest[i]) << "it has not come back";
}

// Who taps where a button is about to come back means the button.
TEST_F(UiMain, NoBuildingBehindTheButtonsIsTappedBeforeTheyAreBack) {
  const auto isOpen = [](int window) { return bool(MainButtonUi::opened<BaseWindow>(window)); };
  const UBuilding& building = *UBuildingManager::buildingforTypeDic.at(BuildingType::kuaidizhan);
  const Vec2 button = middleOf(*seen("btnShop"));
  click("仓库");
  ASSERT_TRUE(until([&] { return isOpen(WindowType::Inventory); }));
  frames(1);
  const Camera& camera = *CameraManager::instance->MainCamera;
  const Vec3 place = building.object().worldPosition() + building.center;
  camera.object().setPosition(camera.object().position() + place - camera.toWorld(button));
  click("close");
  ASSERT_TRUE(until([&] { return !isOpen(WindowType::Inventory); }));
  ASSERT_TRUE(Input::topmost(button)->isInside(building.object()));
  press(button);
  frames(1);
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
}

TEST_F(UiMain, AWindowThatFollowsAnotherStays) {
  MainButtonUi& main = *MainButtonUi::_instance;
  main.openTask({});
  frames(0.6f);
  main.closeTask();
  main.openHero({});
  frames(1);
  const auto isOpen = [](int type) { return MainButtonUi::Window[type]->object().activeInScene(); };
  EXPECT_TRUE(isOpen(WindowType::Hero));
  EXPECT_FALSE(isOpen(WindowType::Task));
  EXPECT_FALSE(seen("userPannel"));
  main.closeHero();
  frames(0.6f);
  EXPECT_TRUE(seen("userPannel"));
}

TEST_F(UiMain, TheButtonsStayAwayAsLongAsOneWindowNeedsTheirRoom) {
  MainButtonUi& main = *MainButtonUi::_instance;
  const auto isOpen = [](int type) { return MainButtonUi::Window[type]->object().activeInScene(); };
  main.InitWindow(WindowType::Hero, {}, nullptr);
  frames(0.1f);
  main.InitWindow(WindowType::MailBox, {}, nullptr);
  frames(1);
  EXPECT_TRUE(isOpen(WindowType::Hero)) << "the other one came while it waited";
  EXPECT_TRUE(isOpen(WindowType::MailBox));
  main.CloseWindow(WindowType::MailBox, nullptr);
  frames(0.6f);
  EXPECT_FALSE(seen("userPannel"));
  main.CloseWindow(WindowType::Hero, nullptr);
  frames(0.6f);
  EXPECT_TRUE(seen("userPannel"));
}

// A phone is unfolded, or the screen is split, while a window is open.
TEST_F(UiMain, AScreenOfAnotherShapeHasEverythingAtItsEdges) {
  MainButtonUi& main = *MainButtonUi::_instance;
  MainMenuManager& menu = *MainMenuManager::instance;
  TalkManager& chat = *TalkManager::instance;
  const SceneObject& purse = part<SceneObject>(menu, "CurrencyNode");
  const auto purseAt = [&] {
    const Rect screen = menu.object().inParents<Canvas>()->object().worldRect(), own = purse.worldRect();
    return Vec2{screen.right() - own.right(), screen.top() - own.top()};
  };
  const auto places = [&] {
    return std::array{menu.btnBuild->anchored(), chat.object().anchored(), purse.anchored(), purseAt()};
  };
  const auto before = places();
  for (const Vec2 size : {Vec2{1440, 1080}, Vec2{2400, 1080}, Vec2{1920, 1080}}) {
    main.openShop({});
    frames(1);
    EXPECT_LT(menu.btnBuild->anchored().y, -120);
    Screen::resize(size);
    frames();
    EXPECT_EQ(purseAt(), before[3]) << "it is in the shop";
    main.closeShop();
    frames(1);
    chat.onClickShow();
    frames(1);
    chat.onClickHide();
    frames(1);
    for (size_t i = 0; i < before.size(); ++i) EXPECT_EQ(places()[i], before[i]) << i;
  }
}

TEST_F(UiMain, TheTestersPanelOpensWhenTheEdgeIsHeld) {
  const Vec2 edge{80, Screen::size().y - 4};
  Input::touch(0, TouchPhase::Began, edge);
  frames(1);
  Input::touch(0, TouchPhase::Ended, edge);
  frames();
  EXPECT_TRUE(seen("测试命令"));
}

TEST_F(UiMain, TheTownGoesAndComesStepByStep) {
  MainButtonUi& main = *MainButtonUi::_instance;
  const Image& cover = part<Image>(main, "fadeCover");
  const Group& loading = part<Group>(main, "loading");
  ToastManager::Instance->CreatToast("一路顺风", nullptr, 0, false);
  Tarn::MsgManager::KeyMsgOver = false;
  bool dark = false;
  main.fadeOut([&] { dark = true; });
  pass(0.4f);
  EXPECT_TRUE(covered());
  EXPECT_EQ(loading.opacity, 0);
  pass(1);
  EXPECT_FALSE(dark);
  pass(0.3f);
  EXPECT_TRUE(dark);
  EXPECT_EQ(loading.opacity, 1);
  EXPECT_FALSE(Tarn::MsgManager::KeyMsgOver);
  picture("main_cover");

  main.fadeIn(nullptr);
  EXPECT_TRUE(Tarn::MsgManager::KeyMsgOver)
      << "what waits for the town may come as soon as it begins to show";
  pass(0.9f);
  EXPECT_EQ(loading.opacity, 1);
  pass(1.2f);
  EXPECT_EQ(loading.opacity, 0);
  EXPECT_GT(cover.color.a, 0.8f);
  pass(1.2f);
  EXPECT_FALSE(covered());
  EXPECT_FALSE(seen("一路顺风")) << "the cover has stopped what it does not own";
}

TEST_F(UiMain, TheSideMenuUnrollsAndLeadsOn) {
  click("更多");
  frames(0.8f);
  picture("main_menu");
  click("设置");
  ASSERT_TRUE(until([] { return bool(seen("返回登录")); }, 3));
}

TEST_F(UiMain, SettingsChangeTheSoundAndKeepIt) {
  UserData::BGMSwitch = false;
  UserData::BGMVulome = 0.5f;
  click("headImg");
  ASSERT_TRUE(until([] { return bool(seen("返回登录")); }, 3));
  frames(0.5f);
  picture("settings");
  EXPECT_EQ(UserData::BGMVulome, 0.5f) << "showing a slider at 0 is no move";
  Setting& window = *Setting::instance;
  Slider &music = part<Slider>(window, "bgmSlider"), &effects = part<Slider>(window, "clipSlider");
  EXPECT_EQ(music.value(), 0);

  click(part<SceneObject>(window, "bgmOff"));
  EXPECT_TRUE(UserData::BGMSwitch);
  EXPECT_EQ(music.value(), 0.5f);
  dragTo(effects, 0.25f);
  EXPECT_NEAR(UserData::CLIPVulome, 0.25f, 0.02f);
  dragTo(effects, -1);
  EXPECT_EQ(part<Text>(window, "soundSwitchTxt").text(), "关");
  EXPECT_TRUE(UserData::CLIPSwitch);
  click(part<SceneObject>(window, "shakeOff"));

  click("兑换码");
  type("exchangeCode", "写错了");
  click("btnSend");
  EXPECT_TRUE(until([] { return bool(seen("兑换码无效或已使用")); }, 3));
  frames(1);
  type("exchangeCode", "  雾岭传说 ");
  click("btnSend");
  EXPECT_TRUE(until([] { return !seen("exchangeCode"); }, 3)) << "the code was not taken";
  ASSERT_TRUE(until([] { return bool(seen("获得奖励")); }, 3));
  click("收下");
  frames(0.5f);
  click("close");
  ASSERT_TRUE(until([] { return !seen("返回登录"); }, 3));
  EXPECT_EQ(PlayerPrefsOverride::GetFloat("clipvolume", 1), 0);
  EXPECT_EQ(PlayerPrefsOverride::GetInt("bgmswitch"), 1);
  EXPECT_EQ(PlayerPrefsOverride::GetInt("shakeswitch"), 1);
}

TEST_F(UiMain, TheTownGetsAnotherName) {
  click("headImg");
  ASSERT_TRUE(until([] { return bool(seen("btnName")); }, 3));
  click("btnName");
  type("nameText", "花 溪a镇!");
  EXPECT_EQ(seen("nameText")->get<InputField>()->text(), "花溪镇");
  picture("settings_name");
  click("btnConfirm");
  ASSERT_TRUE(until([] { return !seen("btnConfirm"); }, 3));
  EXPECT_EQ(UserData::townName, "花溪镇");
  EXPECT_TRUE(seen("花溪镇")) << "the settings show the old name";
}

TEST_F(UiMain, TheBarTellsWhatThePlayerHas) {
  EXPECT_EQ(UserInfo::amount(99999), "99999");
  EXPECT_EQ(UserInfo::amount(123456), "123K");
  UserInfo& bar = *UserInfo::instance;
  const Vec3 rest = bar.addGold->object().position();
  command("item 2 130000");
  EXPECT_TRUE(seen("150K"));
  bar.OpenAddGoldNum(5);
  frames(0.3f);
  picture("main_gain");
  bar.updateInfo(nullptr, false);
  bar.OpenAddGoldNum(7);
  frames(1.2f);
  EXPECT_EQ(bar.addGold->object().position().y, rest.y) << "the label has drifted";

  const struct {
    int level, experience;
    const char* part;
  } cases[] = {{999, 0, "0%"}, {999, 5, "100%"}, {12, 0, "0%"}};
  for (const auto& one : cases) {
    UserData::level = one.level;
    UserData::exp = one.experience;
    bar.updateInfo(nullptr, false);
    EXPECT_EQ(part<Text>(bar, "exp").text(), one.part) << one.level;
  }
}

TEST_F(UiMain, TheExperienceLiesUnderNothingElse) {
  ASSERT_TRUE(seen("buffListContent"));
  click("progress");
  frames(0.3f);
  const Ref<SceneObject> board = seen("levelNumBoard");
  EXPECT_TRUE(Input::topmost(middleOf(*board))->isInside(*board));
  click(board);
  EXPECT_FALSE(board->active());
}

TEST_F(UiMain, SaysHowLongThingsLast) {
  const std::tuple<int, bool, const char*> cases[] = {
      {3600, false, "1小时"}, {3599, false, "59分钟"}, {59, false, "59秒"},     {120, false, "2分钟"},
      {3660, false, "1小时"}, {90000, true, "1天"},    {90000, false, "25小时"}};
  for (const auto& [seconds, days, text] : cases) EXPECT_EQ(MainMenuManager::timeLeft(seconds, days), text);
}

TEST_F(UiMain, ItSnowsUntilTheWeatherClears) {
  using Weath = WeatherConfig::Weath;
  for (const auto& [weather, snows] :
       {std::pair{int(Weath::snow), true}, {int(Weath::spring), true}, {0, false}}) {
    LoadingData::weathId = weather;
    frames(3);
    EXPECT_EQ(bool(seen("snowEffectNode")), snows) << weather;
    if (weather == Weath::snow) picture("main_snow");
  }
}

// A player just below the level that opens the trains.
class UiNewLevel : public UiMain {
 protected:
  static constexpr int trains = 8;
  void SetUp() override {
    player.of<Profile>().level = trains - 1;
    UiMain::SetUp();
  }
  static bool stands() { return MainMenuManager::instance->btnTrain->activeInScene(); }
  static bool hasPlace() { return MainMenuManager::instance->btnTrain->parent()->activeInScene(); }
};

TEST_F(UiNewLevel, LetsAButtonFlyToItsPlace) {
  EXPECT_FALSE(hasPlace());
  MainButtonUi::_instance->openHero({});
  frames(1);
  command(str("level ", trains));
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
  frames(0.5f);
  EXPECT_TRUE(hasPlace());
  EXPECT_FALSE(stands());
  click("太棒了");
  frames(1);
  click("太棒了");  // for the task that the level fulfils
  ASSERT_TRUE(until([] { return bool(seen("unlocked")); }, 5));
  frames(0.5f);
  picture("main_unlock");
  EXPECT_TRUE(until([] { return stands(); }, 5));
  EXPECT_FALSE(MainMenuManager::unlockIDLevelDic.contains(Tarn::Ids::MODEL_ID::train));
}

TEST_F(UiNewLevel, AnnouncesAButtonOnce) {
  command(str("level ", trains));
  for (int celebrated = 0; celebrated < 2; ++celebrated) {
    click("太棒了");
    frames(1);
  }
  ASSERT_TRUE(until([] { return stands(); }, 8));
  logInAgain(account);
  EXPECT_TRUE(stands());
  EXPECT_FALSE(until([] { return bool(seen("unlocked")); }, 4));
}

TEST_F(UiNewLevel, ShowsAButtonAtOnceWhenTheNextLevelIsReached) {
  command(str("level ", trains + 1));
  frames(0.1f);
  EXPECT_TRUE(stands());
}
