#include "engine/layout.h"

#include <algorithm>

void Layouts::add(Component& group, void (*arrange)(Component&)) {
  const bool known =
      std::any_of(waiting.begin(), waiting.end(), [&](const Group& one) { return one.component == &group; });
  if (!known) waiting.push_back({group, arrange});
}

// Inner groups first: their sizes decide the places in the outer ones.
void Layouts::arrange() {
  if (arranging) return;
  arranging = true;
  for (int rounds = 0; !waiting.empty() && rounds < 32; ++rounds) {
    std::vector<Group> now;
    now.swap(waiting);
    auto depth = [](const Group& group) {
      int deep = 0;
      for (const SceneObject* o = group.component ? &group.component->object() : nullptr; o; o = o->parent())
        ++deep;
      return deep;
    };
    std::stable_sort(now.begin(), now.end(),
                     [&](const Group& a, const Group& b) { return depth(a) > depth(b); });
    for (const Group& group : now)
      if (group.component) guarded([&] { group.arrange(*group.component); });
  }
  waiting.clear();
  arranging = false;
}
