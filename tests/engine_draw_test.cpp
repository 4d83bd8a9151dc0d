// What is drawn, and where: proved by the pixels.
#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/camera.h"
#include "engine/capture.h"
#include "engine/drawing.h"
#include "engine/lineRenderer.h"
#include "engine/loop.h"
#include "engine/meshRenderer.h"
#include "engine/scene.h"
#include "engine/spriteRenderer.h"
#include "engine/texture.h"

// Draws what the test tells it, as a widget would.
class DrawWitness : public Visual {
 public:
  // A test sets before ahead of the first drawing, as draw calls it unasked; after may stay empty.
  std::function<void(Painter&, const Affine&)> before, after;
  int count = 0;

  void draw(Painter& painter) override { ++count, before(painter, object().toWorld()); }
  void drawAfterChildren(Painter& painter) override {
    if (after) after(painter, object().toWorld());
  }
  // Setting after is what makes this visual one that wraps its children, so a test chooses that by
  // filling in the function.
  bool wrapsChildren() const override { return bool(after); }
  static void members(Class&);
};
MEMBERS(DrawWitness, Visual)

namespace {

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, black{0, 0, 0, 1};

// "r", "g", "b", "k" and "w" for the plain colours, else the bytes.
std::string named(uint32_t pixel) {
  // Red is in the lowest byte and opacity in the highest, so 0xff0000ff is opaque red.
  switch (pixel) {
    case 0xff0000ff:
      return "r";
    case 0xff00ff00:
      return "g";
    case 0xffff0000:
      return "b";
    case 0xff000000:
      return "k";
    case 0xffffffff:
      return "w";
  }
  return str(pixel & 255, " ", pixel >> 8 & 255, " ", pixel >> 16 & 255, " ", pixel >> 24);
}

Sprite plain(int width, int height) {
  // All bits set is opaque white, which lets the renderer's colour show unchanged. The vector
  // lives until the whole expression is done, long enough for its data to be read.
  return Sprite(
      Texture::fromPixels(width, height, std::vector<uint32_t>(size_t(width) * height, ~0u).data()));
}

// A soft white disc with a black middle.
Sprite disc(int size) {
  std::vector<uint32_t> pixels;
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      // Measured from the middle of the pixel, hence the half, so that the disc is symmetrical.
      const float away = std::hypot(float(x) + 0.5f - float(size) / 2, float(y) + 0.5f - float(size) / 2);
      // The edge fades over one pixel: with a size of 100, a pixel 49.5 away from the middle gets
      // half of 255, cut to 127.
      const auto alpha = uint32_t(std::clamp(float(size) / 2 - away, 0.0f, 1.0f) * 255);
      pixels.push_back(alpha << 24 | (away < float(size) / 4 ? 0u : 0xffffffu));
    }
  return Sprite(Texture::fromPixels(size, size, pixels.data()));
}

// A screen of 200 x 200 pixels that shows 2 x 2 world units around the origin.
class EngineDrawing : public testing::Test {
 protected:
  void SetUp() override {
    Screen::resize({200, 200});
    camera = Scene::root().addChild("camera").add<Camera>();
    camera->halfHeight = 1;
    camera->background = black;
  }
  // The screen's size outlives a test, so it is put back for those that follow.
  void TearDown() override {
    Scene::reset();
    Screen::resize({1920, 1080});
  }

  // A picture of 50 pixels is half a world unit wide, so at the origin it covers the screen from
  // 75 to 125 both ways. With a parent, the place is relative to that parent.
  SpriteRenderer& square(Color color, Vec3 at = {}, SceneObject* parent = nullptr) {
    SceneObject& object = (parent ? *parent : Scene::root()).addChild("square");
    object.setPosition(at);
    SpriteRenderer& renderer = object.add<SpriteRenderer>();
    renderer.sprite = plain(50, 50);
    renderer.color = color;
    return renderer;
  }

