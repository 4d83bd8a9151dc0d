// The files of the designed town.
#include <gmock/gmock.h>

#include "map/layerFile.h"
#include "map/nrbf.h"
#include "map/townDrawing.h"

using testing::ElementsAre;

namespace {

std::string number(int value) {
  std::string bytes;
  for (int shift = 0; shift < 32; shift += 8) bytes += char(value >> shift);
  return bytes;
}
std::string text(const std::string& value) {
  return char(value.size()) + value;
}
std::string byte(int value) {
  return {char(value)};
}

const std::string list = "System.Collections.Generic.List`1[[MapRoadInfo+MapRoad, Designer]]";

// Written by hand: two roads, in a list with room for four.
const std::vector<std::string> roads{
    byte(0) + number(1) + number(-1) + number(1) + number(0),
    byte(12) + number(2) + text("Designer, Version=0.0.0.0"),
    // The holder, whose list comes later.
    byte(5) + number(1) + text("MapRoadInfo") + number(1) + text("mapRoads") + byte(3) + text(list) +
        number(2),
    byte(9) + number(3),
    // The list: elements, count, version.
    byte(4) + number(3) + text(list) + number(3) + text("_items") + text("_size") + text("_version"),
    byte(4) + byte(0) + byte(0) + text("MapRoadInfo+MapRoad[]") + number(2) + byte(8) + byte(8),
    byte(9) + number(4) + number(2) + number(7),
    // Its elements: two references and a run of two nulls.
    byte(7) + number(4) + byte(0) + number(1) + number(4) + byte(4) + text("MapRoadInfo+MapRoad") + number(2),
    byte(9) + number(5) + byte(9) + number(6) + byte(13) + byte(2),
    // The first road brings the class, the second names it.
    byte(5) + number(5) + text("MapRoadInfo+MapRoad") + number(3) + text("x") + text("y") + text("drawType"),
    byte(0) + byte(0) + byte(0) + byte(8) + byte(8) + byte(8) + number(2) + number(3) + number(4) +
        number(11),
    byte(1) + number(6) + number(5) + number(98) + number(0) + number(12),
    byte(11),
};

std::string joined(std::vector<std::string> pieces) {
  std::string all;
  for (const std::string& piece : pieces) all += piece;
  return all;
}
// The same with one piece replaced.
std::string changed(size_t at, const std::string& piece) {
  auto pieces = roads;
  pieces[at] = piece;
  return joined(pieces);
}

MATCHER_P3(Road, x, y, type, "") {
  return arg.x == x && arg.y == y && arg.drawType == type;
}

}  // namespace

TEST(MapLayers, ReadsWhatTheDesignersToolWrites) {
  EXPECT_THAT(decodeLayer<MapRoadInfo>(joined(roads)).mapRoads, ElementsAre(Road(3, 4, 11), Road(98, 0, 12)));
}

TEST(MapLayers, KeepsEveryMemberInOrder) {
  const MapBuildingInfo town{{{1, 2, 301, true, 70000, 4, 5}, {98, 97, 2301, false, -6, 0, 0}}};
  const auto back = decodeLayer<MapBuildingInfo>(encodeLayer(town)).mapBuildings;
  ASSERT_EQ(back.size(), 2u);
  const auto& [x, y, type, locked, id, look, level] = back[0];
  EXPECT_THAT((std::vector{x, y, type, int(locked), id, look, level}),
              ElementsAre(1, 2, 301, 1, 70000, 4, 5));
  EXPECT_EQ(back[1].id, -6);
  EXPECT_EQ(encodeLayer(town).substr(17, 5), byte(12) + number(6)) << "the library, behind all objects";
  EXPECT_TRUE(decodeLayer<MapRoadInfo>(encodeLayer(MapRoadInfo{})).mapRoads.empty());
}

TEST(MapLayers, RefusesWhatMakesNoSense) {
  const std::pair<const char*, std::string> broken[] = {
      {"no file at all", ""},
      {"another layer", encodeLayer(MapPavementInfo{{{1, 2, 21}}})},
      {"more entries than elements", changed(6, byte(9) + number(4) + number(5) + number(0))},
      {"an entry that is null", changed(6, byte(9) + number(4) + number(3) + number(0))},
      {"a count below zero", changed(6, byte(9) + number(4) + number(-1) + number(0))},
      {"a reference to nowhere", changed(3, byte(9) + number(44))},
      {"a road of an unknown class", changed(11, byte(1) + number(6) + number(9) + number(0) + number(0))},
      {"two objects with one number",
       changed(11, byte(1) + number(5) + number(5) + number(1) + number(1) + number(1))},
      {"nulls without end", changed(8, byte(14) + number(2'000'000'000))},
      {"elements without end", changed(7, byte(16) + number(4) + number(2'000'000'000))},
  };
  for (const auto& [what, bytes] : broken)
    EXPECT_THROW(decodeLayer<MapRoadInfo>(bytes), std::exception) << what;
}

// Whatever a byte is changed to, and wherever the file breaks off, nothing worse happens than an exception.
TEST(MapLayers, SurvivesDamage) {
  const std::string whole = joined(roads);
  for (size_t at = 0; at < whole.size(); ++at) {
    EXPECT_THROW(decodeLayer<MapRoadInfo>(whole.substr(0, at)), std::exception) << at;
    for (int value : {0, 1, 2, 5, 7, 9, 13, 16, 127, 255}) {
      std::string damaged = whole;
      damaged[at] = char(value);
      try {
        EXPECT_LE(decodeLayer<MapRoadInfo>(damaged).mapRoads.size(), 4u);
      } catch (const std::exception&) {
      }
    }
  }
}

TEST(MapLayers, ComeFromADrawing) {
  const TownDrawing town = TownDrawing::read(
      "# a very small town\n~ = water\n. = grass\nH = grass building=301 locked\n\n"
      "~~.\n"
      "H.~\n");
  ASSERT_EQ(town.cells.size(), 6u);
  const TownDrawing::Cell& house = town.cells[0];
  EXPECT_THAT((std::vector{house.x, house.y, house.ground, house.thing("building"), house.thing("locked")}),
              ElementsAre(0, 0, 3, 301, 1));
  EXPECT_EQ(town.cells[1].ground, 4);  // x by x, from the bottom
  EXPECT_THROW(TownDrawing::read(". = grass\n\n.?."), std::invalid_argument);
  EXPECT_THROW(TownDrawing::read(". = cheese\n"), std::invalid_argument);
}
