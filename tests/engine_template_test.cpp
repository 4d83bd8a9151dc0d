// What a template makes, and what it says about its own mistakes.
#include <gmock/gmock.h>

#include "engine/assets.h"
#include "engine/button.h"
#include "engine/ease.h"
#include "engine/image.h"
#include "engine/layoutGroup.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/text.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

ENUM(Meal, Breakfast, Lunch, Supper = 7)

struct Course {
  std::string name;
  float price = 0;
  Curve demand;  // over the day
  static void members(Class&);
};
MEMBERS(Course, void, name, price, demand)

class Knob : public Component {
 public:
  Signal<> turned;
  Sprite sprite;
  std::string label;
  static void members(Class&);
};
MEMBERS(Knob, Component, turned, sprite, label)

class Kitchen : public Component {
 public:
  Bound<Knob> stove;
  std::vector<Ref<SceneObject>> pots;
  std::vector<Course> courses;
  std::vector<int> tables;
  Ref<SceneObject> whole, recipe;
  Meal meal = Meal::Breakfast;
  Color light;
  int ordered = 0;
  std::string last;

  void order(int count, std::string what) { ordered += count, last = what; }
  void close() { last = "closed"; }
  static void members(Class&);
};
MEMBERS(Kitchen, Component, stove, pots, courses, tables, whole, recipe, meal, light, order, close)

class Waiter : public Component {
 public:
  void close() {}
  static void members(Class&);
};
MEMBERS(Waiter, Component, close)

// A row of a list, which counts what is taken of it.
class Dish : public Component {
 public:
  Bound<Text> label;
  int taken = 0;
  void take(int count) { label->setText(str("x", taken += count)); }
  static void members(Class&);
};
MEMBERS(Dish, Component, label, taken, take)

namespace {

class TemplateTest : public testing::Test {
 protected:
  void TearDown() override {
    Scene::reset();
    Assets::releaseAll();
  }
  std::unique_ptr<SceneObject> read(const std::string& xml) {
    problems.clear();
    return readTemplate("Kitchen.prefab", xml, problems);
  }
  static void pack(const std::string& address, const std::string& text) {
    Assets::provide<std::string>(address, std::make_shared<std::string>(text));
  }
  std::vector<std::string> problems;
};

constexpr auto kitchen = R"xml(
<panel name="厨房 (1)" script="Kitchen" size="400 300" tag="room">
  <Kitchen whole="/" recipe="Prefab/Recipe.prefab" meal="Supper" light="#ff0000" tables="3; 4;5">
    <courses name="汤" price="2.5" demand="0 0  0.5 2  1 0"/>
    <courses name="米饭" price="1"/>
  </Kitchen>
  <panel name="left" anchor="left stretch" size="100 0" margin="10">
    <object field="pots"/>
    <object field="pots" name="big pot"/>
  </panel>
  <panel field="stove" anchor="right top" x="-20" y="-10" size="80 50">
    <Knob turned="order(2, '面, 汤')"/>
  </panel>
</panel>)xml";

TEST_F(TemplateTest, FillsMembersByTheirType) {
  pack("Prefab/Recipe.prefab", "<object name='recipe'/>");
  auto root = read(kitchen);
  EXPECT_THAT(problems, IsEmpty());
  SceneObject& shown = Scene::root().adopt(std::move(root));
  Kitchen& room = *shown.get<Kitchen>();
  EXPECT_EQ(shown.name, "厨房 (1)");
  EXPECT_EQ(Scene::withTag("room").size(), 1);
  EXPECT_EQ(room.whole, &shown);
  EXPECT_EQ(room.recipe->name, "recipe");
  EXPECT_EQ(room.meal, Meal::Supper);
  EXPECT_EQ(room.light, (Color{1, 0, 0, 1}));
  EXPECT_THAT(room.tables, ElementsAre(3, 4, 5));
  ASSERT_EQ(room.courses.size(), 2);
  EXPECT_EQ(room.courses[0].name, "汤");
  EXPECT_EQ(room.courses[1].price, 1);
  EXPECT_EQ(room.courses[0].demand(0.5f), 2);
  ASSERT_EQ(room.pots.size(), 2);
  EXPECT_EQ(room.pots[1]->name, "big pot");
  room.stove->turned();
  EXPECT_EQ(room.ordered, 2);
  EXPECT_EQ(room.last, "面, 汤");
}

