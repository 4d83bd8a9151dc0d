// The cauldron game: a finished stage is worth what it takes to fill the guests.
#include <algorithm>

#include "minigames.h"
#include "tables.h"

namespace {

// Two dishes and a side one: no stage asks for more than three times the most filling row.
int mostOf(int stage) {
  int most = 0;
  for (const auto& row : Tables::rows("t_smallgame_northeast_cauldron"))
    most = std::max(most, row.value("f_satiety", 0) + stage * int(row.value("f_satiety_coefficient", 0.0)));
  return 3 * most;
}

const bool filed = addMiniGame(
    3, {.rewards =
            {{100, {{2, 300}}}, {300, {{5001, 2}}}, {600, {{1, 5}}}, {1000, {{8002, 2}}}, {1600, {{1, 15}}}},
        .points = [](int stage, bool won, const std::string& result) {
          const auto told = nlohmann::json::parse(result, nullptr, false);
          if (!won || !told.is_array() || told.size() != 1 || !told[0].is_object()) return 0;
          const auto count = told[0].find("itemNum");
          if (count == told[0].end() || !count->is_number_integer()) return 0;
          return int(std::clamp<int64_t>(count->get<int64_t>(), 0, mostOf(stage)));
        }});

}  // namespace
