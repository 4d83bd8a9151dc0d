#pragma once

#include <cstdint>
#include <vector>

// Items that stand one behind the other, each with a number that grows along the list, so that any two
// compare at once. Items are small numbers from 1 on; 0 stands before the first.
class RankList {
 public:
  void insert(uint32_t item, uint32_t behind);
  void remove(uint32_t item);
  uint64_t number(uint32_t item) const { return links[item].number; }

 private:
  struct Link {
    uint64_t number = 0;
    uint32_t before = 0, after = 0;
  };
  void spread();

  std::vector<Link> links{1};
};
