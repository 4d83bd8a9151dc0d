// What the player's hand does to widgets, and what code does.
#include <gmock/gmock.h>

#include "engine/button.h"
#include "engine/camera.h"
#include "engine/capture.h"
#include "engine/contentFitter.h"
#include "engine/cover.h"
#include "engine/dropdown.h"
#include "engine/group.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/layoutGroup.h"
#include "engine/loop.h"
#include "engine/mask.h"
#include "engine/pointer.h"
#include "engine/rawImage.h"
#include "engine/scene.h"
#include "engine/scrollView.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "engine/toggle.h"

using testing::ElementsAre;
using testing::IsEmpty;

struct WidgetTest : testing::Test {
  SceneObject& canvas = [&]() -> SceneObject& {
    Screen::resize({1920, 1080});  // a unit is a pixel
    SceneObject& made = Scene::root().addChild("canvas");
    made.add<Canvas>();
    return made;
  }();

  static SceneObject& panel(SceneObject& parent, Vec2 at, Vec2 size, const std::string& name = "panel") {
    SceneObject& made = parent.addChild(name);
    made.setSize(size);
    made.setAnchored(at);
    return made;
  }
  template <class T>
  T& make(Vec2 at, Vec2 size) {
    return panel(canvas, at, size).add<T>();
  }

  // Places are units from the middle of the screen.
  static void touch(TouchPhase phase, Vec2 at) {
    Input::touch(0, phase, at + Vec2{960, 540});
    Loop::frame(0.02f);
  }
  static void tap(Vec2 at) {
    touch(TouchPhase::Began, at);
    touch(TouchPhase::Ended, at);
  }
  static void drag(Vec2 from, Vec2 to, int frames = 5) {
    touch(TouchPhase::Began, from);
    for (int i = 1; i <= frames; ++i) touch(TouchPhase::Moved, lerp(from, to, float(i) / float(frames)));
    touch(TouchPhase::Ended, to);
  }
  static void wait(float seconds) {
    for (; seconds > 0; seconds -= 0.02f) Loop::frame(0.02f);
  }
  static bool isWhite(Vec2 at) {
    const auto pixel = captureScreen({at.x + 960, at.y + 540, 1, 1});
    return (pixel->pixels().at(0, 0) & 255) > 128;
  }
};

// --- Buttons and switches ---

TEST_F(WidgetTest, AButtonIsClickedWhenItMayBe) {
  Group& group = panel(canvas, {}, {400, 400}).add<Group>();
  Button& button = panel(group.object(), {100, 0}, {100, 100}).add<Button>();
  int clicks = 0;
  button.click.add([&] { ++clicks; });

  touch(TouchPhase::Began, {100, 0});
  EXPECT_LT(button.object().scale().x, 1);
  EXPECT_EQ(copy(button, &canvas).object().scale().x, 1);  // not as small as the one that is held
  touch(TouchPhase::Ended, {100, 0});
  EXPECT_EQ(button.object().scale().x, 1);
  EXPECT_EQ(clicks, 0);  // the copy lies on top by now
  canvas.child(1).destroy();

  tap({100, 0});
  EXPECT_EQ(clicks, 1);
  button.interactable = false;
  tap({100, 0});
  button.interactable = true;
  group.interactable = false;
  tap({100, 0});
  EXPECT_EQ(clicks, 1);
  group.interactable = true;
  group.blocksTouches = false;
  tap({100, 0});
  EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetTest, OnlyOneToggleOfAGroupIsOn) {
  ToggleGroup& group = make<ToggleGroup>({}, {600, 100});
  std::vector<std::string> calls;
  std::vector<Toggle*> toggles;
  for (int i = 0; i < 3; ++i) {
    Toggle& toggle = panel(group.object(), {float(i) * 200 - 200, 0}, {100, 100}).add<Toggle>();
    toggle.onMark = panel(toggle.object(), {}, {50, 50});
    toggle.change.add([&calls, i](bool on) { calls.push_back(str(i, on ? " on" : " off")); });
    toggles.push_back(&toggle);
  }
  EXPECT_FALSE(group.chosen());
  toggles[0]->setOn(true);
  toggles[1]->setOn(true);
  EXPECT_THAT(calls, IsEmpty());
  EXPECT_EQ(group.chosen(), toggles[1]);
  EXPECT_FALSE(toggles[0]->onMark->active());

  tap({200, 0});
  tap({200, 0});  // stays on
  EXPECT_THAT(calls, ElementsAre("1 off", "2 on"));
  EXPECT_TRUE(toggles[2]->onMark->active());
  group.allowNone = true;
  tap({200, 0});
  EXPECT_FALSE(group.chosen());
}

