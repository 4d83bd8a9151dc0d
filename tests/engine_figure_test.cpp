// Figures and particles: what they play, what they tell, and what is drawn of them.
#include <gmock/gmock.h>

#include "engine/assets.h"
#include "engine/figure.h"
#include "engine/loop.h"
#include "engine/particles.h"
#include "engine/scene.h"
#include "engine/texture.h"

using testing::ElementsAre;

namespace {

// Notes where the middle of each picture would be drawn.
class Sketch : public Painter {
 public:
  std::vector<std::string> pictures;
  std::vector<Vertex> vertices;

  void triangles(const Affine& place, const std::shared_ptr<Texture>&, std::span<const Vertex> corners,
                 std::span<const uint16_t>, Tint) override {
    // The corners are moved to where they land, so that a test can compare places without knowing
    // the transform.
    for (Vertex one : corners) vertices.push_back({place(one.at), one.uv, one.color});
  }
  void picture(const Affine& place, const Sprite& sprite, const Rect& where, Color color, Tint) override {
    const Vec2 at = place(where.center());
    // Places are rounded to whole numbers, and a colour is mentioned if it isn't the default one,
    // which keeps the expected texts short.
    pictures.push_back(str(sprite->name, " ", std::lround(at.x), " ", std::lround(at.y),
                           color == Color{} ? "" : " coloured"));
  }
  void pushClip(const Affine&, std::span<const Vec2>) override {}
  void popClip() override {}
  void pushOpacity(float) override {}
  void popOpacity() override {}
  // Everything counts as visible, here and in sees, so nothing is left out for being off a screen.
  Rect visible() const override { return {-1e6, -1e6, 2e6, 2e6}; }
  bool sees(const Affine&, const Rect&) const override { return true; }
  bool blind() const override { return false; }
  float pixelsPerUnit(const Affine&) const override { return 1; }
  Affine onPixels(const Affine& place) const override { return place; }
};

class FigureTest : public testing::Test {
 protected:
  void SetUp() override {
    // The sprites and the text are provided in memory before the skeleton that names them is
    // loaded.
    for (const char* name : {"arm", "hand", "glove"}) provideSprite(name);
    Assets::provide<std::string>("puppet.figure", std::make_shared<std::string>(R"(
      <figure>
        <bone name="arm"><bone name="hand" at="100 0"/></bone>
        <picture name="arm" sprite="arm"/>
        <picture name="hand" sprite="hand"/>
        <skin name="winter"><picture name="hand" sprite="glove"/></skin>
        <slot name="arm"/>
        <slot name="hand"/>
        <animation name="lift"><bone name="arm" turn="0 0  1 90" even="true"/></animation>
        <animation name="hide"><slot name="hand" picture="0 none" z="0 -1"/></animation>
        <animation name="behind" length="0.5"><slot name="hand" z="0 -1"/></animation>
        <animation name="rest" length="1"/>
        <animation name="drop" like="lift"><bone name="arm" turn="0 0  2 -90" even="true"/></animation>
        <animation name="wink" like="lift"><slot name="hand" picture="0 none"/></animation>
      </figure>)"));
    SceneObject& object = Scene::root().addChild("puppet");
    object.needBox();
    figure = object.add<Figure>();
    figure->data = Assets::load<Skeleton>("puppet.figure");
    // Without mixing a new animation takes its pose at once, which lets most tests expect exact
    // places.
    figure->mix = 0;
    figure->completed.add([this](std::string name) { told.push_back(name); });
  }
  void TearDown() override { Scene::reset(); }

  static void provideSprite(const std::string& name) {
    auto data = std::make_shared<SpriteData>();
    // Sketch writes this name down, so it is what the tests compare.
    data->name = name;
    data->texture = Texture::blank(10, 10);
    data->size = {10, 10};
    Assets::provide<Sprite>(name, std::make_shared<Sprite>(data));
  }

  std::vector<std::string> drawn() {
    Sketch sketch;
    // Asks the figure directly, without a screen, and with a new sketch each time so that nothing
    // of an earlier drawing remains.
    figure->draw(sketch);
    return sketch.pictures;
  }

  Ref<Figure> figure;
  std::vector<std::string> told;
};

TEST_F(FigureTest, TellsEachRoundAndGoesOnWhenTheRoundIsOver) {
  figure->play("lift", true);
  // "lift" lasts 1 second, so 2.5 seconds end two rounds and leave the third half done.
  Loop::frame(2.5f);
  EXPECT_THAT(told, ElementsAre("lift", "lift"));
  // The delay counts from the end of the running round: that is at 3 seconds, so "rest" starts at
  // 3.2. The frames below stop at 3.1 and 3.3.
  figure->queue("rest", false, 0.2f);
  Loop::frame(0.6f);
  EXPECT_EQ(figure->playing(), "lift") << "the delay isn't over";
  Loop::frame(0.2f);
  EXPECT_EQ(figure->playing(), "rest");
  Loop::frame(5);
  // One long frame ends "rest" once, as it doesn't repeat.
  EXPECT_THAT(told, ElementsAre("lift", "lift", "lift", "rest"));
}

TEST_F(FigureTest, ACompletionMaySetTracksAndDestroyTheFigure) {
  figure->completed.clear();
  figure->completed.add([this](std::string name) {
    told.push_back(name);
    // "behind" ends first, after half a second. It would repeat, but clearing its track from
    // within the handler stops that, so it is told once.
    if (name == "behind") return figure->clear(1);
    if (told.size() == 2) return figure->play("rest");
    // The handler drops itself and then destroys its figure while it is being called; the caller
    // must cope with both.
    figure->completed.clear();
    figure->object().destroy();
  });
  figure->play("lift");
  figure->play("behind", true, 1);
  Loop::frame(0.6f);
  EXPECT_EQ(figure->playing(1), "");
  Loop::frame(0.6f);
  EXPECT_EQ(figure->playing(), "rest");
  Loop::frame(3);
  EXPECT_THAT(told, ElementsAre("behind", "lift", "rest"));
  // The reference notices that the figure has gone.
  EXPECT_FALSE(figure);
}

TEST_F(FigureTest, ChangesSpeedAndStartsAfterSeconds) {
  figure->speed = 2;
  figure->play("lift");
  figure->setTrackSpeed(2);
  // The figure's and the track's speed multiply: 0.3 seconds count as 1.2, enough for the whole
  // second of "lift".
  Loop::frame(0.3f);
  EXPECT_THAT(told, ElementsAre("lift"));
  figure->speed = 1;
  figure->play("rest", true);
  // This takes over after 0.4 seconds and doesn't wait for the round of "rest", which lasts 1
  // second.
  figure->playLater(0.4f, "lift");
  Loop::frame(0.5f);
  EXPECT_EQ(figure->playing(), "lift");
  figure->play("dance");
  EXPECT_EQ(figure->playing(), "lift") << "an unknown name changes nothing";
  EXPECT_FLOAT_EQ(figure->length("lift"), 1);
}

TEST_F(FigureTest, DrawsTheBonesTheSkinAndTheOrderOfTheMoment) {
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0", "hand 100 0"));
  figure->play("lift");
  // At the end the arm is turned by 90 degrees, which carries the hand from (100, 0) to (0, 100).
  // The pose stays after the animation is over.
  Loop::frame(1);
  // The skin changes the hand alone; the arm keeps the picture that belongs to no skin.
  figure->skin = "winter";
  figure->color = {1, 0, 0, 1};
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0 coloured", "glove 0 100 coloured"));
  figure->color = {};
  figure->play("behind", true, 1);
  EXPECT_THAT(drawn(), ElementsAre("glove 0 100", "arm 0 0")) << "the second track moves only what it names";
  // The picture "none" takes the hand away, while the arm still follows the first track.
  figure->play("hide", false, 1);
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0"));
  // With both tracks empty the figure is back in its resting pose, so the flip alone explains the
  // -100. The bounds have to be flipped as well.
  figure->clear(0);
  figure->clear(1);
  figure->flipX = true;
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0", "glove -100 0"));
  EXPECT_TRUE(figure->bounds().contains({-100, 0}));
}

TEST_F(FigureTest, AnAnimationMayChangeAnother) {
  // "wink" takes the arm's movement and the length from "lift" and adds the hidden hand.
  figure->play("wink");
  Loop::frame(1);
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0")) << "the hand is hidden, too";
  EXPECT_EQ(figure->length("wink"), 1);
  // Here the arm's own keys replace those of "lift": after 2 seconds it is at -90 degrees, so the
  // hand points down.
  figure->play("drop");
  Loop::frame(2);
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0", "hand 0 -100"));
}

TEST_F(FigureTest, GoesOverToTheNextAnimationWithoutAJump) {
  figure->mix = 0.2f;
  figure->play("lift");
  Loop::frame(1);
  drawn();
  figure->clear();
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0", "hand 0 100"));
  Loop::frame(0.1f);
  // Halfway through the mix the arm is at 45 degrees, and 100 * cos 45 is about 71. The angle is
  // mixed, not the place, which would give 50 50.
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0", "hand 71 71"));
  Loop::frame(0.1f);
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0", "hand 100 0"));
}

TEST_F(FigureTest, ACopyPlaysOnFromThere) {
  figure->play("lift");
  Loop::frame(0.5f);
  Figure& twin = copy(*figure);
  EXPECT_EQ(twin.playing(), "lift");
  Loop::frame(0.5f);
  // From here drawn() asks the copy. Having played half a second itself, it is at the end of
  // "lift", so it must have taken over the time as well.
  figure = twin;
  EXPECT_THAT(drawn(), ElementsAre("arm 0 0", "hand 0 100"));
}

TEST_F(FigureTest, NamesTheLineOfAMistake) {
  Log::print(false);
  std::string logged;
  const auto listening =
      Log::subscribe(Log::On::WritingThread, [&](const LogEntry& entry) { logged = entry.text; });
  Assets::provide<std::string>("broken.figure",
                               std::make_shared<std::string>("<figure>\n<bone name=\"a\"/>\n<slot "
                                                             "name=\"b\" picture=\"none\"/></figure>"));
  EXPECT_FALSE(Assets::load<Skeleton>("broken.figure"));
  EXPECT_EQ(logged, "broken.figure:3: there is no bone \"b\"");
}

class ParticlesTest : public FigureTest {
 protected:
  void SetUp() override {
    // The base goes first, as it provides the sprite that the particles use.
    FigureTest::SetUp();
    dust = Scene::root().addChild("dust").add<Particles>();
    dust->sprite = Assets::sprite("arm");
    // Equal ends give every particle the same life, which makes the counts below predictable.
    dust->life = {0.5f, 0.5f};
    // Nothing shall fly before the test has set its bursts and its rate.
    dust->stop();
  }