TEST_F(TemplateTest, PutsOneOfSeveralComponentsIntoAField) {
  const auto root =
      read("<panel script='Kitchen'><Knob label='cold'/><Knob label='hot' field='stove'/></panel>");
  EXPECT_THAT(problems, IsEmpty());
  EXPECT_EQ(root->get<Kitchen>()->stove->label, "hot");
}

TEST_F(TemplateTest, PlacesBoxesByTheirAnchors) {
  pack("Prefab/Recipe.prefab", "<object/>");
  auto root = read(kitchen);
  const SceneObject& left = *root->find("left");
  EXPECT_EQ(left.size(), (Vec2{100, 280}));
  EXPECT_EQ(left.worldRect(), (Rect{-200, -140, 100, 280}));
  EXPECT_EQ(root->find("stove")->worldRect(), (Rect{100, 90, 80, 50}));
}

TEST_F(TemplateTest, ARowKeepsTheHeightThatItIsGiven) {
  auto root = read(R"xml(<panel>
    <row name="row" size="0 60"><ContentFitter horizontal="true" vertical="false"/><panel size="40 30"/></row>
  </panel>)xml");
  EXPECT_EQ(root->find("row")->size(), (Vec2{40, 60}));
}

TEST_F(TemplateTest, ACopyKeepsWhatIsBoundToItself) {
  pack("Prefab/Recipe.prefab", "<object/>");
  auto model = read(kitchen);
  SceneObject& first = copy(*model);
  SceneObject& second = copy(first);  // of one in use
  second.get<Kitchen>()->stove->turned();
  EXPECT_EQ(first.get<Kitchen>()->ordered, 0);
  EXPECT_EQ(second.get<Kitchen>()->ordered, 2);
  EXPECT_EQ(second.get<Kitchen>()->pots[1]->parent(), second.find("left"));
}

TEST_F(TemplateTest, ARowInUseIsCopiedWithWhatItShows) {
  auto model =
      read(R"xml(<button script="Dish" click="take(2)"><text field="label" text="x0"/></button>)xml");
  EXPECT_THAT(problems, IsEmpty());
  SceneObject& row = copy(*model);
  row.get<Button>()->click();
  row.get<Image>()->color = {1, 0, 0, 1};
  SceneObject& twin = copy(row);
  EXPECT_EQ(twin.find("label")->get<Text>()->text(), "x2");
  EXPECT_EQ(twin.get<Image>()->color, (Color{1, 0, 0, 1}));
  twin.get<Button>()->click();
  EXPECT_EQ(twin.get<Dish>()->label->text(), "x4");
  EXPECT_EQ(row.get<Dish>()->label->text(), "x2");
}

TEST_F(TemplateTest, WidgetsLookLikeTheirTemplates) {
  pack("Prefab/Widget/list.prefab",
       "<panel size='300 200'><ScrollView/><panel name='view'>"
       "<column name='content' size='300 0'/></panel></panel>");
  pack("Prefab/Widget/button.prefab", "<image size='90 40' color='#00ff00'><Button/></image>");
  pack("Prefab/Widget/caption.prefab", "<text size='33'/>");
  pack("Prefab/UI/window.prefab", "<panel><image name='head'><text text='?'/></image></panel>");
  auto root = read(R"(<panel template="UI/window" size="500 400" head="菜单">
    <list spacing="5"><button text="汤" size="100 50"/><button text="饭"/></list></panel>)");
  EXPECT_THAT(problems, IsEmpty());
  EXPECT_EQ(root->size(), (Vec2{500, 400}));
  EXPECT_EQ(root->find("head/text")->get<Text>()->text(), "菜单");
  SceneObject& content = *root->find("list/view/content");
  EXPECT_EQ(content.get<VerticalLayout>()->spacing, 5);
  ASSERT_EQ(content.childCount(), 2);
  EXPECT_EQ(content.child(0).size(), (Vec2{100, 50}));
  EXPECT_EQ(content.child(1).size(), (Vec2{90, 40}));
  EXPECT_EQ(content.child(1).get<Image>()->color, (Color{0, 1, 0, 1}));
  EXPECT_EQ(content.child(1).find("text")->get<Text>()->fontSize, 33);
}

