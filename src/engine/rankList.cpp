#include "engine/rankList.h"

namespace {

constexpr uint64_t gap = 1 << 20;

}  // namespace

void RankList::insert(uint32_t item, uint32_t behind) {
  if (item >= links.size()) links.resize(item + 1);
  const uint32_t after = links[behind].after;
  auto room = [&] { return after ? links[after].number - links[behind].number : 2 * gap; };
  if (room() < 2) spread();
  links[item] = {links[behind].number + room() / 2, behind, after};
  links[behind].after = links[after].before = item;
}

void RankList::remove(uint32_t item) {
  const Link& link = links[item];
  links[link.before].after = link.after;
  links[link.after].before = link.before;
}

// Makes room between all of them; their order stays.
void RankList::spread() {
  uint64_t number = 0;
  for (uint32_t item = links[0].after; item; item = links[item].after) links[item].number = number += gap;
}