TEST_F(WidgetTest, ASliderTellsOnlyOfThePlayersHand) {
  Slider& slider = make<Slider>({}, {400, 40});
  slider.handle = panel(slider.object(), {}, {40, 40});
  slider.most = 10;
  slider.whole = true;
  std::vector<float> told;
  slider.change.add([&](float value) { told.push_back(value); });
  slider.setValue(70);
  EXPECT_EQ(slider.value(), 10);
  EXPECT_EQ(slider.handle->worldPosition().x, 200);
  EXPECT_THAT(told, IsEmpty());
  drag({-200, 0}, {-75, 200}, 1);
  EXPECT_THAT(told, ElementsAre(0, 3));
  EXPECT_FLOAT_EQ(slider.handle->worldPosition().x, -80);
}

TEST_F(WidgetTest, ADropdownOpensOverEverything) {
  Dropdown& dropdown = make<Dropdown>({0, 100}, {200, 50});
  SceneObject& list = panel(dropdown.object(), {0, -100}, {200, 150});
  list.add<VerticalLayout>();
  SceneObject& entry = panel(list, {}, {200, 50});
  entry.add<Text>();
  entry.setActive(false);
  list.setActive(false);
  dropdown.list = list, dropdown.entry = entry;
  dropdown.options = {"全部", "农产品", "工业品"};
  dropdown.label = panel(dropdown.object(), {}, {200, 50}).add<Text>();
  make<Button>({0, 0}, {900, 900});  // lies above the closed list

  std::vector<int> told;
  dropdown.change.add([&](int value) { told.push_back(value); });
  dropdown.setValue(1);
  EXPECT_EQ(dropdown.label->text(), "农产品");
  for (int round = 0; round < 2; ++round) {
    dropdown.open();
    wait(0.6f);     // the player looks
    tap({0, -50});  // the third
    EXPECT_FALSE(list.active());
  }
  EXPECT_THAT(told, ElementsAre(2));
  EXPECT_EQ(dropdown.label->text(), "工业品");
  dropdown.open();
  tap({500, 500});
  EXPECT_FALSE(list.active());
  dropdown.open();
  dropdown.object().destroy();
  EXPECT_EQ(canvas.childCount(), 1);
}

// --- Typing ---

struct InputFieldTest : WidgetTest {
  InputField& field = make<InputField>({}, {400, 60});
  std::vector<std::string> told;
  InputFieldTest() {
    field.label = panel(field.object(), {}, {400, 60}).add<Text>();
    field.placeholder = panel(field.object(), {}, {400, 60}).add<Text>();
    field.change.add([this](const std::string& text) { told.push_back(text); });
  }
  void type(const std::string& text) {
    Keyboard::type(text);
    Loop::frame(0.02f);
  }
  void press(const std::string& key, bool shift = false, bool control = false) {
    Keyboard::press({key, shift, control});
    Loop::frame(0.02f);
  }
};

TEST_F(InputFieldTest, TakesChineseFromAnInputMethod) {
  EXPECT_TRUE(field.placeholder->object().active());
  type("x");  // nobody listens yet
  tap({});
  Keyboard::compose("yun", 3);
  Loop::frame(0.02f);
  EXPECT_EQ(field.label->text(), "yun");
  EXPECT_EQ(field.text(), "");
  type("云");
  press("Left");
  type("上");
  EXPECT_EQ(field.text(), "上云");
  EXPECT_THAT(told, ElementsAre("云", "上云"));
  EXPECT_FALSE(field.placeholder->object().active());
  std::string ended;
  field.endEdit.add([&](const std::string& text) { ended = text; });
  tap({700, 300});
  EXPECT_EQ(ended, "上云");
  EXPECT_FALSE(field.focused());
}

TEST_F(InputFieldTest, CountsAndErasesWholeCharacters) {
  field.limit = 5;
  tap({});
  type("一𠮷二𠮷三");  // the second one would need the fifth and a sixth unit
  EXPECT_EQ(field.text(), "一𠮷二");
  press("Left");
  press("Backspace");
  EXPECT_EQ(field.text(), "一二");
  press("A", false, true);
  type("三");
  EXPECT_EQ(field.text(), "三");
  press("Backspace");
  press("Backspace");
  EXPECT_EQ(field.text(), "");
}

