// From the folder that artists and writers fill to what the client loads.
#include <gmock/gmock.h>

#include <filesystem>

#include "engine/assets.h"
#include "engine/batcher.h"
#include "engine/catalogue.h"
#include "engine/loop.h"
#include "engine/pack/pack.h"
#include "engine/texture.h"
#include "engine/time.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

// Writes a small folder of pictures, atlases, prefabs, scripts and tables, packs it, and checks
// either what the catalogue then gives or what packing complains about. SetUp fills the folder
// with content that packs without a word, and the tests add to it or spoil it with write.
// PackTest's own pack forgets all that was loaded and opens the result anew, so what is read
// afterwards has been through the packed files. Shelf is the component that the sample prefab
// fills with two pictures and a title.
class Shelf : public Component {
 public:
  Sprite board, apple;
  std::string title;
  static void members(Class&);
};
MEMBERS(Shelf, Component, board, apple, title)

namespace {

class PackTest : public testing::Test {
 protected:
  void SetUp() override {
    // The red is a default that an atlas may replace with color=. In the border the first number
    // is the left side and the last the bottom, which the tests read back as 6 and 7.
    write("Art/parts/box.svg",
          "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='20' border='6 5 6 7'>"
          "<rect width='40' height='20' fill='{color:#FF0000}'/></svg>");
    // "board" recolours the box, the second line makes two sprites at once out of two parts, and
    // show=50 sets the size at which the apple appears.
    write("Art/UI/Shop.spriteatlas",
          "# what the shop shows\nboard = box color=#0000FF\nboard2, other = box + 🍎 size=10\napple = 🍎 "
          "show=50\n");
    write("Prefab/Shelf.prefab",
          "<object>\n<Shelf board='UI/Shop/board' apple='UI/Shop/apple' title='货架'/>\n</object>");
    write("Package/Data/greeting.txt", "欢迎");
    // The list of scripts names main.txt, which therefore has to exist; it may be empty.
    write("Assets/HotConfig/XLuaNames.txt", "main.txt");
    write("main.txt", "");
    writeTables("");
  }
  void TearDown() override {
    // Assets are let go before the catalogue they came from is closed.
    Assets::releaseAll();
    Catalogue::closeAll();
  }
  void write(const std::string& file, const std::string& text) {
    // The folders are made on the way, so a test can name a file anywhere below the content.
    std::filesystem::create_directories((content / file).parent_path());
    writeFile(content / file, text);
  }
  void writeTables(const std::string& files) {
    // The entries are put between the brackets as they are, separated by commas; an empty text
    // gives an empty list.
    write("Data/GameData/json/t_filelist.json",
          R"({"totalLength": 0, "t_tablelist": [], "t_filelist": [)" + files + "]}");
  }
  std::string pack() {
    testing::internal::CaptureStderr();
    // The colons choose the free function, which this method's name hides; it returns 0 on
    // success.
    packed = ::pack(content, out, program) == 0;
    // Complaints go to the error output and are handed to the test, so an empty text means that
    // there were none.
    const std::string said = testing::internal::GetCapturedStderr();
    Assets::releaseAll();  // what packing knew; from here on everything comes out of the catalogue
    Catalogue::closeAll();
    Catalogue::openPackage(program);
    Catalogue::open(out);
    return said;
  }
  static Color middle(const Sprite& sprite) {
    const Rect area = sprite->area;
    // The area is the sprite's part of a texture that it may share with others, so the middle is
    // looked up there. The bytes stay 0 to 255, unlike the 0 to 1 of colours elsewhere.
    const uint32_t pixel = sprite->texture->pixels().at(int(area.center().x), int(area.center().y));
    return {float(pixel & 255), float(pixel >> 8 & 255), float(pixel >> 16 & 255), float(pixel >> 24)};
  }