  // The colour at a screen point, from the bottom left.
  static std::string at(int x, int y) {
    // Every call captures anew, so a change to the scene shows without a frame being run. Row 0 of
    // the picture is the top one: y = 0 reads row 199 of 200.
    const auto picture = captureScreen();
    return named(picture->pixels().at(x, picture->height() - 1 - y));
  }
  static std::string middle() { return at(100, 100); }

  Ref<Camera> camera;
};

TEST_F(EngineDrawing, SortsByLayerOrderDepthAndPlaceInTheTree) {
  // Both squares lie at the same place, and each step below sets a stronger rule against the
  // result of the one before: place in the tree, then depth, then order, then layer.
  SpriteRenderer& first = square(red);
  SpriteRenderer& second = square(green);
  EXPECT_EQ(middle(), "g");
  first.object().toFront();
  EXPECT_EQ(middle(), "r");
  second.object().setPosition({0, 0, -1});  // nearer
  EXPECT_EQ(middle(), "g");
  first.sortingOrder = 1;
  EXPECT_EQ(middle(), "r");
  nameSortingLayers({"default", "air"});
  second.sortingLayer = "air";
  EXPECT_EQ(middle(), "g");
  // The same names in another order: the later name is on top, and renderers that already have
  // their layer must follow.
  nameSortingLayers({"air", "default"});
  EXPECT_EQ(middle(), "r");
}

TEST_F(EngineDrawing, AParentShownAgainStaysBelowItsChild) {
  SpriteRenderer& parent = square(red);
  square(green, {}, &parent.object());
  SpriteRenderer& other = square(blue);
  other.object().toBack();
  EXPECT_EQ(middle(), "g");
  // Switching it off and on must not put the parent on top as if it were new; its child stays
  // above it.
  parent.setEnabled(false);
  parent.setEnabled(true);
  EXPECT_EQ(middle(), "g");
  // It becomes the last child, which is drawn after the parent and after the green one.
  other.object().setParent(parent.object());
  EXPECT_EQ(middle(), "b");
}

TEST_F(EngineDrawing, DrawsOnlyWhatIsOnTheScreenAndOnTheCamerasLayers) {
  // Stands in for a real renderer and counts what reaches it, four corners to a quad. What comes
  // without a texture is left out, and begin starts again at 0, so the number belongs to a single
  // drawing.
  struct Counter : Renderer {
    size_t quads = 0;
    void begin(const std::shared_ptr<Texture>&) override { quads = 0; }
    void draw(const std::shared_ptr<Texture>& texture, int, std::span<const Corner> corners,
              std::span<const int>) override {
      if (texture) quads += corners.size() / 4;
    }
    void end() override {}
  } renderer;
  auto drawn = [&] { return drawScreen(renderer), renderer.quads; };

  SpriteRenderer& still = square(red);
  // The screen shows -1 to 1, so at 3 this square is far outside. At 1.2 it begins at 0.95 and
  // looks in.
  SpriteRenderer& moving = square(green, {3, 0});
  EXPECT_EQ(drawn(), 1u);
  moving.object().setPosition({1.2f, 0});  // looks in by a little
  EXPECT_EQ(drawn(), 2u);
  // The camera now shows -2 to 0: the red square, from -0.25 to 0.25, still looks in, and the
  // green one is out.
  camera->object().setPosition({-1, 0});
  EXPECT_EQ(drawn(), 1u);
  camera->object().setPosition({});
  still.object().setLayer("hidden layer");
  // The red square is on the screen but on a layer that isn't listed, so the green one alone is
  // left.
  camera->layers = {"default"};
  EXPECT_EQ(drawn(), 1u);
  moving.object().destroy();
  EXPECT_EQ(drawn(), 0u);
}

TEST_F(EngineDrawing, FindsAPictureThatGrowsIntoTheScreen) {
  SpriteRenderer& far = square(red, {5, 0});
  EXPECT_EQ(at(190, 100), "k");
  // 900 pixels are 9 units, so around 5 the square now begins at 0.5, and pixel 190 is at 0.9. It
  // hasn't moved: the new picture alone must bring it into view.
  far.sprite = plain(900, 50);
  EXPECT_EQ(at(190, 100), "r");
}