TEST_F(TemplateTest, AWidgetWhoseTemplateIsBrokenIsMadePlain) {
  pack("Prefab/Widget/button.prefab", "<image size='90 40'");
  pack("Prefab/Widget/caption.prefab", "");
  auto root = read("<panel><button text='汤'/></panel>");
  EXPECT_EQ(root->find("button/text")->get<Text>()->text(), "汤");
}

TEST_F(TemplateTest, FillsAnElementFromAnotherTemplateAndChangesIt) {
  pack("Prefab/UI/close.prefab",
       "<panel size='60 60'><Knob label='x'/><panel name='mark' size='9 9'/></panel>");
  auto root = read(R"(<panel size="200 200"><panel name="a" template="UI/close"/>
    <panel name="b" template="UI/close" label="y" size="80 80"><panel name="mark" x="5"/></panel></panel>)");
  EXPECT_THAT(problems, IsEmpty());
  EXPECT_EQ(root->find("a")->get<Knob>()->label, "x");
  EXPECT_EQ(root->find("a")->size(), (Vec2{60, 60}));
  EXPECT_EQ(root->find("b")->get<Knob>()->label, "y");
  EXPECT_EQ(root->find("b")->size(), (Vec2{80, 80}));
  EXPECT_EQ(root->find("b")->childCount(), 1);
  EXPECT_EQ(root->find("b/mark")->size(), (Vec2{9, 9}));
  EXPECT_EQ(root->find("b/mark")->position().x, 5);
}

TEST_F(TemplateTest, NamesMistakesWithFileAndLineAndMakesTheRest) {
  struct Case {
    const char* wrong;  // on line 3
    const char* message;
  };
  const Case cases[] = {
      {"<Knob labl='x'/>", "Kitchen.prefab:3: Knob has no member labl, did you mean label?"},
      {"<Knbo/>", "Kitchen.prefab:3: there is no element and no component named Knbo, did you mean Knob?"},
      {"<Knob turned='ordr(1)'/>", "did you mean order?"},
      {"<Knob turned='order(1)'/>", "Kitchen.order doesn't take these values: order(1)"},
      {"<Knob sprite='UI/none'/>", "Kitchen.prefab:3: there is no picture \"UI/none\""},
      {"<panel field='stov'/>", "no class around has a field stov for an object, did you mean stove?"},
      {"<panel field='stove'/>", "Kitchen.stove must be a Knob, but \"stove\" has no components"},
      {"<panel template='UI/none'/>", "Kitchen.prefab:3: there is no template Prefab/UI/none.prefab"},
      {"<panel anchor='topp'/>", "\"topp\" is none of left"},
      {"<panel\nsize='1 x'/>", "Kitchen.prefab:3: size=\"1 x\" must be up to 2 numbers"},
      {"<panel sise='1 2'/>", "nothing here has sise, did you mean size?"},
      {"<Kitchen whole='../up'/>", "\"../up\" leads out of the template"},
      {"<Kitchen meal='Dinner'/>", "\"Dinner\" is no value of this enum"},
      {"<Waiter/><Knob turned='close'/>", "both Kitchen and Waiter have close; write Waiter.close"},
  };
  for (const Case& one : cases) {
    auto root = read(std::string("<panel script='Kitchen'>\n<panel field='stove'><Knob/></panel>\n") +
                     one.wrong + "<panel name='rest'/></panel>");
    ASSERT_EQ(problems.size(), 1) << one.wrong;
    EXPECT_THAT(problems[0], HasSubstr(one.message));
    EXPECT_THAT(problems[0], HasSubstr("Kitchen.prefab:3"));
    EXPECT_TRUE(root->find("rest"));
  }
  read("<panel>\n  <panel script='Kitchen'/></panel>");
  EXPECT_THAT(problems, ElementsAre(HasSubstr("Kitchen.prefab:2: Kitchen.stove is empty")));
  EXPECT_FALSE(read("<panel>\n<panel></panl></panel>"));
  EXPECT_THAT(problems, ElementsAre(HasSubstr("Kitchen.prefab:2")));
}

}  // namespace
