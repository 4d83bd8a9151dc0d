// From the makers' logo to the login window, as the player sees it: against the local server, by touch.
#include <nlohmann/json.hpp>
#include <thread>

#include "core/LoadExcelData.h"
#include "engine/app.h"
#include "engine/assets.h"
#include "engine/bridge.h"
#include "engine/camera.h"
#include "engine/catalogue.h"
#include "engine/desktopPhone.h"
#include "engine/device.h"
#include "engine/inputField.h"
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "server/update.h"
#include "startup/AAConfig.h"
#include "startup/AAUpdate.h"
#include "startup/ApkDownloadManager.h"
#include "startup/EventManager.h"
#include "startup/ExitManager.h"
#include "tests/support/fullDisk.h"
#include "tests/support/play.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace fs = std::filesystem;

class Startup : public Play {
 protected:
  const Path content = dataFolder() / "served";
  const SigningKey key = SigningKey::kept();

  void SetUp() override {
    Catalogue::trust(key.publicKey);  // from here on, of the small content
    server.of<Updates>().content = content;
  }

  // Content that is downloaded in no time: a script, no tables, the login window and some news.
  static constexpr auto noTables = R"({"totalLength": 0, "t_filelist": [], "t_tablelist": []})";
  void pack(const std::string& news, const std::string& script = "", const std::string& tables = noTables) {
    writeCatalogue(content,
                   {{"Assets/HotConfig/XLuaNames.txt", "txt", "scripts", {"xluatxt"}, "main.txt,\n"},
                    {"main.txt", "txt", "scripts", {"xluatxt"}, script},
                    {"news.txt", "txt", "news", {"news"}, news},
                    {"Data/GameData/json/t_filelist.json", "json", "tables", {"common"}, tables},
                    {"Prefab/UI/Login/Login.prefab", "prefab", "login", {"common"}, "<text text='登录'/>"}},
                   key);
  }
  void start() {
    Scene::load("LaunchScene");
    frames(0.1f);
  }
  bool shows(const std::string& text) {
    return until([&] { return bool(seen(text)); });
  }
  bool atLogin() { return shows("登录"); }
};

TEST_F(Startup, BringsTheContentOnTheFirstStartAndChangesAfterwards) {
  pack("第一天", "Log.info('脚本在运行')");
  start();
  frames(1.2f);
  picture("startup_makers");
  EXPECT_EQ(Scene::current(), "LaunchScene");
  ASSERT_TRUE(shows("加载完成"));
  picture("startup_update");
  ASSERT_TRUE(atLogin());
  EXPECT_EQ(*Assets::load<std::string>("news.txt"), "第一天");
  EXPECT_THAT(log, Contains("脚本在运行"));
  frames(0.1f);
  EXPECT_TRUE(EventManager::tolvanReady) << "nobody has heard of the channel";

  // The next day, after a logout: only what has changed is fetched, and the scripts don't run again.
  pack("第二天", "Log.info('脚本在运行')");
  log.clear();
  const uint32_t services = Scene::find("LoadGD")->number();
  EventManager::addPayCallback([] { FAIL() << "this was the last player's"; });
  EventManager::backToLogin();
  frames(0.1f);
  EXPECT_EQ(Scene::current(), "LaunchScene");
  ASSERT_TRUE(atLogin());
  EXPECT_EQ(Scene::find("LoadGD")->number(), services);
  EXPECT_THAT(EventManager::onPayCallbacks, IsEmpty());
  EXPECT_EQ(*Assets::load<std::string>("news.txt"), "第二天");
  EXPECT_THAT(log, Contains("热更资源总大小:9"));
  EXPECT_THAT(log, Not(Contains("脚本在运行")));
}

