// The minesweeper: each safe cell is a point.
#include <algorithm>
#include <nlohmann/json.hpp>

#include "minigames.h"

namespace {

// The client keeps a board's size and mines for all stages that it plays in a row.
constexpr int rows = 10, columns = 6, mines = 9, seconds = 180, mostAround = 6;

const bool filed = addMiniGame(
    4,
    {.rewards = {{50, {{2, 300}}}, {150, {{5003, 2}}}, {300, {{1, 5}}}, {500, {{8002, 2}}}, {800, {{1, 15}}}},
     // The client goes by their order.
     .data =
         [](int) {
           return nlohmann::ordered_json{
               {"row", rows}, {"col", columns}, {"mines", mines}, {"time", seconds}, {"around", mostAround}}
               .dump();
         },
     // Who has won tells how many cells are left: those with mines.
     .points =
         [](int, bool won, const std::string& result) {
           const int safe = rows * columns - mines;
           const auto told = nlohmann::json::parse(result, nullptr, false);
           const auto cells = told.is_object() ? told.find("openNum") : told.end();
           if (cells == told.end() || !cells->is_number_integer()) return 0;
           return won ? safe : int(std::clamp<int64_t>(cells->get<int64_t>(), 0, safe - 1));
         }});

}  // namespace