TEST_F(EngineDrawing, TilesLeaveNoSeams) {
  // Any gap between the green tiles would show red.
  camera->background = red;
  for (int i = 0; i < 400; ++i) square(green, {float(i % 20 - 10) * 0.5f, float(i / 20 - 10) * 0.5f});
  // The odd zooms and the shifted camera let the edges of tiles fall between pixels: at 1.137 a
  // tile is about 44 pixels wide, but not exactly.
  for (float zoom : {1.0f, 1.137f, 1.7071f, 3.3f}) {
    camera->halfHeight = zoom;
    camera->object().setPosition({zoom / 7, zoom / 13});
    const auto picture = captureScreen();
    EXPECT_THAT(picture->pixels().all, testing::Each(0xff00ff00u)) << zoom;
  }
}

TEST_F(EngineDrawing, AnEnlargedSpriteTakesNothingFromItsNeighbours) {
  std::vector<uint32_t> atlas(12 * 12, 0);
  // Sixteen green pixels fill columns and rows 4 to 7 of a transparent atlas; i = 5 gives 5 * 12 +
  // 4 + 1 = 65, column 5 of row 5. Enlarged, the edge would turn paler if it were blended with the
  // pixels around it.
  for (int i = 0; i < 16; ++i) atlas[(4 + i / 4) * 12 + 4 + i % 4] = 0xff00ff00u;
  auto part = std::make_shared<SpriteData>();
  part->texture = Texture::fromPixels(12, 12, atlas.data());
  part->area = {4, 4, 4, 4};
  part->size = {4, 4};
  SpriteRenderer& one = square({});
  one.sprite = Sprite(part);
  one.object().setScale(50);  // just the screen
  EXPECT_THAT(captureScreen()->pixels().all, testing::Each(0xff00ff00u));
}

TEST_F(EngineDrawing, TintsPictures) {
  SpriteRenderer& one = square(red);
  one.sprite = disc(100);
  // A silhouette takes the shape from the picture's opacity and the colour from the renderer,
  // whereas the plain tint below leaves the middle black.
  one.tint = Tint::Silhouette;
  EXPECT_EQ(middle(), "r");  // the black middle too
  one.color = {};
  one.tint = Tint::Plain;
  EXPECT_EQ(middle(), "k");
  one.sprite = plain(50, 50);
  one.color = red;
  one.tint = Tint::Outline;
  // The picture begins at pixel 75, so the line at 74 lies outside it, and it stays white although
  // the renderer is red.
  EXPECT_EQ(at(75, 100), "r");
  EXPECT_EQ(at(74, 100), "w");

  const uint8_t leaf[] = {0, 200, 0, 255};
  one.sprite = Sprite(Texture::fromPixels(1, 1, leaf));
  one.object().setScale(50);
  one.color = {};
  one.tint = Tint::Grey;
  // Grey keeps the brightness: green counts for 0.587, and 0.587 * 200 is 117.
  EXPECT_EQ(middle(), "117 117 117 255");
}

