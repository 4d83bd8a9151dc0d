// The grab game: a play takes a ticket, and its score counts when the stage is won.
#include <algorithm>
#include <cstdlib>

#include "minigames.h"

namespace {

constexpr int ticket = 112, mostOfAStage = 3000;

const bool filed = addMiniGame(
    6,
    {.fee = {{ticket, 1}},
     .stages = 6,
     .rewards =
         {{500, {{2, 500}}}, {1000, {{5001, 3}}}, {2000, {{1, 10}}}, {3500, {{8003, 2}}}, {5000, {{1, 30}}}},
     .points = [](int, bool won, const std::string& result) {
       return won ? int(std::clamp(std::strtol(result.c_str(), nullptr, 10), 0L, long(mostOfAStage))) : 0;
     }});

}  // namespace
