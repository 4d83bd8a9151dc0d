// Texts, times, and the queue and the cooldown that all requests pass.
#include <gmock/gmock.h>

#include <thread>

#include "core/LoadExcelData.h"
#include "core/Loom.h"
#include "core/TimeUtils.h"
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
  EXPECT_EQ(utils::getColorFromString("nonsense"), (Color{0, 0, 0, 1}));
  EXPECT_TRUE(utils::isNumber("0042") && utils::isNumber("１２"));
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

TEST(CoreText, NoLineBeginsWithPunctuation) {
  SceneObject& object = Scene::root().addChild("message");
  object.setSize({200, 400});
  Text& text = object.add<Text>();
  text.fontSize = 40;
  auto lay = [&](const std::string& message) {
    utilsManager::GetInstance().getSimpleMessage(text, message, true);
    for (int i = 0; i < 100; ++i) Loop::frame(0.02f);
    std::vector<std::string> lines;
    const std::u16string units = Utf::to16(text.text());
    for (size_t i = 0; i < text.lines().size(); ++i) {
      const size_t end = i + 1 < text.lines().size() ? text.lines()[i + 1].first : units.size();
      std::string line = Utf::from16(units.substr(text.lines()[i].first, end - text.lines()[i].first));
      while (line.ends_with('\n')) line.pop_back();
      lines.push_back(line);
    }
    return lines;
  };
  EXPECT_THAT(lay("一二三"), ElementsAre("一二三"));
  for (const std::string& line : lay("一二三四五，六七八九十一二三四五六七"))
    EXPECT_FALSE(line.starts_with("，")) << line;
  lay("1234567890123456789012345678901234567890");  // comes to an end
  Scene::reset();
}

TEST(CoreTime, GoesByTheDevicesClock) {
  setenv("TZ", "CST-8", 1);
  tzset();
  std::tm eight{};
  eight.tm_year = 70;
  eight.tm_mday = 1;
  eight.tm_hour = 8;
  EXPECT_EQ(TimeUtils::DateTimeToTimeStamp(eight), 0);
  EXPECT_EQ(TimeUtils::LongTimeStampToDateTime(1500).tm_sec, 1);
  EXPECT_EQ(TimeUtils::TimeStampToDateTime(0).tm_hour, 8);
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
  EXPECT_TRUE(LoadExcelData::AddLockMessageDic(21));
  Clock::setLocal(1'700'000'000'000);
  Clock::advance(0.31);
  EXPECT_TRUE(LoadExcelData::AddLockMessageDic(21));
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