TEST_F(EngineDrawing, ClipsAndFadesWhatLiesBelowAWidget) {
  // The canvas needs no camera, and without one the uncovered screen is expected to be black.
  camera->object().destroy();
  SceneObject& canvas = Scene::root().addChild("canvas");
  canvas.add<Canvas>();
  SceneObject& mask = canvas.addChild("mask");
  SceneObject& inner = mask.addChild("inner");
  // Far larger than the canvas, so the clips and the opacity alone decide what is seen.
  auto fill = [](Painter& painter, const Affine& place) {
    painter.picture(place, plain(8, 8), {-2000, -2000, 4000, 4000}, red);
  };
  DrawWitness& filling = inner.add<DrawWitness>();
  filling.before = fill;
  inner.setSize({4000, 4000});
  DrawWitness& wrapping = mask.add<DrawWitness>();

  // Half of the screen, then half of that.
  wrapping.before = [](Painter& painter, const Affine& place) {
    // The first clip keeps what is left of the middle and the second what is above it. They work
    // together, which leaves the upper left quarter; the three pixels tested below lie on either
    // side of the two borders.
    painter.pushClip(place, std::vector<Vec2>{{-1e4f, -1e4f}, {0, -1e4f}, {0, 1e4f}, {-1e4f, 1e4f}});
    painter.pushOpacity(0.5f);
    painter.pushClip(place, std::vector<Vec2>{{-1e4f, 0}, {1e4f, 0}, {1e4f, 1e4f}, {-1e4f, 1e4f}});
  };
  wrapping.after = [](Painter& painter, const Affine&) {
    // Taken back in the reverse order of the pushes, since clips and opacities are nested.
    painter.popClip(), painter.popOpacity(), painter.popClip();
  };
  // Half of 255, rounded up, over black.
  EXPECT_EQ(at(99, 100), "128 0 0 255");
  EXPECT_EQ(at(100, 100), "k");
  EXPECT_EQ(at(99, 99), "k");

  // A round hole has a soft edge.
  std::vector<Vec2> circle;
  // 0.0981748 is a 64th of a full turn in radians, so the points go round exactly once.
  for (int i = 0; i < 64; ++i)
    circle.push_back(Vec2{std::cos(float(i) * 0.0981748f), std::sin(float(i) * 0.0981748f)} * 500);
  wrapping.before = [&](Painter& painter, const Affine& place) { painter.pushClip(place, circle); };
  wrapping.after = [](Painter& painter, const Affine&) { painter.popClip(); };
  const auto picture = captureScreen();
  double covered = 0;
  int soft = 0;
  // The red byte tells how far a pixel is covered, so the sum is the area in pixels and
  // half-covered ones count by half.
  for (uint32_t pixel : picture->pixels().all) {
    covered += (pixel & 255) / 255.0;
    soft += (pixel & 255) > 10 && (pixel & 255) < 245;
  }
  // The canvas is scaled by 200 / 1920, which makes the radius about 52 pixels and the area about
  // 8522. The shape with 64 corners is some 14 smaller than a true circle, within the 20 allowed.
  const float radius = 500 * Canvas::scale();
  EXPECT_NEAR(covered, 3.1416 * radius * radius, 20);
  EXPECT_GT(soft, 200);

  // What lies off the screen isn't drawn at all.
  filling.count = 0;
  mask.setPosition({0, 0});
  // With an opacity of 0 nothing below the mask can be seen, so its children needn't be asked to
  // draw.
  wrapping.before = [](Painter& painter, const Affine&) { painter.pushOpacity(0); };
  wrapping.after = [](Painter& painter, const Affine&) { painter.popOpacity(); };
  captureScreen();
  // Out of the mask, so that its opacity no longer hides the widget and the place alone must.
  // Centred on 9000 with a width of 4000, it begins at 7000, far beyond the canvas.
  inner.setParent(canvas, Keep::Local);
  inner.setPosition({9000, 0});
  captureScreen();
  EXPECT_EQ(filling.count, 0);
}

TEST_F(EngineDrawing, AnInterfaceInTheWorldIsSortedAsAWhole) {
  square(blue).sortingOrder = 1;
  SceneObject& sign = Scene::root().addChild("sign");
  WorldCanvas& canvas = sign.add<WorldCanvas>();
  square(red, {}, &sign).sortingOrder = 9;  // below the sign only the place in the tree counts
  square(green, {}, &sign);
  // The sign as a whole has order 0 and lies below the blue square's 1; the 9 inside the sign
  // doesn't count against it.
  EXPECT_EQ(middle(), "b");
  canvas.sortingOrder = 2;
  EXPECT_EQ(middle(), "g");
}

