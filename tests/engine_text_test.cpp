// How texts are broken into lines, measured and drawn.
#include <gmock/gmock.h>

#include "engine/camera.h"
#include "engine/capture.h"
#include "engine/contentFitter.h"
#include "engine/font.h"
#include "engine/image.h"
#include "engine/layoutGroup.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "engine/utf.h"

using testing::ElementsAre;

// Moves one character up.
class TextLifter : public MeshModifier {
 public:
  size_t character = 0;
  size_t vertices = 0;
  void ModifyMesh(std::span<Vertex> all) override {
    vertices = all.size();
    for (Vertex& vertex : all.subspan(character * 4, 4)) vertex.at.y += 100;
  }
  static void members(Class&);
};
MEMBERS(TextLifter, MeshModifier)

struct TextTest : testing::Test {
  SceneObject& canvas = [&]() -> SceneObject& {
    Screen::resize({1920, 1080});  // a unit is a pixel
    SceneObject& made = Scene::root().addChild("canvas");
    made.add<Canvas>();
    return made;
  }();

  Text& write(const std::string& text, Vec2 size = {}) {
    SceneObject& made = canvas.addChild("text");
    made.setSize(size);
    Text& component = made.add<Text>();
    component.fontSize = 30;
    component.color = {1, 1, 1, 1};
    component.setText(text);
    return component;
  }

  static std::vector<int> firsts(const Text& text) {
    std::vector<int> all;
    for (const Text::Line& line : text.lines()) all.push_back(line.first);
    return all;
  }

  // What can be seen on the black screen, in pixels from its middle.
  static Rect seen() {
    const auto picture = captureScreen();
    const Vec2 middle = picture->size() / 2;
    std::vector<Vec2> points;
    for (int y = 0; y < picture->height(); ++y)
      for (int x = 0; x < picture->width(); ++x)
        if ((picture->pixels().at(x, y) & 255) > 100)
          for (int edge : {0, 1}) points.push_back({float(x + edge) - middle.x, middle.y - float(y + edge)});
    return Rect::around(points);
  }
};

TEST_F(TextTest, LinesKnowTheirFirstCharacter) {
  struct Case {
    const char* text;
    std::vector<int> firsts;
  };
  // Three Chinese characters fit into a line.
  for (const Case& c : {
           Case{"", {0}}, Case{"一二三四五六七八", {0, 3, 6}},
           Case{"一二三，四", {0, 2}},                       // no line begins with a comma
           Case{"一\n二三四\n", {0, 2, 6}},                  // a line end belongs to its line
           Case{"𠮷一二三四", {0, 4}},                       // two UTF-16 units
           Case{"<color=#f00>一二</color>三四五", {0, 23}},  // markup counts
           Case{"in to my 一", {0, 6}},  // words stay together, and blanks hang over the edge
           Case{"abcdefghi", {0, 5}},    // but for those that are longer than a line
           Case{"一二加快5", {0, 2}},    // a number stays with the word before it
           Case{"一二三四", {0, 2}},     // and no sign alone
           Case{"一二三?", {0, 1}},      // nor with a mark
       }) {
    Text& text = write(c.text, {95, 0});
    text.bold = false;
    EXPECT_EQ(firsts(text), c.firsts) << c.text;
  }
}

TEST_F(TextTest, IsAsLargeAsItSaysAtOnce) {
  Text& text = write("升级");
  EXPECT_FLOAT_EQ(text.preferredWidth(), 60);
  text.setText("<size=60>升</size>级");
  EXPECT_FLOAT_EQ(text.preferredWidth(), 90);
  text.setText("镇长，欢迎来到 Cloud Town 12");
  text.object().setSize({text.preferredWidth(), 40});
  EXPECT_EQ(text.lines().size(), 1);
  text.object().setSize({text.preferredWidth() / 2, 40});
  EXPECT_GT(text.lines().size(), 1);
  EXPECT_FLOAT_EQ(text.preferredHeight(), 30 * Font::lineHeight * float(text.lines().size()));
}

TEST_F(TextTest, TextsOfPlayersStandAsTheyAre) {
  Text& text = write("<size=200>大</size>");
  const float tagged = text.preferredWidth();
  text.markup = false;
  EXPECT_FLOAT_EQ(tagged, 200);
  EXPECT_GT(text.preferredWidth(), 200);
  // What is no tag of ours, or is none at all, is text; nothing here may do harm.
  text.markup = true;
  for (const char* odd : {"<", "<>", "</b>", "<size=>", "<size=-5>", "<size=nan>", "<blink>", "a<b",
                          "\xff\xfe<b\xe4", "<color=nothing>"}) {
    text.setText(odd);
    EXPECT_GT(text.preferredWidth(), 5) << odd;
    EXPECT_LT(text.preferredWidth(), 400) << odd;
  }
}

TEST_F(TextTest, StandsInTheMiddleOfItsBox) {
  const Rect character = (write("国", {200, 60}), seen());
  EXPECT_NEAR(character.center().x, 0, 1);
  EXPECT_NEAR(character.center().y, 0, 1.5f);
  EXPECT_GT(character.w, 24);
  EXPECT_LT(character.h, 31);
}

