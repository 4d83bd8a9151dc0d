// Texts that rise over things, and texts that fill their lines.
#include "engine/painter.h"
#include "engine/utf.h"
#include "spare/TextSpaceCtrl.h"
#include "tests/support/town.h"
#include "toast/TextTip.h"
#include "toast/ToastManager.h"

class UiTextTips : public InTown {};

TEST_F(UiTextTips, ComeOneAfterTheOther) {
  const std::vector<std::string> texts{"饲料不足", "还没有成熟", "正在生产"};
  for (const std::string& text : texts) ToastManager::Instance->createTextTip({-200, 100}, text, true);
  for (const std::string& text : texts) {
    EXPECT_TRUE(until([&] { return seen(text) && seen(text)->scale().x > 0.9f; }, 0.4f)) << text;
    if (text == texts[1]) picture("textTips");
    frames(0.3f);
  }
  frames(2);
  ToastManager::Instance->createTextTip({}, "现在", true);
  EXPECT_TRUE(until([] { return seen("现在")->scale().x > 0.9f; }, 0.2f))
      << "nobody waits for those long gone";
}

// Ten Chinese characters fit side by side, with nine tenths of one left over.
class UiTextSpace : public testing::Test {
 protected:
  Text& label = Scene::root().addChild("text").add<Text>();
  TextSpaceCtrl& spread = label.object().add<TextSpaceCtrl>();

  std::vector<float> moved(const std::string& text) {
    label.fontSize = 20;
    label.object().setSize({218, 100});
    label.setText(text);
    spread.toUpdate();
    std::vector<Vertex> corners(Utf::length(label.text()) * 4);
    spread.ModifyMesh(corners);
    std::vector<float> ways;
    for (size_t i = 0; i < corners.size(); i += 4) ways.push_back(corners[i].at.x);
    return ways;
  }
};

TEST_F(UiTextSpace, FillsTheLinesButTheLast) {
  const std::string full = "一二三四五六七八九十", two = full + "一二";
  label.align = Align::TopLeft;
  const auto ways = moved(two);
  EXPECT_EQ(ways[0], 0);
  EXPECT_NEAR(ways[9], 18, 0.01f);
  EXPECT_EQ(ways[10], 0);
  label.align = Align::Top;
  EXPECT_NEAR(moved(two)[0], -9, 0.01f);
  EXPECT_NEAR(moved(full)[9], 0, 0.01f);
  EXPECT_NEAR(moved(full + "\n一")[9], 9, 0.01f);
  EXPECT_NEAR(moved("一二三\n一")[2], 0, 0.01f) << "much too short";
  label.align = Align::TopLeft;
  const auto numbers = moved("一二三四五六七八2024九");
  EXPECT_EQ(numbers[9], numbers[11]) << "a number stays together";
  EXPECT_GT(numbers[8], 0);
}

TEST_F(UiTextSpace, BlanksDontBreakTheLine) {
  moved("a b");
  EXPECT_EQ(label.text(), "a\u00A0b");
}