TEST_F(EngineDrawing, ACameraFillsATextureThatAnotherOneShows) {
  square(green);
  Camera& second = Scene::root().addChild("second").add<Camera>();
  // This camera shows one unit by one, so the green square fills the middle half of its picture,
  // from pixel 15 to 45, and blue surrounds it.
  second.halfHeight = 0.5f;
  second.background = blue;
  second.target = Texture::blank(60, 60);
  SpriteRenderer& screen = square({1, 1, 1, 1}, {0.7f, 0});
  // On a layer of its own, so that the second camera doesn't draw the texture that it is filling.
  screen.object().setLayer("screen");
  second.layers = {"default"};
  screen.sprite = Sprite(second.target);
  EXPECT_EQ(at(170, 100), "g");
  // The picture covers the screen from 140 to 200: 170 is its green middle and 145 is in the blue
  // border.
  EXPECT_EQ(at(145, 100), "b");
  // A camera that fills a texture doesn't become the main one.
  EXPECT_EQ(Camera::main(), camera);
  EXPECT_EQ(named(second.target->pixels().at(30, 30)), "g");
}

TEST_F(EngineDrawing, FindsPlacesOnTheScreenAndInTheWorld) {
  camera->object().setPosition({5, 3, -10});
  // A unit is 100 pixels and the camera's place is the middle of the screen, so half a unit to the
  // right gives 150.
  EXPECT_EQ(camera->toScreen({5.5f, 3, 0}), (Vec2{150, 100}));
  EXPECT_EQ(camera->toWorld({0, 0}).xy(), (Vec2{4, 2}));

  // The whole reference picture fits, and the rest of the screen belongs to the canvas too.
  struct Case {
    Vec2 screen, canvas;
  };
  Canvas& canvas = Scene::root().addChild("canvas").add<Canvas>();
  // The smaller of the two ratios sets the scale: for 1200 x 540 they are 0.625 and 0.5, so the
  // canvas is 2400 x 1080.
  for (const Case& c :
       {Case{{1920, 1080}, {1920, 1080}}, Case{{1200, 540}, {2400, 1080}}, Case{{960, 600}, {1920, 1200}}}) {
    Screen::resize(c.screen);
    EXPECT_EQ(canvas.object().size(), c.canvas);
    // Canvas coordinates start in the middle, so the upper right corner of the screen is half of
    // the canvas's size.
    EXPECT_EQ(canvas.fromScreen(c.screen), c.canvas / 2);
    EXPECT_EQ(canvas.toScreen({0, 0}), c.screen / 2);
  }
}

TEST_F(EngineDrawing, CapturesARectangle) {
  square(red, {-0.75f, -0.75f});
  const auto corner = captureScreen({0, 0, 60, 40});
  EXPECT_EQ(corner->size(), (Vec2{60, 40}));
  // The rectangle starts at the bottom left, so its last row is the lowest of the screen. The
  // square reaches to pixel 50, which leaves the background at 55.
  EXPECT_EQ(named(corner->pixels().at(0, 39)), "r");
  EXPECT_EQ(named(corner->pixels().at(55, 39)), "k");
  // It reaches to 250 on a screen of 200; what is beyond stays fully transparent.
  const auto beyond = captureScreen({150, 150, 100, 100});
  EXPECT_EQ(beyond->pixels().at(99, 0), 0u);
}