  Path content = dataFolder() / "content", out = dataFolder() / "out", program = dataFolder() / "program";
  bool packed = false;
};

TEST_F(PackTest, PacksWhatTheClientLoads) {
  EXPECT_EQ(pack(), "");
  ASSERT_TRUE(packed);
  EXPECT_EQ(*Assets::load<std::string>("Data/greeting.txt"), "欢迎");

  const auto later = Assets::loadLater<SceneObject>("Prefab/Shelf.prefab");
  Clock::drive(0);  // a frame waits for what is being read
  Loop::frame(0.01f);
  ASSERT_TRUE(later.over());
  const Shelf& shelf = *later.result()->get<Shelf>();
  EXPECT_EQ(shelf.title, "货架");
  // Blue comes from the atlas, in place of the red in the drawing.
  EXPECT_EQ(middle(shelf.board), (Color{0, 0, 255, 255}));
  EXPECT_EQ(shelf.board->size, (Vec2{40, 20}));
  EXPECT_EQ(shelf.board->left, 6);
  EXPECT_EQ(shelf.board->bottom, 7);
  EXPECT_EQ(shelf.apple->size, (Vec2{50, 50}));
  EXPECT_GT(middle(shelf.apple).r, 150);  // the emoji has its colours
  // The short address and the atlas itself lead to the same sprite, not to two copies.
  EXPECT_EQ(Assets::sprite("UI/Shop/other"), Assets::load<Atlas>("Art/UI/Shop.spriteatlas")->get("other"));
  EXPECT_FALSE(Assets::sprite("UI/Shop/pear"));

  // Holding the old sprite keeps it alive past the release, so the comparison is with the real
  // one.
  const Sprite old = Assets::sprite("UI/Shop/other");
  Assets::release("Art/UI/Shop.spriteatlas");  // as when a new one has been downloaded
  EXPECT_NE(Assets::sprite("UI/Shop/other"), old);
}

TEST_F(PackTest, APictureTakesThePlaceOfItsDescription) {
  // The file lies in a folder named like the atlas and bears the name of an entry, so it replaces
  // the blue box of 40 x 20 with 8 x 8 white pixels.
  write("Art/UI/Shop/board.png", Texture::fromPixels(8, 8, std::string(8 * 8 * 4, '\xff').data())->png());
  EXPECT_EQ(pack(), "");
  EXPECT_EQ(Assets::sprite("UI/Shop/board")->size, (Vec2{8, 8}));
  EXPECT_EQ(middle(Assets::sprite("UI/Shop/board")), (Color{255, 255, 255, 255}));
}

TEST_F(PackTest, MakesSpritesLikeOthers) {
  // A star stands for the same text on both sides, so wet_1 comes from road_1, and the indented
  // line goes on with the entry above. "crossing" puts a small green box at two places, one of
  // them the middle. "night" recolours all of its parts, and "board" finds its model in another
  // atlas by its own name.
  write("Art/UI/Street.spriteatlas",
        "road_1 = box\nroad_2 = box color=#00FF00\n"
        "wet_* = like road_*\n  color=#0000FF\n"
        "crossing = box + like road_2 size=10,10 at=-15,0;0,0\n"
        "night = like crossing all.color=#0000FF\n"
        "board = like UI/Shop/* size=80,30\n");
  EXPECT_EQ(pack(), "");
  constexpr Color red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};
  EXPECT_EQ(middle(Assets::sprite("UI/Street/road_1")), red);
  EXPECT_EQ(middle(Assets::sprite("UI/Street/wet_1")), blue);
  EXPECT_EQ(middle(Assets::sprite("UI/Street/crossing")), green);
  EXPECT_EQ(middle(Assets::sprite("UI/Street/night")), blue);
  const Sprite board = Assets::sprite("UI/Street/board");
  EXPECT_EQ(middle(board), blue);  // as in the shop
  EXPECT_EQ(board->size, (Vec2{80, 30}));
  // The larger size leaves the border at 6; it isn't stretched along.
  EXPECT_EQ(board->left, 6);

  write("Art/UI/Street.spriteatlas", "road = box\nlane = like rode\n");
  EXPECT_THAT(pack(), HasSubstr("Street.spriteatlas:2: lane: there is no sprite rode"));
}

