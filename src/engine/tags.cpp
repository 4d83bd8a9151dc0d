// Who bears which tag. A town holds many thousands of objects, too many to ask each of them.
#include <algorithm>
#include <unordered_map>

#include "engine/scene.h"
#include "engine/treeOrder.h"

namespace {

using Objects = std::vector<Ref<SceneObject>>;

Objects& bearersOf(const std::string& tag) {
  static std::unordered_map<std::string, Objects> all;
  return all[tag];
}

}  // namespace

void SceneObject::setTag(std::string tag) {
  if (tag == tag_) return;
  if (!tag_.empty()) std::erase(bearersOf(tag_), Ref(this));
  tag_ = std::move(tag);
  if (tag_.empty()) return;
  Objects& all = bearersOf(tag_);
  if (all.size() == all.capacity()) std::erase_if(all, [](auto& one) { return !one; });  // they have gone
  all.push_back(this);
}

std::vector<Ref<SceneObject>> Scene::withTag(const std::string& tag) {
  Objects found;
  for (const Ref<SceneObject>& one : bearersOf(tag))
    if (one && one->activeInScene()) found.push_back(one);
  std::ranges::sort(found, [](const auto& a, const auto& b) { return comesBefore(*a, *b); });
  return found;
}
