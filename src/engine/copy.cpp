/*
 * Duplicates an object with all that lies below it, either for the caller to keep or to be adopted
 * by a parent. build() makes the tree and records which copy stands for which original; fill()
 * then copies the listed members with that record at hand. A Copier serves for one run, since its
 * record is never emptied.
 */
#include "engine/object.h"
#include "engine/scene.h"

// Makes the copies of a whole tree first, then fills them, so that references find their counterparts.
class Copier {
 public:
  std::unique_ptr<SceneObject> run(const SceneObject& from) {
    auto made = build(from);
    for (const auto& [old, fresh] : components) fill(*old, *fresh);
    return made;
  }

 private:
  std::unique_ptr<SceneObject> build(const SceneObject& from) {
    auto to = SceneObject::make(from.name);
    copying.copies[&from] = to.get();
    to->setTag(from.tag_);
    to->layer_ = from.layer_;
    to->active_ = from.active_;
    to->position_ = from.position_;
    to->rotation_ = from.rotation_;
    to->scale_ = from.scale_;
    if (from.box_) to->box_ = std::make_unique<Box>(*from.box_);
    for (const auto& component : from.components_) {
      // Components whose class can't make new ones are left out of the copy.
      if (!component->type().make) continue;
      Component& copy = to->add(component->type().make());
      copying.copies[component.get()] = &copy;
      components.emplace_back(component.get(), &copy);
    }
    to->children_.reserve(from.children_.size());
    for (const auto& child : from.children_) {
      if (child->destroying_) continue;
      auto copy = build(*child);
      copy->parent_ = to.get();
      // Counted in the copy, not taken from the original: if the second of three children is being
      // destroyed, the other two get 0 and 1.
      copy->sibling_ = uint32_t(to->children_.size());
      to->children_.push_back(std::move(copy));
    }
    return to;
  }

  void fill(const Component& from, Component& to) {
    to.setEnabled(from.enabled());
    for (const Member* member : from.type().fields())
      member->type->copy(member->field(&to), member->field(const_cast<Component*>(&from)), copying);
    // Comes once this component's members are in place; components later in the list are not
    // filled yet.
    to.copied(from);
  }

  Copying copying;
  std::vector<std::pair<const Component*, Component*>> components;
};

std::unique_ptr<SceneObject> copyOutside(const SceneObject& object) {
  return Copier().run(object);
}

SceneObject& copy(const SceneObject& object, SceneObject* parent) {
  return (parent ? *parent : Scene::root()).adopt(Copier().run(object));
}