TEST_F(InputFieldTest, AHandlerMayCorrectTheText) {
  field.change.add([this](const std::string& text) {
    std::string kept = text;
    std::erase(kept, 'x');
    field.setText(kept);
  });
  tap({});
  type("axb");
  type("c");
  EXPECT_EQ(field.text(), "abc");
  EXPECT_THAT(told, ElementsAre("axb", "abc"));  // the correction is no change by the player
}

TEST_F(InputFieldTest, TypingGoesOnWhereItWasWhenTheTextChanges) {
  tap({});
  field.setText("ad");
  type("e");
  EXPECT_EQ(field.text(), "ade") << "behind what has come into an empty field";
  press("Left");
  press("Left");
  field.change.add([this](std::string text) {
    if (std::erase(text, 'x')) field.setText(text);
  });
  type("xb");
  type("c");
  EXPECT_EQ(field.text(), "abcde") << "where a letter was taken out";
}

TEST_F(InputFieldTest, TakesWhatItsContentAllows) {
  struct Case {
    Content content;
    const char *typed, *taken;
  };
  for (const Case& c :
       {Case{Content::Any, "名字 a\n1", "名字 a1"}, Case{Content::Whole, "-1-2.5元", "-125"},
        Case{Content::Decimal, "1.2.5", "1.25"}, Case{Content::LettersAndDigits, "a-名1", "a1"},
        Case{Content::Email, "a b@c.de", "ab@c.de"}, Case{Content::Password, "秘 1", "秘 1"}}) {
    field.setText("");
    field.content = c.content;
    field.focus();
    type(c.typed);
    EXPECT_EQ(field.text(), c.taken);
  }
  EXPECT_EQ(field.label->text(), "●●●");
}

// --- Scrolling ---

struct ScrollTest : WidgetTest {
  ScrollView& scroll = make<ScrollView>({}, {300, 400});
  SceneObject& content = [this]() -> SceneObject& {
    SceneObject& view = panel(scroll.object(), {}, {300, 400}, "view");
    view.add<Mask>();
    SceneObject& made = panel(view, {}, {300, 0}, "content");
    made.setPivot({0.5f, 1});
    made.setAnchors({0.5f, 1}, {0.5f, 1});
    made.setAnchored({0, 0});
    made.add<VerticalLayout>();
    made.add<ContentFitter>();
    return made;
  }();
  void fill(int rows) {
    for (int i = 0; i < rows; ++i) panel(content, {}, {300, 100}).add<Image>();
  }
};

TEST_F(ScrollTest, KeepsItsPositionWithinTheLimits) {
  fill(10);
  EXPECT_EQ(scroll.position(), (Vec2{0, 1}));
  scroll.setPosition({0, 0.5f});
  EXPECT_FLOAT_EQ(content.anchored().y, 300);
  scroll.setPosition({9, -9});
  EXPECT_EQ(content.anchored(), (Vec2{0, 600}));
  scroll.reveal(content.child(3));
  EXPECT_FLOAT_EQ(content.anchored().y, 300);
  scroll.toEnd();
  for (int i = 0; i < 7; ++i) content.child(0).destroy();
  wait(1);
  EXPECT_EQ(scroll.position(), (Vec2{0, 1}));  // shorter than the window now
  EXPECT_NEAR(content.anchored().y, 0, 0.5f);
}

TEST_F(ScrollTest, IsPulledByWhatLiesInIt) {
  fill(10);
  Button& button = content.child(2).add<Button>();
  int clicks = 0, told = 0;
  button.click.add([&] { ++clicks; });
  scroll.change.add([&](Vec2) { ++told; });
  drag({0, -50}, {0, 100});
  EXPECT_EQ(clicks, 0);
  EXPECT_GT(told, 0);
  const float released = content.anchored().y;
  EXPECT_GT(released, 130);
  wait(0.1f);
  EXPECT_GT(content.anchored().y, released);  // goes on
  wait(5);
  const float rest = content.anchored().y;
  told = 0;
  wait(1);
  EXPECT_EQ(content.anchored().y, rest);
  EXPECT_EQ(told, 0);

  scroll.toStart();
  drag({0, 100}, {0, -200});
  EXPECT_LT(content.anchored().y, -50);  // pulled beyond its start
  wait(2);
  EXPECT_NEAR(content.anchored().y, 0, 0.5f);
  Input::movePointer({960, 540});
  Input::turnWheel(-2);
  Loop::frame(0.02f);
  EXPECT_FLOAT_EQ(content.anchored().y, 2 * scroll.wheelStep);
}

