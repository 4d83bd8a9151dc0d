/*
 * Turns the text of a drawing into cells in two passes. The first reads line by line: legend lines
 * fill a table from letter to cell, and the first line that is neither blank, legend nor "# "
 * remark begins the map, after which legend and remarks are no longer recognised. The second walks
 * the stored rows column by column and copies each letter's cell with its place filled in.
 */
#include "map/townDrawing.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace {

// Lies outside the ground numbers, so that read() can leave such cells out.
constexpr int same = -1;
const std::map<std::string, int> grounds{{"same", same}, {"none", 0},  {"sand", 1}, {"dirt", 2},
                                         {"grass", 3},   {"water", 4}, {"snow", 5}};

TownDrawing::Cell meaningOf(const std::string& words) {
  TownDrawing::Cell cell;
  std::istringstream in(words);
  std::string ground, word;
  in >> ground;
  if (!grounds.contains(ground)) throw std::invalid_argument("\"" + ground + "\" is no kind of ground");
  cell.ground = grounds.at(ground);
  while (in >> word) {
    const size_t sign = word.find('=');
    // "road=11" gives 11 and plain "locked" gives 1. A value that is no number makes stoi throw,
    // and read() adds the line number to that.
    cell.things[word.substr(0, sign)] = sign == word.npos ? 1 : std::stoi(word.substr(sign + 1));
  }
  return cell;
}

}  // namespace

TownDrawing TownDrawing::read(std::string_view text) {
  std::map<char, Cell> letters;
  std::vector<std::string> rows;
  std::istringstream lines{std::string(text)};
  int number = 0;
  for (std::string line; std::getline(lines, line);) try {
      ++number;
      if (line.empty() || (rows.empty() && line.starts_with("# "))) continue;
      // Only the first character is the letter, so "= = grass road=11" gives a meaning to '='
      // itself.
      if (rows.empty() && line.substr(1, 3) == " = ") {
        letters[line[0]] = meaningOf(line.substr(4));
        continue;
      }
      for (char letter : line)
        if (!letters.contains(letter))
          throw std::invalid_argument(std::string("nothing says what ") + letter + " means");
      rows.push_back(line);
    } catch (const std::exception& problem) {
      throw std::invalid_argument(std::to_string(number) + ": " + problem.what());
    }

  TownDrawing town;
  town.height = int(rows.size());
  for (const std::string& row : rows) town.width = std::max(town.width, int(row.size()));
  for (int x = 0; x < town.width; ++x)
    for (int y = 0; y < town.height; ++y) {
      // The last row drawn has y 0: with three rows, y 0 reads rows[2] and y 2 reads rows[0].
      const std::string& row = rows[size_t(town.height - 1 - y)];
      // Rows may differ in length; what a short one lacks is left out, as with "same".
      if (size_t(x) >= row.size()) continue;
      Cell cell = letters.at(row[size_t(x)]);
      if (cell.ground == same) continue;
      cell.x = x;
      cell.y = y;
      town.cells.push_back(std::move(cell));
    }
  return town;
}
