// What becomes of the log: the console inside the game, and the reports to the makers.
#include <thread>

#include "core/CustomConsole.h"
#include "core/CustomConsolePanel.h"
#include "core/OrlDebug.h"
#include "core/OrlLogBackReport.h"
#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "game/General.pb.h"
#include "server/logs.h"
#include "tests/support/play.h"

using testing::HasSubstr;

class CoreLog : public Play {
 protected:
  SceneObject& canvas = Scene::root().addChild("canvas");
  Reports& reports = server.of<Reports>();

  void openTools() {
    Scene::keptRoot().addChild("LoadGD").add<CustomConsole>();
    canvas.add<Canvas>();
    copy(*Assets::prefab("Prefab/UI/Tool/Tools.prefab"), &canvas);
    frames();
    Input::key("F12", true);
    frames();
    Input::key("F12", false);
  }
  std::vector<std::string> cells() {
    std::vector<std::string> texts;
    for (const auto& cell : seen("content")->children())
      if (cell->name == "tcell") texts.push_back(cell->get<Text>()->text());
    return texts;
  }
  template <class F>
  bool reported(F condition) {
    return until([&] {
      std::lock_guard hold(server.lock());
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      return condition();
    });
  }
};

TEST_F(CoreLog, IsSearchedInsideTheGame) {
  openTools();
  picture("gm");
  for (int i = 0; i < 1200; ++i) OrlDebug::Log(str("entry ", i));
  OrlDebug::LogWarning("the needle");
  click("日志");
  frames();
  EXPECT_EQ(cells().size(), 1000);
  EXPECT_THAT(cells().back(), HasSubstr("the needle"));
  picture("console");
  type("find", "needle");
  frames();
  const auto found = cells();
  EXPECT_EQ(std::count_if(found.begin(), found.end(), [](const std::string& text) { return !text.empty(); }),
            1);
  click("清空");
  frames();
  EXPECT_TRUE(cells().empty());
}

TEST_F(CoreLog, ReportsJoinEventsAndSendErrorsApart) {
  OrlLogBackReport::SendEvent("early", "先到");
  OrlLogBackReport::Init("velmora", "tolvan", "14896", "1.1.0");
  ASSERT_TRUE(reported([&] { return reports.events.size() == 1; }));
  EXPECT_EQ(reports.events[0].body["AppId"], "");
  EXPECT_EQ(reports.events[0].token, "non_token");
  OrlLogBackReport::setUserToken("account");
  server.setDelay(0.2);  // what comes meanwhile waits together
  for (const char* id : {"a", "b", "c", "d"}) OrlLogBackReport::SendEvent(id, id);
  Log::warning("not reported");
  Log::error("broken");
  ASSERT_TRUE(reported([&] { return reports.logs.size() == 1; }));
  size_t events = 0;
  for (const auto& report : reports.events) events += report.body["events"].size();
  EXPECT_EQ(events, 5);
  EXPECT_LE(reports.events.size(), 3);
  EXPECT_EQ(reports.logs[0].body["logs"]["msg"], "broken");
  EXPECT_EQ(reports.logs[0].token, "account");
  OrlLogBackReport::release();
}