// Ground is drawn without its transparent corners, and looks the same.
TEST_F(PackTest, FindsTheDiamondThatATileFills) {
  write("Art/parts/tile.svg",
        "<svg xmlns='http://www.w3.org/2000/svg' width='200' height='100'>"
        "<path d='M0 50L100 0L200 50L100 100z' fill='#00FF00'/></svg>");
  write("Art/Map/Ground.spriteatlas", "grass = tile pivot=0,0 show=100\nhouse = box\n");
  EXPECT_EQ(pack(), "");
  // The box fills its whole rectangle, so there is nothing to cut off and no outline.
  EXPECT_TRUE(Assets::sprite("Map/Ground/house")->outline.empty());
  const Sprite grass = Assets::sprite("Map/Ground/grass");
  EXPECT_EQ(grass->outline.size(), 4u);

  // The same sprite without its outline is drawn as a full rectangle and serves as the measure.
  auto whole = std::make_shared<SpriteData>(*grass);
  whole->outline.clear();
  const auto drawn = [](const Sprite& sprite) {
    const auto picture = Texture::blank(120, 70);
    const auto renderer = softwareRenderer();
    Batcher painter;
    painter.begin(*renderer, picture, picture->size());
    painter.look({}, {0, 0, 120, 70});
    painter.picture({}, sprite, {10, 10, 100, 50}, {}, Tint::Plain);
    painter.end();
    return picture->pixels().all;
  };
  // Every pixel must agree, so the outline may not cut into the soft edge of the diamond either.
  EXPECT_EQ(drawn(grass), drawn(Sprite(whole)));
}

// They are read in this order before the scene appears, each after what it is made of.
TEST_F(PackTest, ListsWhatASceneUses) {
  write("Prefab/Room.prefab", "<panel><image name='wall'/><object template='Shelf'/></panel>");
  write("Scene/Yard.scene",
        "<!-- A yard. -->\n<scene><object template='Room' uses='Art/UI/Shop.spriteatlas'/></scene>");
  EXPECT_EQ(pack(), "");
  // The atlas is named by the scene and also used by the shelf, yet it stands there once and
  // first. The shelf comes before the room that contains it.
  EXPECT_THAT(*Assets::load<std::string>("Scene/Yard.scene"),
              HasSubstr("<scene uses=\"Art/UI/Shop.spriteatlas;Prefab/Shelf.prefab;Prefab/Room.prefab\""));
}

TEST_F(PackTest, RefusesMistakesAndKeepsTheLastCatalogue) {
  // A good run comes first, so that there is a catalogue to keep.
  pack();
  write("Figure/tree.figure", "<figure><picture name='crown'/><skin name='winter'/></figure>");
  // Each mistake has a line of its own, so the numbers 2, 3 and 4 below show that the right one is
  // blamed.
  write("Prefab/Wrong.prefab",
        "<object>\n<Shelf titel=''/>\n<Shelf board='UI/Shop/pear'/>\n"
        "<Figure data='Figure/tree.figure' skin='wintre'/></object>");
  write("Assets/HotConfig/XLuaNames.txt", "main.txt,gone.txt");
  write("main.txt", "local price\nprice = = 1");
  // One run reports all of the mistakes and doesn't stop at the first.
  const std::string said = pack();
  EXPECT_FALSE(packed);
  EXPECT_THAT(said, HasSubstr("Prefab/Wrong.prefab:2: Shelf has no member titel, did you mean title?"));
  EXPECT_THAT(said, HasSubstr("Prefab/Wrong.prefab:3: there is no picture \"UI/Shop/pear\""));
  EXPECT_THAT(said, HasSubstr("Prefab/Wrong.prefab:4: the figure has no skin wintre, did you mean winter?"));
  EXPECT_THAT(said, HasSubstr("main.txt:2: unexpected symbol near '='"));
  EXPECT_THAT(said, HasSubstr("XLuaNames.txt: there is no gone.txt"));
  // The refused run left the earlier result in place, and it can still be opened and read.
  EXPECT_TRUE(Assets::prefab("Prefab/Shelf.prefab"));
}