TEST_F(ScrollTest, ATapOnWhatGlidesPastOnlyStopsIt) {
  fill(40);
  int clicks = 0;
  for (const Ref<SceneObject>& row : content.children()) row->add<Button>().click.add([&] { ++clicks; });
  drag({0, -150}, {0, 150});
  wait(0.3f);
  tap({0, 0});
  const Vec2 caught = content.anchored();
  wait(1);
  EXPECT_EQ(content.anchored(), caught);
  EXPECT_EQ(clicks, 0);
  tap({0, 0});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollTest, WhatIsOutsideCanNeitherBeSeenNorTouched) {
  fill(10);
  EXPECT_TRUE(isWhite({0, -199}));
  EXPECT_FALSE(isWhite({0, -201}));
  EXPECT_FALSE(Input::interfaceUnder({960, 540 - 199}).empty());
  EXPECT_TRUE(Input::interfaceUnder({960, 540 - 201}).empty());
}

// --- Layout ---

TEST_F(WidgetTest, GroupsInGroupsAreArrangedBeforeAPlaceIsRead) {
  SceneObject& column = panel(canvas, {}, {300, 600});
  VerticalLayout& lines = column.add<VerticalLayout>();
  lines.spacing = 10;
  lines.padding = {5, 5, 5, 5};
  SceneObject& row = panel(column, {}, {0, 0});
  row.add<HorizontalLayout>().spacing = 4;
  row.add<ContentFitter>().horizontal = true;
  SceneObject& below = panel(column, {}, {50, 50});
  SceneObject& first = panel(row, {}, {40, 30});
  SceneObject& second = panel(row, {}, {40, 80});
  EXPECT_EQ(second.worldRect(), (Rect{-150 + 5 + 44, 300 - 5 - 80, 40, 80}));
  EXPECT_EQ(below.worldRect().top(), 300 - 5 - 80 - 10);
  first.setSiblingIndex(1);
  EXPECT_EQ(second.worldRect().x, -145);
  second.setActive(false);
  EXPECT_EQ(below.worldRect().top(), 300 - 5 - 30 - 10);
  first.add<IgnoreLayout>();
  row.setActive(false);
  EXPECT_EQ(below.worldRect().top(), 295);
  lines.align = Align::BottomRight;
  lines.rebuild();
  EXPECT_EQ(below.worldRect(), (Rect{145 - 50, -295, 50, 50}));
}

TEST_F(WidgetTest, AGridFillsItsRows) {
  GridLayout& grid = make<GridLayout>({}, {350, 100});
  grid.cell = {100, 50};
  grid.spacing = {20, 10};
  grid.object().add<ContentFitter>();
  for (int i = 0; i < 7; ++i) panel(grid.object(), {}, {});
  EXPECT_EQ(grid.object().size(), (Vec2{350, 170}));  // three columns
  EXPECT_EQ(grid.object().child(5).worldRect(), (Rect{-175 + 240, 85 - 110, 100, 50}));
  grid.rows = 2;
  grid.rebuild();
  EXPECT_EQ(grid.object().child(5).worldRect().x, -175 + 240);
  EXPECT_EQ(grid.object().child(4).worldRect().top(), grid.object().child(0).worldRect().top());
}

TEST_F(WidgetTest, KeepsItsPlaceInAParentWithOtherAnchors) {
  SceneObject& narrow = panel(canvas, {200, 0}, {100, 100});
  SceneObject& moved = panel(narrow, {}, {0, 0});
  moved.setAnchors({0, 0}, {1, 0});
  moved.setAnchored({0, 20});
  const Rect before = moved.worldRect();
  moved.setParent(canvas);
  moved.reshape();
  EXPECT_EQ(moved.worldRect(), before);
}

// --- Pictures ---

