// Texts, times, and the queue and the cooldown that all requests pass.
#include <gmock/gmock.h>

#include <regex>
#include <thread>

#include "core/LoadExcelData.h"
#include "core/Loom.h"
#include "core/TimeUtils.h"
#include "core/cooldown.h"
#include "core/utils.h"
#include "core/utilsManager.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/time.h"
#include "engine/utf.h"

using testing::ElementsAre;

namespace {

TEST(CoreText, IsCutByTheOddMeasureOfItsPlaces) {
  const std::pair<const char*, const char*> cases[] = {
      {"abcdefgh", "abcdefgh"},
      {"abcdefghi", "abcdefg..."},
      {"一二三四五六七", "一二三四五六七"},
      {"", ""},
      {"一二三四五六七八九十", "一二三四五六..."},
      {"ab", "ab"},
  };
  for (const auto& [text, cut] : cases) EXPECT_EQ(utils::StringCutByBytes(text, 8), cut);
}

TEST(CoreText, TellsSizesColoursAndCharacters) {
  const std::pair<int64_t, const char*> sizes[] = {
      {-5, ""},        {0, ""},         {1023, "1023B"},      {1024, "1.00K"},
      {1536, "1.50K"}, {2047, "1.99K"}, {1048575, "1023.99K"}};
  for (const auto& [size, text] : sizes) EXPECT_EQ(utils::getSizeDes(size), text);
  EXPECT_NEAR(utils::getColorFromString("#FF8000").g, 0.50196, 1e-4);
  EXPECT_EQ(utils::getColorFromString("# ff "), (Color{0, 0, 1, 1}));
  for (const char* wrong : {"nonsense", "", "#", "#1234567890"})
    EXPECT_EQ(utils::getColorFromString(wrong), (Color{0, 0, 0, 1})) << wrong;
  EXPECT_TRUE(utils::isNumber("0042") && utils::isNumber("１２") && utils::isNumber("7\n"));
  EXPECT_FALSE(utils::isNumber("") || utils::isNumber("12a"));
  EXPECT_EQ(utils::getSimpleOrNum("My云上 小镇7號😀"), "云上小镇7");
  EXPECT_EQ(utils::getSimpleNumOrSymbol("好！#a 1"), "好！ 1");
}

TEST(CoreText, CountsInUtf16Units) {
  const std::u16string units = Utf::to16("云😀a");
  EXPECT_EQ(units.size(), 4);
  EXPECT_EQ(Utf::from16(units), "云😀a");
  EXPECT_EQ(Utf::from16(units.substr(0, 2)), "云");  // half a character is none
}

// A message in a box that is five characters wide.
class CoreMessage : public testing::Test {
 protected:
  Text& text = Scene::root().addChild("message").add<Text>();

  void SetUp() override {
    text.object().setSize({215, 400});
    text.fontSize = 40;
  }
  void TearDown() override { Scene::reset(); }

  void show(const std::string& message) { utilsManager::GetInstance().getSimpleMessage(text, message, true); }
  // As it stands in the end, with a bar for every break that was put in or came from the width.
  std::string lines() {
    for (int i = 0; i < 150; ++i) Loop::frame(0.02f);
    std::string shown;
    const std::u16string units = Utf::to16(text.text());
    for (size_t i = 0; i < text.lines().size(); ++i) {
      const size_t end = i + 1 < text.lines().size() ? text.lines()[i + 1].first : units.size();
      shown += (i ? "|" : "") + Utf::from16(units.substr(text.lines()[i].first, end - text.lines()[i].first));
    }
    std::erase(shown, '\n');
    return std::regex_replace(shown, std::regex("<.*?>"), "");
  }
};

TEST_F(CoreMessage, HasNoLineThatBeginsWithPunctuationAndNoStumpAtItsEnd) {
  const std::pair<const char*, const char*> cases[] = {
      {"一二三", "一二三"},
      {"一二三四五六七八九十", "一二三四五|六七八九十"},
      {"一二三四五，七八九十一", "一二三|四五，|七八九十一"},
      {"一二三四五六七", "一二|三四五六七"},
      {"一二三四\n好吗", "一二三四|好吗"},                                        // its own break stays
      {"一二三😀五六七八", "一二三|😀五六七八"},                                  // two units, one character
      {"一二三<color=#ff0000>四五</color>，七八九十", "一二三四|五，七八|九十"},  // tags stay whole
      {"12345678901234567890", "123456789|012345678|90"},                         // can't be helped
  };
  for (const auto& [message, shown] : cases) {
    show(message);
    EXPECT_EQ(lines(), shown) << message;
  }
}

TEST_F(CoreMessage, GivesWayToTheNextOne) {
  show("一二三四五，七八九十一二三四");
  Loop::frame(0.01f);
  text.setText("下一个");
  EXPECT_EQ(lines(), "下一个");
}

TEST(CoreTime, GoesByTheDevicesClock) {
  setenv("TZ", "CST-8", 1);
  tzset();
  DateTime eight{};
  eight.tm_year = 70;
  eight.tm_mday = 1;
  eight.tm_hour = 8;
  EXPECT_EQ(TimeUtils::DateTimeToTimeStamp(eight), 0);
  eight.universal = true;
  EXPECT_EQ(TimeUtils::DateTimeToTimeStamp(eight), 8 * 3600);
  EXPECT_EQ(TimeUtils::TimeStampToDateTime(0).tm_hour, 8);
  for (const int64_t time : {1'790'000'000'123L, 1900L, -1900L})
    EXPECT_EQ(TimeUtils::DateTimeToLongTimeStamp(TimeUtils::LongTimeStampToDateTime(time)), time);
  EXPECT_EQ(TimeUtils::DateTimeToTimeStamp(TimeUtils::LongTimeStampToDateTime(-1900)), -1);
}

TEST(CoreCooldown, CountsFromTheLastAllowedRequest) {
  const std::pair<int64_t, bool> checks[] = {
      {0, true}, {200, false}, {299, false}, {300, true}, {599, false}};
  for (const auto& [time, allowed] : checks)
    EXPECT_EQ(LoadExcelData::AddLockMessageDic(1613, time, 1, true), allowed) << time;
  LoadExcelData::RemoveLockMessageDic(1613);
  EXPECT_TRUE(LoadExcelData::AddLockMessageDic(1613, 600, 1, true));
}

TEST(CoreCooldown, IsNotHeldUpByAClockThatIsSetBack) {
  Clock::drive(1'790'000'000'000);
  EXPECT_TRUE(mayAsk(21));
  Clock::setLocal(1'700'000'000'000);
  Clock::advance(0.31);
  EXPECT_TRUE(mayAsk(21));
}

TEST(CoreLoom, RunsWhatIsQueuedInTheNextFrameAndInItsOrder) {
  std::vector<std::string> ran;
  auto note = [&](const char* what) { return [&ran, what] { ran.push_back(what); }; };
  std::thread([&] { Loom::QueueOnMainThread(note("thread")); }).join();
  Loom::QueueOnMainThread([&] {
    ran.push_back("first");
    Loom::QueueOnMainThread(note("second"));
    throw std::runtime_error("broken action");
  });
  Loom::QueueOnMainThread(note("late"), 0.15f);
  Loom::QueueOnMainThread(note("still"));
  Loop::frame(0.1f);
  EXPECT_THAT(ran, ElementsAre("thread", "first", "still"));
  Loop::frame(0.1f);
  EXPECT_THAT(ran, ElementsAre("thread", "first", "still", "second", "late"));
}

}  // namespace