  size_t count() {
    Sketch sketch;
    dust->draw(sketch);
    // Each particle is drawn with four corners.
    return sketch.vertices.size() / 4;
  }

  Ref<Particles> dust;
};

TEST_F(ParticlesTest, SendsBurstsAndARateForAsLongAsItPlays) {
  dust->bursts = {{0, 5}, {0.5f, 2}};
  dust->rate = 10;
  dust->delay = 0.1f;
  // The delay of 0.1, a second of sending and the 0.5 that the last particle lives.
  EXPECT_FLOAT_EQ(dust->length(), 1.6f);
  Particles::playAll(Scene::root());
  Loop::frame(0.1f);
  EXPECT_EQ(count(), 0u);
  // The delay is over since 0.21 seconds: the first burst gave 5, and at 10 a second the rate gave
  // 2.
  Loop::frame(0.21f);
  EXPECT_EQ(count(), 7u);
  // Now 0.72 seconds have been played. The second burst gives 2 and the rate the 5 sent from 0.3
  // to 0.7; what is older than half a second is gone.
  Loop::frame(0.51f);
  EXPECT_EQ(count(), 7u) << "those of the beginning have gone";
  EXPECT_TRUE(dust->playing());
  dust->stop();
  Loop::frame(0.2f);
  EXPECT_EQ(count(), 7u) << "what flies goes on";
  Loop::frame(0.4f);
  EXPECT_FALSE(dust->playing());
}

TEST_F(ParticlesTest, StayBehindWhenTheyShall) {
  dust->bursts = {{0, 1}};
  for (bool leftBehind : {false, true}) {
    dust->leftBehind = leftBehind;
    dust->object().setPosition({0, 0, 0});
    dust->play();
    Loop::frame(0.01f);
    // Moved after the particle was sent, so it either comes along to 50 or stays near 0.
    dust->object().setPosition({50, 0, 0});
    Sketch sketch;
    dust->draw(sketch);
    ASSERT_EQ(sketch.vertices.size(), 4u);
    EXPECT_NEAR(sketch.vertices[0].at.x, leftBehind ? 0 : 50, 1);
    // The bounds are in the object's own coordinates, and they must take in a particle that was
    // left 50 behind, or it could vanish from the screen too early.
    EXPECT_TRUE(dust->object().toWorld().bounds(dust->bounds()).contains(sketch.vertices[0].at));
    // Long enough for the particle to die before the next round.
    Loop::frame(2);
  }
}

}  // namespace