TEST_F(WidgetTest, ShowsAPartOfAnImage) {
  Image& image = make<Image>({}, {100, 100});
  image.fillAmount = 0.25f;
  struct Case {
    Fill fill;
    Side from;
    bool clockwise;
    Vec2 seen;  // the only quarter
  };
  for (const Case& c :
       {Case{Fill::Radial, Side::Top, true, {1, 1}}, Case{Fill::Radial, Side::Top, false, {-1, 1}},
        Case{Fill::Radial, Side::Left, false, {-1, -1}}}) {
    image.fill = c.fill, image.fillFrom = c.from, image.clockwise = c.clockwise;
    for (Vec2 quarter : {Vec2{1, 1}, Vec2{-1, 1}, Vec2{-1, -1}, Vec2{1, -1}})
      EXPECT_EQ(isWhite(quarter * 25), quarter == c.seen) << quarter.x << " " << quarter.y;
  }
  image.fillAmount = 0.75f;
  EXPECT_FALSE(isWhite({-25, 25}));
  EXPECT_TRUE(isWhite({25, -25}));
  image.fill = Fill::Horizontal;
  image.fillFrom = Side::Right;
  EXPECT_FALSE(isWhite({-30, 0}));
  EXPECT_TRUE(isWhite({-20, 0}));
  image.fill = Fill::Vertical;
  image.fillFrom = Side::Bottom;
  EXPECT_FALSE(isWhite({0, 30}));
  EXPECT_TRUE(isWhite({0, 20}));
}

TEST_F(WidgetTest, BordersKeepTheirSize) {
  std::vector<uint32_t> pixels(30 * 30, 0xff000000u);
  for (int y = 10; y < 20; ++y)
    for (int x = 10; x < 20; ++x) pixels[size_t(y * 30 + x)] = ~0u;
  auto sprite = std::make_shared<SpriteData>(*Sprite(Texture::fromPixels(30, 30, pixels.data())));
  sprite->left = sprite->right = sprite->top = sprite->bottom = 10;
  make<Image>({}, {300, 100}).sprite = Sprite(sprite);
  EXPECT_TRUE(isWhite({-135, 35}));
  EXPECT_FALSE(isWhite({-145, 0}));
  EXPECT_FALSE(isWhite({0, 45}));
}

TEST_F(WidgetTest, ShowsWhatACameraDraws) {
  Camera& camera = Scene::root().addChild("camera").add<Camera>();
  camera.target = Texture::blank(20, 10);
  camera.background = {0, 0, 0, 1};
  Camera& upper = Scene::root().addChild("camera").add<Camera>();
  upper.target = camera.target;
  upper.background = {1, 1, 1, 1};
  upper.viewMin = {0, 0.5f};
  upper.order = 1;
  Group& group = make<Group>({}, {});
  RawImage& picture = panel(group.object(), {}, {200, 100}).add<RawImage>();
  picture.texture = camera.target;
  EXPECT_TRUE(isWhite({0, 25}));
  EXPECT_FALSE(isWhite({0, -25}));
  picture.part = {0, 0.5f, 1, 0.5f};
  EXPECT_TRUE(isWhite({0, -25}));
  group.opacity = 0.4f;
  EXPECT_FALSE(isWhite({0, -25}));
}

TEST_F(WidgetTest, TouchesGoThroughHoles) {
  const auto hit = [](Vec2 at) {
    const auto under = Input::interfaceUnder(at + Vec2{960, 540});
    return !under.empty();
  };
  make<Image>({}, {100, 100});
  Cover& cover = make<Cover>({}, {100, 100});
  cover.color = {0, 0, 0, 1};
  EXPECT_FALSE(isWhite({0, 0}));
  canvas.child(0).destroy();
  cover.hole = {200, 0};
  cover.holeSize = {100, 100};
  cover.round = true;
  EXPECT_TRUE(hit({0, 0}));
  EXPECT_FALSE(hit({200, 0}));
  EXPECT_TRUE(hit({245, 45}));
  cover.object().destroy();

  Image& image = make<Image>({}, {200, 100});
  const uint32_t halfVisible[] = {~0u, 0x10ffffff};
  image.sprite = Sprite(Texture::fromPixels(2, 1, halfVisible));
  EXPECT_TRUE(hit({50, 0}));
  image.hitAlpha = 0.5f;
  EXPECT_FALSE(hit({50, 0}));
  EXPECT_TRUE(hit({-50, 0}));
}
