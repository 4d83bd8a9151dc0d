// What becomes of the log: the console inside the game, and the reports to the makers.
#include <thread>

#include "core/CustomConsole.h"
#include "core/CustomConsolePanel.h"
#include "core/OrlDebug.h"
#include "core/OrlLogBackReport.h"
#include "engine/dropdown.h"
#include "engine/text.h"
#include "net/ClientSocket.h"
#include "server/gm.h"
#include "server/logs.h"
#include "tests/support/town.h"

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class CoreLog : public Play {
 protected:
  SceneObject& canvas = Scene::root().addChild("canvas");
  Reports& reports = server.of<Reports>();

  // Sets the tools up without a town. F12 is held down over some frames, so that a frame can see
  // it pressed before it is let go.
  void openTools() {
    Scene::keptRoot().addChild("LoadGD").add<CustomConsole>();
    canvas.add<Canvas>();
    copy(*Assets::prefab("Prefab/UI/Tool/Tools.prefab"), &canvas);
    frames();
    Input::key("F12", true);
    frames();
    Input::key("F12", false);
  }
  // The newest entry is last. A cell that the search has blanked still counts, with an empty text.
  std::vector<std::string> cells() {
    std::vector<std::string> texts;
    for (const auto& cell : seen("content")->children())
      if (cell->name == "tcell") texts.push_back(cell->get<Text>()->text());
    return texts;
  }
  // The condition is checked under the server's lock, so it may read reports while the server is
  // adding to them.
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
  // 1200 entries are more than the 1000 cells the console shows.
  for (int i = 0; i < 1200; ++i) OrlDebug::Log(str("entry ", i));
  Log::write(LogType::Exception, "the needle", "thrown here\n");
  // It has the same text as the entry before and is dropped although the type differs. So the last
  // warning is at index 999 and the exception at 998.
  OrlDebug::LogWarning("the needle");  // told twice in a row
  OrlDebug::LogWarning("a warning");
  Log::write(LogType::Assert, "not kept");
  click("日志");
  frames();
  EXPECT_EQ(cells().size(), 1000);
  EXPECT_THAT(cells().back(), AllOf(HasSubstr("<color=#FFAB52>"), HasSubstr(" [ WARNING ] a warning")));
  EXPECT_THAT(cells()[998], AllOf(HasSubstr("<color=#51C2FF>"), HasSubstr("thrown here")));
  picture("console");

  // The search ignores case and blanks cells instead of removing them: 999 go empty, and the match
  // stays at 998 in another colour, without its stack trace.
  type("find", "NEEDLE");
  frames();
  const auto found = cells();
  EXPECT_EQ(std::count(found.begin(), found.end(), ""), 999);
  EXPECT_THAT(found[998], AllOf(HasSubstr("<color=#FF5151>"), Not(HasSubstr("thrown here"))));
  picture("console_search");
  click("clearfindbtn");
  frames();
  EXPECT_THAT(cells(), Not(Contains("")));

  seen("listtype")->get<Dropdown>()->open();
  frames();
  click("Assert");
  frames();
  EXPECT_TRUE(cells().empty());
  // The warning that follows repeats the last entry kept before. That it is shown proves that
  // clearing also forgets the text repeats are compared with.
  click("清空");
  OrlDebug::LogWarning("a warning");
  click("listtype");
  frames(0.5f);
  click("全部");
  frames();
  EXPECT_EQ(cells().size(), 1);
}

// The GM panel of a player in the town.
class CoreCommand : public InTown {
 protected:
  // F12 works both ways: with the panel open, the same call closes it.
  void openPanel() {
    Input::key("F12", true);
    frames();
    Input::key("F12", false);
  }
};

TEST_F(CoreCommand, GoesToTheServerButNotTwiceInARow) {
  openPanel();
  picture("gm_town");
  const int before = Tarn::UserData::exp;
  type("GmInput", "exp 5");
  // Two clicks with no frame between them send one command, so exp rises by 5 and not by 10. After
  // some frames the same text may go out again.
  click("发送");
  click("发送");
  frames(0.3f);
  EXPECT_EQ(Tarn::UserData::exp, before + 5);
  click("发送");
  frames(0.3f);
  EXPECT_EQ(Tarn::UserData::exp, before + 10);
  openPanel();
  EXPECT_FALSE(seen("GmInput"));
}

TEST_F(CoreCommand, IsTakenOnlyByAServerForTesters) {
  const int before = Tarn::UserData::exp;
  server.of<Commands>().allowed = false;
  command("exp 5");
  EXPECT_EQ(Tarn::UserData::exp, before);
}

// The setting belongs to somebody else, which shows that the clearing reaches beyond the player
// who is logged in.
TEST_F(CoreCommand, AsksBeforeItClearsEveryPlayersSettings) {
  Settings::setText("another player's", "address");
  openPanel();
  click("清除设置");
  frames(0.5f);
  picture("gm_clear");
  click("btnCancel");
  EXPECT_TRUE(Settings::has("another player's"));
  // This opens the panel only because it is closed by now; on an open one F12 would close it.
  openPanel();
  click("清除设置");
  frames(0.5f);
  click("btnConfirm");
  EXPECT_FALSE(Settings::has("another player's"));
}

TEST_F(CoreCommand, TriesALostConnection) {
  openPanel();
  // The socket is down right after the click and has to come back without another one.
  click("断线测试");
  EXPECT_FALSE(Net::Connection::socket()->isConnected());
  ASSERT_TRUE(until([] { return Net::Connection::socket()->isConnected(); }));
  frames(3);
  command("level 9");  // frames arrive again
  EXPECT_EQ(Tarn::UserData::level, 9);
}

TEST_F(CoreLog, ReportsJoinEventsAndSendErrorsApart) {
  for (const char* id : {"a", "b", "c"}) OrlLogBackReport::SendEvent(id, id);  // wait for the login window
  for (int logins = 0; logins < 2; ++logins) OrlLogBackReport::Init("velmora", "tolvan", "14896", "1.1.0");
  OrlLogBackReport::setUserToken("account");
  Log::warning("not reported");
  Log::error("broken");
  // The three events sent before Init arrive as one request in the order they were sent, even
  // though Init runs twice. The error goes in a request of its own.
  ASSERT_TRUE(reported([&] { return reports.events.size() == 1 && !reports.logs.empty(); }));
  OrlLogBackReport::release();
  Log::error("after the end");
  // Leaves time for a report sent after release to arrive, so that the count of 1 below means
  // something.
  frames(1);

  // Held to the end of the test, because token and joined refer into the server's own list.
  std::lock_guard hold(server.lock());
  const auto& [token, joined] = reports.events[0];
  EXPECT_EQ(joined["events"].size(), 3);
  EXPECT_EQ(joined["events"][2]["eventId"], "c");
  EXPECT_EQ(joined["AppId"], "");
  ASSERT_EQ(reports.logs.size(), 1);
  EXPECT_EQ(reports.logs[0].body["logs"]["msg"], "broken");
  EXPECT_EQ(reports.logs[0].body["infos"]["channel"], "tolvan");
  EXPECT_EQ(reports.logs[0].token, "account");
}