TEST_F(TextTest, AlignsAndTakesNoTouches) {
  Text& text = write("国", {300, 200});
  text.align = Align::BottomRight;
  const Rect character = seen();
  EXPECT_NEAR(character.right(), 150, 3);
  EXPECT_NEAR(character.y, -100, 8);
  EXPECT_FALSE(text.hits(character.center()));
}

TEST_F(TextTest, CodeMayMoveEachCharacter) {
  Text& text = write("<b>一</b>\n一");
  EXPECT_LT(seen().top(), 50);
  TextLifter& lifter = text.object().add<TextLifter>();
  lifter.character = 9;  // the second one: line ends and markup have places, too
  text.redraw();
  const Rect moved = seen();
  EXPECT_EQ(lifter.vertices, 10 * 4);
  EXPECT_NEAR(moved.top(), 100 - 30 * Font::lineHeight / 2, 6);
}

TEST_F(TextTest, ShrinksOrCutsWhatDoesNotFit) {
  Text& text = write("这段文字太长了所以放不下", {180, 24});
  EXPECT_EQ(text.lines().size(), 2);
  text.cut = true;
  EXPECT_EQ(text.lines().size(), 1);
  text.leastSize = 10;
  EXPECT_EQ(firsts(text), (std::vector{0}));
  EXPECT_NEAR(text.lines()[0].width, 180, 12);
}

// The common pictures of all characters are emptied when they are full.
TEST_F(TextTest, SurvivesMoreCharactersThanThereIsRoomFor) {
  Text& small = write("国");
  small.object().setAnchored({0, 400});
  const Rect before = seen();
  const int edition = GlyphPages::edition();
  Text& large = write("", {1800, 200});
  large.fontSize = 220;
  for (char32_t c = 0x4e00; GlyphPages::edition() == edition && c < 0x5200; c += 8) {
    std::string eight;
    for (char32_t i = 0; i < 8; ++i) Utf::append(eight, c + i);
    large.setText(eight);
    EXPECT_GT(seen().w, 1600);
  }
  EXPECT_GT(GlyphPages::edition(), edition);
  large.setText("");
  EXPECT_EQ(seen(), before);
}

// As a panel is until there is room for it.
TEST_F(TextTest, KeepsItsLettersWhileItIsTooSmallToBeSeen) {
  Text& text = write("大字");
  const Rect before = seen();
  text.object().setScale(0.001f);
  for (int frame = 0; frame < 3; ++frame) captureScreen();
  text.object().setScale(1);
  EXPECT_EQ(seen(), before);
}

// A speech bubble in a list: the sizes go from the text outwards, and the place of the next one follows.
TEST_F(TextTest, WhatLiesAroundATextFitsAtOnce) {
  SceneObject& list = canvas.addChild("list");
  list.setSize({300, 400});
  list.add<VerticalLayout>().spacing = 10;
  const auto addBubble = [&] {
    SceneObject& bubble = list.addChild("bubble");
    bubble.add<HorizontalLayout>().padding = {20, 5, 20, 5};
    bubble.add<ContentFitter>().horizontal = true;
    Text& text = bubble.addChild("text").add<Text>();
    ContentFitter& fitter = text.object().add<ContentFitter>();
    fitter.horizontal = true;
    fitter.most = {200, 0};
    return Ref<Text>(text);
  };
  const Ref<Text> first = addBubble(), second = addBubble();
  first->fontSize = second->fontSize = 20;
  first->setText("好");
  second->setText("好");
  const float line = 20 * Font::lineHeight;
  SceneObject& next = *second->object().parent();
  EXPECT_EQ(next.size(), (Vec2{60, line + 10}));
  EXPECT_FLOAT_EQ(next.worldRect().top(), 200 - (line + 10) - 10);
  first->setText("一二三四五六七八九十一二");  // ten in a line
  EXPECT_FLOAT_EQ(next.worldRect().top(), 200 - (2 * line + 10) - 10);
  first->fontSize = 40;  // five in a line
  rebuildLayout(list);
  EXPECT_FLOAT_EQ(next.worldRect().top(), 200 - (3 * 2 * line + 10) - 10);
  first->object().parent()->setActive(false);
  EXPECT_FLOAT_EQ(next.worldRect().top(), 200);
}

TEST_F(TextTest, ACaretFindsItsPlace) {
  Text& text = write("一二\n三𠮷四", {200, 0});
  text.align = Align::Left;
  EXPECT_FLOAT_EQ(text.gapBefore(1).x, -100 + 30);
  EXPECT_GT(text.gapBefore(2).y, text.gapBefore(3).y);
  for (int character : {0, 1, 2, 3, 4, 6, 7}) {
    const Rect gap = text.gapBefore(character);
    EXPECT_EQ(text.gapAt({gap.x + 1, gap.center().y}), character);
  }
}
