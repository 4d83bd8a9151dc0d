// Pictures in memory: files, shapes and the looks made from them.
#include <gmock/gmock.h>

#include "engine/sprite.h"
#include "engine/texture.h"

namespace {

// One letter a pixel: "#" is visible, "." is not.
Sprite drawn(const std::vector<std::string>& rows) {
  std::vector<uint32_t> pixels;
  for (const std::string& row : rows)
    for (char c : row) pixels.push_back(c == '#' ? ~0u : 0);
  return Sprite(Texture::fromPixels(int(rows[0].size()), int(rows.size()), pixels.data()));
}

TEST(EnginePicture, SurvivesItsFile) {
  const std::vector<uint8_t> rgba{255, 0, 0, 255, 0, 255, 0, 128, 10, 20, 30, 255, 0, 0, 0, 0};
  const auto picture = Texture::fromPixels(2, 2, rgba.data());
  const auto read = Texture::fromPng(picture->png());
  ASSERT_TRUE(read);
  EXPECT_EQ(read->rgba(), rgba);
  EXPECT_FALSE(Texture::fromPng("no picture"));
  EXPECT_FALSE(Texture::fromPng(""));
}

// The rest of a download that broke off.
TEST(EnginePicture, RefusesHalfAFile) {
  const std::string png = Texture::blank(8, 8)->png();
  for (size_t length = 0; length < png.size(); ++length)
    EXPECT_THROW(Pixels::fromPng(png.substr(0, length)), std::invalid_argument) << length;
}

// Their heads promise more than a screen shows, or they are of a kind that nobody needs.
TEST(EnginePicture, RefusesWhatWouldTakeAllTheMemory) {
  std::string png = Texture::blank(8, 8)->png();
  png.replace(16, 8, std::string("\0\0\x10\1\0\0\0\1", 8));  // 4097 x 1
  const std::string jpeg("\xFF\xD8\xFF\xE0\0\4ab\xFF\xC0\0\x11\x08\xFF\xFF\xFF\xFF\3", 19);
  const std::string bitmap("BM\x3A\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\1\0\0\0\1\0\0\0\1\0\x18", 30);
  for (const auto& [bytes, why] : {std::pair(png, "it is too large"),
                                   {jpeg, "it is too large"},
                                   {bitmap + std::string(28, '\0'), "it is neither PNG nor JPEG"}})
    try {
      Pixels::fromPng(bytes);
      FAIL() << why;
    } catch (const std::invalid_argument& problem) {
      EXPECT_STREQ(problem.what(), why);
    }
}

TEST(EnginePicture, AChangeReachesTheSmallerLevelsAndTheOtherLooks) {
  const auto picture = Texture::blank(64, 64);
  EXPECT_EQ(picture->pixels(1).at(8, 8), 0u);
  const std::vector<uint32_t> green(16 * 16, 0xff00ff00u);
  picture->write({16, 16, 16, 16}, green.data());
  EXPECT_EQ(picture->pixels(1).at(8, 8), 0xff00ff00u);
  EXPECT_EQ(picture->pixels(1).at(7, 8), 0u);
  EXPECT_EQ(picture->pixels(2).at(7, 7), 0xff00ff00u);
}

TEST(EnginePicture, HasAnOutlineAroundWhatIsVisible) {
  std::vector<std::string> rows(40, std::string(40, '.'));
  for (int y = 10; y < 30; ++y)
    for (int x = 5; x < (y < 20 ? 15 : 35); ++x) rows[y][x] = '#';
  const Sprite corner = drawn(rows);  // an L
  EXPECT_THAT(outlineOf(*corner),
              testing::UnorderedElementsAre(Vec2{-5, 10}, Vec2{-5, 0}, Vec2{15, 0}, Vec2{15, -10},
                                            Vec2{-15, -10}, Vec2{-15, 10}));
  EXPECT_TRUE(visibleAt(*corner, {10, -5}));
  EXPECT_FALSE(visibleAt(*corner, {10, 5}));
  EXPECT_FALSE(visibleAt(*corner, {500, 5}));
  EXPECT_TRUE(outlineOf(*drawn({"...", "..."})).empty());
}

}  // namespace