// What lies below something that covers the whole picture isn't drawn; it must be seen through any gap.
TEST_F(EngineDrawing, OnlyWhatCoversEverythingHidesIt) {
  const auto renderer = softwareRenderer();
  // Corners run around the quad, so 0 1 2 and 0 2 3 fill it. In the second and third case the two
  // triangles add up to the same area but leave a part free, so the area alone proves nothing.
  const struct {
    const char* what;
    std::vector<int> two;
    uint32_t color;
    const char *first, *last;  // seen at two opposite corners
  } cases[] = {{"a rectangle", {0, 1, 2, 0, 2, 3}, 0xffff0000, "b", "b"},
               {"half of it twice", {0, 1, 2, 2, 1, 0}, 0xffff0000, "b", "r"},
               {"halves that overlap", {0, 1, 2, 1, 2, 3}, 0xffff0000, "b", "r"},
               {"one that lets through", {0, 1, 2, 0, 2, 3}, 0x80800000, "127 0 128 255", "127 0 128 255"}};
  for (const auto& [what, two, color, first, last] : cases) {
    const auto picture = Texture::blank(8, 8);
    const auto quad = [](uint32_t color) {
      return std::vector<Corner>{{{0, 0}, color}, {{8, 0}, color}, {{8, 8}, color}, {{0, 8}, color}};
    };
    renderer->begin(picture);
    // Red goes first over the whole picture and shows wherever the second quad fails to cover it.
    // In the last case blue is already multiplied by its opacity: 128 is added to red dimmed to
    // 127.
    renderer->draw(nullptr, 0, quad(0xff0000ff), std::vector{0, 1, 2, 0, 2, 3});
    renderer->draw(nullptr, 0, quad(color), two);
    renderer->end();
    EXPECT_EQ(named(picture->pixels().at(6, 0)), first) << what;
    EXPECT_EQ(named(picture->pixels().at(0, 4)), last) << what;
  }
}

// The same scene, filled by the graphics side and by our own code.
TEST_F(EngineDrawing, BothRenderersAgree) {
  // Together the shapes ask for turning, see-through colours, shrinking, colours that blend across
  // a triangle and a line with a corner.
  SpriteRenderer& turned = square({1, 0.5f, 0.5f, 0.8f}, {-0.4f, 0.3f});
  turned.sprite = disc(64);
  turned.object().turn(30);
  SpriteRenderer& small = square({1, 1, 1, 1}, {0.5f, 0.4f});
  small.sprite = disc(256);
  // 256 pixels shrink to about 38, so several of the picture's pixels fall on each one of the
  // screen.
  small.object().setScale(0.15f);
  MeshRenderer& mesh = Scene::root().addChild("mesh").add<MeshRenderer>();
  mesh.vertices = {{-0.8f, -0.8f}, {0.8f, -0.7f}, {0.1f, 0}};
  mesh.colors = {red, green, {0, 0, 1, 0}};
  mesh.triangles = {0, 1, 2};
  LineRenderer& line = Scene::root().addChild("line").add<LineRenderer>();
  line.points = {{-0.9f, 0.9f}, {0, 0.5f}, {0.9f, 0.9f}};
  line.width = 0.05f;
  // Our own drawing is made and saved first, so the picture is there even if the test is skipped
  // below.
  const auto ours = captureScreen();
  ours->save("build/shots/renderers.png");

  // SDL reads this when its video part starts, so it has to be set before; the 1 replaces a value
  // already set.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) GTEST_SKIP() << "no display: " << SDL_GetError();
  SDL_Window* window = SDL_CreateWindow("", 0, 0, 200, 200, 0);
  const auto graphics = window ? graphicsRenderer(window, true) : nullptr;
  if (!graphics) GTEST_SKIP() << "no graphics here: " << SDL_GetError();
  const auto theirs = Texture::blank(200, 200);
  drawScreen(*graphics, theirs);
  theirs->save("build/shots/renderers_graphics.png");
  int different = 0;
  // The four bytes of a pixel are compared one by one. Rounding may differ by up to 6, and of the
  // 160000 bytes fewer than 40 may differ by more, which leaves room for edges.
  for (size_t i = 0; i < ours->pixels().all.size(); ++i)
    for (int shift : {0, 8, 16, 24})
      different += std::abs(int(ours->pixels().all[i] >> shift & 255) -
                            int(theirs->pixels().all[i] >> shift & 255)) > 6;
  EXPECT_LT(different, 40);
}

}  // namespace
