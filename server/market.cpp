// The farm market: what its counters sell, and for how much.
#include "market.h"

#include "tables.h"

namespace {

struct Market {
  std::map<int, Counter> counters;

  Market() {
    constexpr int sells = 2;  // container_group_type
    for (const auto& row : Tables::rows("t_market_container"))
      if (row.value("initial", 0) && row.value("container_group_type", 0) == sells) counters[row["id"]];
  }
};

}  // namespace

std::map<int, Counter>& countersOf(Player& player, Reply&) {
  return player.of<Market>().counters;
}
