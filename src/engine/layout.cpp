#include "engine/layout.h"

#include <algorithm>
#include <unordered_set>

namespace {

std::unordered_set<AnyRef> known;  // those that wait

int depthOf(const Component& group) {
  int depth = 0;
  for (const SceneObject* object = &group.object(); object; object = object->parent()) ++depth;
  return depth;
}

}  // namespace

void Layouts::add(Component& group, void (*arrange)(Component&)) {
  if (known.insert(&group).second) waiting.push_back({group, arrange, 0});
}

// Inner groups first: their sizes decide the places in the outer ones.
void Layouts::arrange() {
  if (arranging) return;
  arranging = true;
  for (int rounds = 0; !waiting.empty() && rounds < 32; ++rounds) {
    std::vector<Group> now;
    now.swap(waiting);
    known.clear();
    std::erase_if(now, [](const Group& group) { return !group.component; });
    for (Group& group : now) group.depth = depthOf(*group.component);
    std::stable_sort(now.begin(), now.end(),
                     [](const Group& a, const Group& b) { return a.depth > b.depth; });
    for (const Group& group : now)
      if (group.component) guarded([&] { group.arrange(*group.component); });
  }
  waiting.clear();
  known.clear();
  arranging = false;
}
