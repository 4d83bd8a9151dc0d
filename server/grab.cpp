// The grab game: a play takes a ticket, and its score counts when the stage is won.
#include <algorithm>
#include <cstdlib>

#include "minigames.h"

namespace {

constexpr int ticket = 112, mostOfAStage = 20'000;

const bool filed = addMiniGame(
    6,
    {.fee = {{ticket, 1}},
     .stages = 3,
     .rewards =
         {{500, {{2, 500}}}, {1500, {{5001, 3}}}, {3000, {{1, 10}}}, {6000, {{8003, 2}}}, {10000, {{1, 30}}}},
     .points = [](int, bool won, const std::string& result) {
       return won ? int(std::clamp(std::strtol(result.c_str(), nullptr, 10), 0L, long(mostOfAStage))) : 0;
     }});

}  // namespace
