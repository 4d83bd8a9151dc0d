#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// A town as a designer has drawn it in a text file (*.town): first what each letter means, then the map, one
// letter for each cell. Turned an eighth clockwise it lies as the player sees it.
//
//   . = grass
//   = = grass road=11
//   H = grass building=402 locked
struct TownDrawing {
  struct Cell {
    int x = 0, y = 0;
    int ground = 0;                     // a TerrainTileType
    std::map<std::string, int> things;  // what else the letter means; a word without a number is 1
    int thing(const std::string& name) const {
      const auto found = things.find(name);
      return found == things.end() ? 0 : found->second;
    }
  };
  int width = 0, height = 0;
  std::vector<Cell> cells;  // x by x; without those whose letter means "same"

  // The number of what stands there. It stays the same when something else is drawn elsewhere.
  int numberOf(const Cell& cell) const { return 100 + cell.x * height + cell.y; }

  // Throws, with the line, for a letter or a word without a meaning.
  static TownDrawing read(std::string_view text);
};