// Whatever goes wrong, the player is told, and the step is done again when he wants it.
TEST_F(Startup, GoesOnAfterEachFailedStep) {
  struct Case {
    const char* name;
    std::function<void()> harm;
    std::function<void()> mend;
    const char* told;
  };
  constexpr auto noVersion = "版本检测失败，请检查网络后重试", noContent = "资源检测失败，请检查网络后重试";
  const std::string version = "/orlith/game/update/appVersion/version", catalogue = "/ServerData/catalogue.";
  auto instead = [this](const std::string& path, std::optional<WebAnswer> answer) {
    return [=, this] { server.answerInstead(path, answer); };
  };
  const Case cases[] = {
      {"no server", instead(version, WebAnswer{"", 0}), instead(version, {}), noVersion},
      {"a silent server", [this] { server.setDelay(12); }, [this] { server.setDelay(0); }, noVersion},
      {"an error page", instead(version, WebAnswer{"<html>", 502}), instead(version, {}), noVersion},
      {"a reply without data", instead(version, WebAnswer{"{}"}), instead(version, {}), noVersion},
      {"no catalogue", instead(catalogue + "sig", WebAnswer{"", 404}), instead(catalogue + "sig", {}),
       noContent},
      {"a forged catalogue", instead(catalogue + "json", WebAnswer{"{}"}), instead(catalogue + "json", {}),
       noContent},
      {"a broken-off download", [this] { server.of<Updates>().breakAfter = 100'000; }, [] {},
       "下载中断，请检查网络后继续"},
  };
  char news = 'a';
  for (const Case& one : cases) {
    SCOPED_TRACE(one.name);
    pack(std::string(200'000, news++));
    one.harm();
    start();
    ASSERT_TRUE(shows(one.told));
    if (&one == cases) picture("startup_no_server");
    EXPECT_FALSE(seen("登录"));
    one.mend();
    click("重试");
    EXPECT_TRUE(atLogin());
  }
}

TEST_F(Startup, FetchesTheContentFromWhereTheVersionServiceSays) {
  pack("旧地址");
  Server other{{.content = dataFolder() / "moved"}};
  fs::copy(content, dataFolder() / "moved");
  fs::remove_all(content);
  server.of<Updates>().hotUrl = other.address() + "/ServerData";
  start();
  ASSERT_TRUE(atLogin());
  EXPECT_EQ(*Assets::load<std::string>("news.txt"), "旧地址");
}

TEST_F(Startup, OffersANewClientUntilThePlayerHasIt) {
  const std::string required = "检测到有新的客户端版本需要更新，请更新后进行游戏";
  std::vector<std::string> opened;
  Device::openAddressesBy([&](const std::string& address) { opened.push_back(address); });
  pack("新闻");
  server.of<Updates>().packVersion = 1'000'000;
  start();
  ASSERT_TRUE(shows("检测到有新的客户端版本，是否更新?"));
  picture("startup_package");
  click("取消");
  EXPECT_TRUE(atLogin());

  server.of<Updates>().gameCanEnter = false;
  start();
  ASSERT_TRUE(shows(required));
  EXPECT_FALSE(seen("取消"));
  click("更新");
  EXPECT_THAT(opened, ElementsAre(server.address() + "/download"));
  Device::setFocused(false);
  frames(5);
  EXPECT_FALSE(seen(required));
  Device::setFocused(true);
  EXPECT_TRUE(shows(required));
  EXPECT_FALSE(seen("登录"));
}

TEST_F(Startup, ABrokenScriptIsReplacedByTheNextContent) {
  pack("新闻", "error('笔误'");
  start();
  ASSERT_TRUE(shows("脚本加载失败，请重试"));
  pack("新闻", R"(hotfix("EventManager.moveTaskToBack", function() Log.info("小镇在后台") end))");
  click("重试");
  ASSERT_TRUE(atLogin());
  Phone::answer("LoadGD", "moveTaskToBack");
  frames(0.1f);
  EXPECT_THAT(log, Contains("小镇在后台"));
}

// It may fail long after it was packed, for everybody at once.
TEST_F(Startup, GoesOnWithWhatAFailingScriptHasDone) {
  pack("新闻", R"(every(1, function() Log.info("滴答") end)
                  hotfix("nameEdit.rename", function() end))");
  start();
  ASSERT_TRUE(atLogin());
  EXPECT_THAT(log, Contains(StartsWith("main:2: nothing can be replaced under the name nameEdit.rename")));

  EventManager::backToLogin();
  frames(0.1f);
  ASSERT_TRUE(atLogin());
  log.clear();
  frames(2.5f);
  const auto onceASecond = Contains("滴答").Times(testing::AllOf(testing::Ge(2), testing::Le(3)));
  EXPECT_THAT(log, onceASecond);

  pack("新闻", R"(every(1, function() Log.info("滴答") end)
                  hotfix("EventManager.moveTaskToBack", function() Log.info("小镇在后台") end))");
  EventManager::backToLogin();
  frames(0.1f);
  ASSERT_TRUE(atLogin());
  log.clear();
  Phone::answer("LoadGD", "moveTaskToBack");
  frames(2.5f);
  EXPECT_THAT(log, Contains("小镇在后台")) << "the mended script runs";
  EXPECT_THAT(log, onceASecond);
}

TEST_F(Startup, AScriptThatKeepsAllMemoryKeepsNobodyOut) {
  pack("新闻", R"(later(0, function()
                    for i = 1, 240 do all = {all, ('x'):rep(1e6)} end
                    while true do all = {all} end
                  end))");
  start();
  ASSERT_TRUE(atLogin());
  frames(0.1f);
  ASSERT_THAT(log, Contains(testing::HasSubstr("not enough memory")));
  EventManager::backToLogin();
  frames(0.1f);
  EXPECT_TRUE(atLogin());
}

TEST_F(Startup, NobodyPlaysWithoutTables) {
  pack("新闻", "", R"({"totalLength": 0,})");
  start();
  ASSERT_TRUE(shows("游戏数据加载失败，请重试"));
  EXPECT_FALSE(seen("登录"));
  pack("新闻");
  click("重试");
  EXPECT_TRUE(atLogin());
  EXPECT_TRUE(until([] { return LoadExcelData::finished; }));
}

// It is the first start, so that not even the device's number can be kept.
TEST_F(Startup, TellsThatTheDiskIsFull) {
  pack("新闻");
  {
    const FullDisk full;
    start();
    ASSERT_TRUE(shows("设备的存储空间不足，请清理后重试"));
  }
  click("重试");
  EXPECT_TRUE(atLogin());
}

// What the version service answers, and what the client makes of it.
TEST_F(Startup, ReadsTheVersionService) {
  struct Case {
    std::string data;
    int code, operate;
    std::string root;
  };
  const int own = AAConfig::versionCode = 100;
  const Case cases[] = {
      {R"({"packVersion": 100, "hotUrl": "https://a.example/x"})", 0, 0, "https://a.example/x/"},
      {R"({"packVersion": "101", "hotUrl": "https://b.example/", "gameCanEnter": "True", "packUrl": "p"})", 0,
       1, "https://b.example/"},
      {R"({"packVersion": 101, "hotUrl": "https://b.example/", "gameCanEnter": false, "packUrl": ""})", 0, 4,
       "https://b.example/"},
      {R"({"packVersion": 101, "hotUrl": "https://c.example/"})", -1, 0, "https://c.example/"},
      {R"({"packVersion": 100})", -1, 0, "https://c.example/"},
      {R"({"packVersion": "new", "hotUrl": ""})", -1, 0, "https://c.example/"},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.data);
    server.answerInstead("/orlith/game/update/appVersion/version", WebAnswer{"{\"data\":" + one.data + "}"});
    std::vector<int> result;
    AAUpdate::main().CheckUpdate(own, "tolvan", "velmora",
                                 [&](int code, int operate) { result = {code, operate}; });
    ASSERT_TRUE(until([&] { return !result.empty(); }));
    EXPECT_THAT(result, ElementsAre(one.code, one.operate));
    EXPECT_EQ(AAConfig::updateServer, one.root);
  }

  const std::string built = AAConfig::baseUpdateServer + "a.bundle";
  EXPECT_EQ(AAUpdate::InternalIdTransformFunc(built), "https://c.example/a.bundle");
  EXPECT_EQ(AAUpdate::InternalIdTransformFunc("https://c.example/a.bundle"), "https://c.example/a.bundle");
  AAConfig::updateServer = " ";
  EXPECT_EQ(AAUpdate::InternalIdTransformFunc(built), built);
}

TEST_F(Startup, CallsBackWhenThePlayerReturns) {
  Scene::root().addChild("LoadGD").add<EventManager>();
  std::vector<std::string> called;
  auto say = [&](const std::string& what) { return [&called, what] { called.push_back(what); }; };
  EventManager::addPayCallback(say("pay 1"));
  EventManager::addPayCallback([] { throw std::runtime_error("broken"); });
  EventManager::addPayCallback(say("pay 2"));
  Phone::answer("LoadGD", "onPayBack", "{}");
  frames(0.1f);
  EXPECT_THAT(called, ElementsAre("pay 2", "pay 1"));

  called.clear();
  EventManager::addFocusCallback(say("focus 1"));
  EventManager::addFocusCallback(say("focus 2"));
  EventManager::addPayCallback(say("pay 3"));
  EventManager::SetShareBack(say("shared"));
  frames(0.1f);
  EXPECT_THAT(called, IsEmpty());
  for (int round = 0; round < 2; ++round) {
    Device::setFocused(false);
    frames(0.1f);
    Device::setFocused(true);
    frames(0.1f);
    EXPECT_THAT(called, ElementsAre("pay 3", "focus 2", "focus 1", "shared"));
  }
}

namespace {

std::vector<float>* lengths = nullptr;  // of frames, the second of which makes a pause
const bool pausing = Loop::at(Phase::Frame, [] {
  if (!lengths) return;
  lengths->push_back(Time::delta);
  if (lengths->size() == 2) std::this_thread::sleep_for(std::chrono::milliseconds(700));
  if (lengths->size() == 4) App::quit();
});

}  // namespace

TEST_F(Startup, AfterAPauseTheGameGoesOnWhereItStood) {
  std::vector<float> all;
  lengths = &all;
  App::run();
  lengths = nullptr;
  EXPECT_GT(all.at(2), 0.3f);
  EXPECT_LT(all.at(2), 0.4f);
}

TEST_F(Startup, TheChannelDecidesWhetherTheGameEnds) {
  Scene::root().addChild("LoadGD").add<EventManager>();
  size_t asked = 0;
  DesktopPhone::chooseBy([&](const std::string& question, const Phone::Texts&) {
    EXPECT_EQ(question, "要离开小镇吗？");
    if (asked++ == 0) Input::key("Escape", true);  // once more, after staying
    return size_t(asked == 1);
  });
  frames(0.1f);
  Input::key("Escape", true);
  Input::key("Escape", false);
  App::run();  // ends only when the channel has said so
  EXPECT_EQ(asked, 2);
}

TEST_F(Startup, AsksOnceHoweverOftenEscapeIsPressedAndNeverWhileThePlayerTypes) {
  const std::string question = "要离开小镇吗？";
  Scene::root().addChild("LoadGD").add<EventManager>();
  SceneObject& canvas = Scene::root().addChild("canvas");
  canvas.add<Canvas>();
  InputField& field = canvas.addChild("field").add<InputField>();
  const auto escape = [&] {
    Input::key("Escape", true);
    Keyboard::press({"Escape"});
    Input::key("Escape", false);
    frames(0.1f);
  };
  frames(0.1f);
  field.focus();
  frames(0.1f);
  escape();
  EXPECT_FALSE(field.focused());
  EXPECT_FALSE(seen(question));
  for (int i = 0; i < 3; ++i) escape();
  ASSERT_TRUE(seen(question));
  click("再玩一会儿");
  frames(1);
  EXPECT_FALSE(seen(question));
}

TEST_F(Startup, WithoutTheChannelTheBackKeyEndsTheGame) {
  Scene::root().addChild("exit").add<ExitManager>();
  Input::key("Escape", true);
  App::run();
}

TEST_F(Startup, InstallsOnlyAWholePackage) {
  pack("新闻");
  start();
  ASSERT_TRUE(atLogin());
  ApkDownloadManager& downloads = *Scene::findComponent<ApkDownloadManager>(true);
  std::vector<std::string> installed;
  DesktopPhone::on("installApk", [&](const Phone::Texts& arguments) -> Value {
    installed.push_back(*readFile(arguments.at(0)));
    return {true};
  });
  const struct {
    const char* name;
    WebAnswer answer;
    bool good;
  } cases[] = {
      {"first package", {std::string(300'000, 'a')}, true},
      {"an error page", {"<html>not found", 404}, false},
      {"broken off", {std::string(300'000, 'b'), 200, "", 100'000}, false},
      {"nothing", {""}, false},
      {"next package", {std::string(200'000, 'c')}, true},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.name);
    installed.clear();
    server.answerInstead("/town.apk", one.answer);
    downloads.startDownLoad(server.address() + "/town.apk");
    EXPECT_TRUE(seen("新客户端下载中:0%"));
    if (one.good) {
      EXPECT_TRUE(until([&] { return !installed.empty(); }));
      EXPECT_TRUE(seen("新客户端下载中:100.00%"));
      EXPECT_THAT(installed, ElementsAre(one.answer.body));
    } else {
      EXPECT_TRUE(shows("新客户端下载失败，请稍后重试"));
      EXPECT_THAT(installed, IsEmpty());
    }
  }
}