// The players would stay at a download that always fails.
TEST_F(PackTest, MendsWhatWasDamagedSince) {
  pack();
  // The names are gathered before anything is touched, since packing changes these folders while
  // the caller goes through them.
  const auto filesIn = [](const Path& folder) {
    std::vector<Path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
      if (entry.is_regular_file()) files.push_back(entry.path());
    return files;
  };
  const auto damage = [](const Path& file) {
    std::string bytes = readFile(file).value();
    // One bit changes and the length stays, so comparing sizes wouldn't find the damage. An empty
    // file has nothing to change.
    if (!bytes.empty()) bytes.back() ^= 1;
    writeFile(file, bytes);
  };
  // The drawings kept from the first run are spoilt too; the colour tested at the end shows that
  // they weren't simply used again.
  for (const Path& drawn : filesIn(dataFolder() / "build/drawn")) damage(drawn);
  for (const Path& folder : {out, program})
    for (const Path& file : filesIn(folder)) {
      // An earlier round may have replaced this file by one with another name.
      if (!std::filesystem::exists(file)) continue;
      damage(file);
      pack();
      EXPECT_TRUE(Catalogue::openPackage(program)) << file;
      const auto all = Catalogue::list({});
      EXPECT_GT(all.size(), 5u) << file;
      // It isn't enough that the catalogue opens: whatever it lists must be readable after each
      // single damage.
      for (const std::string& address : all) EXPECT_TRUE(Catalogue::read(address)) << file << ": " << address;
    }
  EXPECT_EQ(middle(Assets::sprite("UI/Shop/board")), (Color{0, 0, 255, 255}));
}

// Who gets the folder along with what was built in it has another key.
TEST_F(PackTest, SignsAllAnewForSomebodyElse) {
  pack();
  // Without the file the next run has to make a new key, although everything built with the old
  // one is still there.
  std::filesystem::remove(keyFolder() / "signing.key");
  pack();
  // The client's part must hold the new public key, and the content must be signed to match, or
  // the prefab below wouldn't load.
  EXPECT_EQ(readFile(program / "content.key"), SigningKey::kept().publicKey);
  EXPECT_TRUE(Assets::prefab("Prefab/Shelf.prefab"));
}

TEST_F(PackTest, MissesTheListOfScripts) {
  std::filesystem::remove(content / "Assets/HotConfig/XLuaNames.txt");
  EXPECT_THAT(pack(), HasSubstr("XLuaNames.txt is missing"));
}

TEST_F(PackTest, RefusesATableThatCannotBeRead) {
  for (const char* text : {"", "[\n{\"id\" 1}]"}) {
    write("Data/prices.json", text);
    EXPECT_THAT(pack(), AllOf(HasSubstr("Data/prices.json: "), HasSubstr(*text ? "line 2" : "line 1")));
  }
}

TEST_F(PackTest, RefusesTablesThatLetNobodyIn) {
  // Two different mistakes: texts.json exists but holds an object where a list is expected, and
  // "itmes" is listed while the file is called items.json.
  writeTables(R"({"fileName": "texts", "tables": ["t_tip"]}, {"fileName": "itmes", "tables": ["t_item"]})");
  write("Data/GameData/json/texts.json", R"({"name": "t_tip", "datas": []})");
  write("Data/GameData/json/items.json", "[]");
  EXPECT_THAT(pack(), AllOf(HasSubstr("texts.json: it is no list of tables"),
                            HasSubstr("t_filelist.json: there is no itmes.json")));
}

// However many templates use what can't be read.
TEST_F(PackTest, NamesTheCauseOnce) {
  write("Figure/tree.figure", "<figure>\n<picture name='crown' sprite='UI/Shop/pear'/></figure>");
  write("audio/bell.wav", "ding");
  write("audio/hush.wav", "");
  // Two prefabs use the same three broken files, so a complaint for each use would make six.
  for (const char* name : {"One", "Other"})
    write(str("Prefab/", name, ".prefab"),
          "<object><Figure data='Figure/tree.figure'/><AudioSource clip='audio/bell.wav'/>"
          "<AudioSource clip='audio/hush.wav'/></object>");
  const std::string said = pack();
  EXPECT_THAT(said, HasSubstr("Figure/tree.figure:2: there is no sprite \"UI/Shop/pear\"\n"));
  EXPECT_THAT(said, HasSubstr("audio/bell.wav: this is no sound"));
  EXPECT_THAT(said, HasSubstr("audio/hush.wav: this is no sound"));
  // One line for each cause, and none for the prefabs that suffer from it.
  EXPECT_EQ(std::ranges::count(said, '\n'), 3) << said;

  // Now the atlas fails, and the prefab that takes its pictures from it must not be blamed.
  write("Art/UI/Shop.spriteatlas", "board = box\nbad = nothing\n");
  EXPECT_THAT(pack(),
              AllOf(HasSubstr("Shop.spriteatlas:2: bad: there is no drawn part and no picture named nothing"),
                    Not(HasSubstr("Shelf.prefab"))));
}

}  // namespace
