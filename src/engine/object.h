#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"

class Scene;

// How an interface object lies in its parent. Anchors are fractions of the parent's rectangle; where both
// are the same the size is as given, else the object stretches with its parent.
struct Box {
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
  Vec2 pivot{0.5f, 0.5f};
  Vec2 at;     // of the pivot, from the anchors
  Vec2 extra;  // the size, beyond the distance of the anchors
  Vec2 size;   // as it comes out
};

enum class Keep { World, Local };  // what re-parenting keeps

// A thing in the scene: a place in a tree, a position, and components that say what it does.
class SceneObject final : public Target {
 public:
  std::string name;

  // --- Making and destroying ---
  // Made outside every scene without a parent. Call the components' created() by giving it a parent.
  static std::unique_ptr<SceneObject> make(std::string name);
  // A new empty child.
  SceneObject& addChild(std::string name);
  // Takes in an object that was made outside; fields are filled by now, so created() and shown() run.
  SceneObject& adopt(std::unique_ptr<SceneObject> child);
  ~SceneObject() override;
  void destroy();
  void destroyAfter(float seconds);
  void destroyChildren();

  // --- The tree ---
  SceneObject* parent() const { return parent_; }
  int childCount() const { return int(children_.size()); }
  SceneObject& child(int index) const { return *children_.at(index); }
  std::vector<Ref<SceneObject>> children() const;  // may be walked while children come and go
  int siblingIndex() const;
  void setSiblingIndex(int index);  // clamped
  void toFront() { setSiblingIndex(INT32_MAX); }
  void toBack() { setSiblingIndex(0); }
  void setParent(SceneObject& parent, Keep keep = Keep::World);
  bool isInside(const SceneObject& ancestor) const;  // an object is inside itself
  SceneObject& root();

  uint32_t number() const { return number_; }
  const std::string& tag() const { return tag_; }
  void setTag(std::string tag);
  const std::string& layer() const;  // "default" until set
  int layerIndex() const { return layer_; }
  void setLayer(const std::string& layer, bool recursively = false);

  bool active() const { return active_; }          // its own switch
  bool activeInScene() const { return inScene_; }  // all switches up to the scene
  void setActive(bool on);

  // --- Finding; none when there is none ---
  Found<SceneObject> find(std::string_view path) const;      // "board/title"; names may hold all but "/"
  Found<SceneObject> findDeep(std::string_view name) const;  // the first descendant, in tree order

  // --- Components ---
  template <class T>
  T& add() {
    return static_cast<T&>(add(makeComponent<T>()));
  }
  Component* addComponent(
      std::string_view type);  // by the name of its class; none and a log entry for an unknown one
  template <class T>
  Found<T> get() const;  // the first of that kind
  Component* getComponent(std::string_view type) const;
  template <class T>
  T& need() {
    T* found = get<T>();
    return found ? *found : add<T>();
  }
  template <class T>
  std::vector<T*> inChildren(bool hiddenToo = false) const;  // this object's own included
  template <class T>
  Found<T> inParents() const;  // this object's own included
  const std::vector<std::unique_ptr<Component>>& components() const { return components_; }
  bool has(unsigned handles) const { return handles_ & handles; }  // some component takes these calls
  void childrenChanged();  // tells the components that arrange or fit what is in the object

  // --- Place ---
  Vec3 position() const;  // in the parent
  void setPosition(Vec3 position);
  Vec3 worldPosition() const;
  void setWorldPosition(Vec3 position);
  Vec3 rotation() const { return rotation_; }  // degrees about the three axes
  void setRotation(Vec3 degrees);
  void turn(float degrees) { setRotation({0, 0, degrees}); }  // about the view axis
  float worldTurn() const;
  Vec3 scale() const { return scale_; }
  void setScale(Vec3 scale);
  void setScale(float scale) { setScale({scale, scale, scale}); }
  const Affine& toWorld() const;
  float worldDepth() const;
  Vec2 fromWorld(Vec2 place) const { return toWorld().inverse()(place); }

  // --- Interface objects: those with a box ---
  const Box* box() const { return box_.get(); }
  Box& needBox();  // after a change to it, call reshape()
  void reshape();
  Vec2 size() const;  // zero without a box
  void setSize(Vec2 size);
  Vec2 anchored() const;  // of the pivot, from the anchors
  void setAnchored(Vec2 at);
  void setAnchors(Vec2 min, Vec2 max);
  void setPivot(Vec2 pivot);  // the picture stays where it is
  Rect rect() const;          // around the own origin
  Rect worldRect() const;     // its bounds in the world

  static void members(Class&);

 private:
  friend class Component;
  friend class Scene;
  friend class Copier;

  explicit SceneObject(std::string name);
  Component& add(std::unique_ptr<Component> component);
  std::vector<Ref<Component>> listComponents() const;
  std::unique_ptr<SceneObject> takeOut();
  void setLayer(int layer, bool recursively);

  void refresh();  // the object's switch or its parent has changed
  void mark(bool inScene);
  void create();
  void show();
  void hide();
  void markDestroying();
  void end();
  void expireAll();

  void moved();  // the world position is to be worked out anew
  Affine toParent() const;
  void reanchor();
  Rect ownRect() const;
  void reshapeChildren();

  SceneObject* parent_ = nullptr;
  std::vector<std::unique_ptr<SceneObject>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  std::unique_ptr<Box> box_;
  Vec3 position_, rotation_, scale_{1, 1, 1};
  mutable Affine world_;
  mutable float depth_ = 0;
  mutable bool worldKnown_ = false;
  bool active_ = true;
  bool inScene_ = false;  // active, and so are all above it, up to a scene's root
  bool sceneRoot_ = false;
  bool destroying_ = false;
  uint8_t layer_ = 0;
  unsigned handles_ = 0;  // what its components take
  uint32_t number_;
  mutable uint32_t sibling_ = 0;  // the index among the siblings, when last asked for
  std::string tag_;
};

// Every new object that is modelled on another, a template or one in use, is made here. It takes the widgets'
// present values and the listed members; references into the copied object point into the copy.
// Handlers added by code, tweens and routines are not copied. Without a parent it goes to the current scene.
SceneObject& copy(const SceneObject& object, SceneObject* parent = nullptr);
// The same, kept outside every scene.
std::unique_ptr<SceneObject> copyOutside(const SceneObject& object);
template <class T>
T& copy(const T& component, SceneObject* parent = nullptr) {
  return *copy(component.object(), parent).template get<T>();
}

// Object layers by number, for cameras and ray casts.
int layerNumber(const std::string& name);

template <class T>
Found<T> SceneObject::get() const {
  const Class& wanted = Class::of<T>();
  for (const auto& component : components_)
    if (component->type().is(wanted)) return Found(static_cast<T*>(component.get()));
  return Found<T>(nullptr);
}

template <class T>
std::vector<T*> SceneObject::inChildren(bool hiddenToo) const {
  std::vector<T*> found;
  const Class& wanted = Class::of<T>();
  auto walk = [&](auto& self, const SceneObject& object) -> void {
    if (!hiddenToo && !object.active()) return;
    for (const auto& component : object.components_)
      if (component->type().is(wanted)) found.push_back(static_cast<T*>(component.get()));
    for (const auto& child : object.children_) self(self, *child);
  };
  walk(walk, *this);
  return found;
}

template <class T>
Found<T> SceneObject::inParents() const {
  for (const SceneObject* object = this; object; object = object->parent_)
    if (const Found<T> found = object->get<T>()) return found;
  return Found<T>(nullptr);
}

template <class T>
Found<T> Component::get() const {
  return object().get<T>();
}
