/*
 * Keeps the tree of objects and takes their components through created(), show(), hide() and
 * destroyed(). An object owns its children and components, and inScene_ says whether it hangs in a
 * scene with no switch off above it. When a switch or a parent changes, refresh() first marks the
 * branch and then calls the components. Those calls may change the tree, so the loops that make
 * them walk copied lists of references and test each one before use.
 */
#include "engine/object.h"

#include <numbers>

#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/stage.h"

namespace {

uint32_t lastNumber = 0;

// Made at the first call, so it is ready whenever it is asked for. "default" comes first and so
// has number 0, which a new object's layer_ starts with.
std::vector<std::string>& layers() {
  static std::vector<std::string> names{"default"};
  return names;
}

}  // namespace

// Gives a new name the next number. Numbers run from 0 to 63; a 65th name throws.
int layerNumber(const std::string& name) {
  auto& names = layers();
  for (size_t i = 0; i < names.size(); ++i)
    if (names[i] == name) return int(i);
  if (names.size() == 64) throw std::length_error("more than 64 layers");
  names.push_back(name);
  return int(names.size()) - 1;
}

SceneObject::SceneObject(std::string name) : name(std::move(name)), number_(++lastNumber) {}
SceneObject::~SceneObject() = default;

std::unique_ptr<SceneObject> SceneObject::make(std::string name) {
  return std::unique_ptr<SceneObject>(new SceneObject(std::move(name)));
}

SceneObject& SceneObject::addChild(std::string name) {
  auto child = make(std::move(name));
  // The child takes over the layer, and below an interface object it becomes one as well.
  child->layer_ = layer_;
  if (box_) child->box_ = std::make_unique<Box>();
  return adopt(std::move(child));
}

SceneObject& SceneObject::adopt(std::unique_ptr<SceneObject> made) {
  SceneObject& child = *made;
  child.parent_ = this;
  // The index it gets by being put last; later changes among the siblings may outdate it, which
  // siblingIndex() makes good.
  child.sibling_ = uint32_t(children_.size());
  children_.push_back(std::move(made));
  // Place and size are settled before any component is called, so created() can already ask for
  // them.
  child.reshape();
  child.moved();
  if (child.active_)
    child.refresh();
  else if (root().sceneRoot_)
    child.create();
  childrenChanged();
  return child;
}

// --- Coming and going ---

void SceneObject::setActive(bool on) {
  if (active_ == on) return;
  active_ = on;
  refresh();
  if (parent_) parent_->childrenChanged();
}

void SceneObject::refresh() {
  const bool now = active_ && (sceneRoot_ || (parent_ && parent_->inScene_)) && !destroying_;
  // Without a change nothing is called, so an object moved between two parents in the scene is
  // neither hidden nor shown again.
  if (now == inScene_) return;
  // The whole branch is marked before the first call, so components see the new state of the
  // others as well. After that, created() runs through the branch before the first show().
  mark(now);
  if (!now) return hide();
  create();
  show();
}

// Stops at a child that is switched off: its own inScene_ is false already and stays so.
void SceneObject::mark(bool inScene) {
  inScene_ = inScene;
  for (const auto& child : children_)
    if (child->active_) child->mark(inScene);
}

// Runs created() where it has not run yet, parents first; what is switched off below waits.
void SceneObject::create() {
  for (const Ref<Component>& ref : listComponents())
    if (Component* component = ref.get(); component && !component->created_) {
      // Set before the call, so that created() can't run twice if it leads back here.
      component->created_ = true;
      if (component->type().handles & hCreated) guarded([&] { component->created(); });
    }
  for (const Ref<SceneObject>& child : children())
    if (child && child->active_) child->create();
}

// The mark is tested anew for each component, because the one before may have switched the object
// off.
void SceneObject::show() {
  for (const Ref<Component>& ref : listComponents())
    if (ref && inScene_) ref->show();
  for (const Ref<SceneObject>& child : children())
    if (child && child->inScene_) child->show();
}

void SceneObject::hide() {
  for (const Ref<Component>& ref : listComponents()) {
    if (ref && !inScene_) ref->hide();
    // Tested again, since hide() may have removed the component or brought the object back; then
    // its routines go on.
    if (ref && !inScene_ && ref->hasRoutines_) Routines::end(*ref);
  }
  for (const Ref<SceneObject>& child : children())
    if (child && !child->inScene_) child->hide();
}

// The order matters. The marks come first, so a second destroy() from a component returns at once
// and refresh() can't bring the object back. Components are then hidden and get destroyed(), and
// after that the references expire. Without a parent there is nothing to take out, and the object
// stays with its owner.
void SceneObject::destroy() {
  if (destroying_ || sceneRoot_) return;
  const Ref<SceneObject> self(this);
  markDestroying();
  if (inScene_) mark(false);
  hide();  // also what an ancestor that is just being hidden has not come to yet
  end();
  expireAll();
  SceneObject* parent = parent_;
  if (!parent) return;
  Loop::bury(takeOut());
  parent->childrenChanged();
}

void SceneObject::markDestroying() {
  destroying_ = true;
  for (const auto& child : children_) child->markDestroying();
}

void SceneObject::end() {
  for (const Ref<Component>& ref : listComponents())
    if (Component* component = ref.get(); component && component->created_) {
      // Cleared first, so destroyed() runs once, and not at all for a component whose created()
      // never ran.
      component->created_ = false;
      if (component->type().handles & hDestroyed) guarded([&] { component->destroyed(); });
    }
  for (const Ref<SceneObject>& child : children())
    if (child) child->end();
}

void SceneObject::expireAll() {
  for (const auto& component : components_) component->expire();
  for (const auto& child : children_) child->expireAll();
  expire();
}

void SceneObject::destroyChildren() {
  for (const Ref<SceneObject>& child : children())
    if (child) child->destroy();
}

// Needs a parent, and leaves parent_ as it was; the caller sets it where the object lives on.
std::unique_ptr<SceneObject> SceneObject::takeOut() {
  auto& siblings = parent_->children_;
  auto own =
      std::find_if(siblings.begin(), siblings.end(), [this](const auto& one) { return one.get() == this; });
  // Moved out before the erase, which would otherwise delete the object.
  auto taken = std::move(*own);
  siblings.erase(own);
  return taken;
}

// --- The tree ---

std::vector<Ref<SceneObject>> SceneObject::children() const {
  std::vector<Ref<SceneObject>> all;
  all.reserve(children_.size());
  // Children that are being destroyed are left out, unless this object is going as well: hide()
  // and end() must still reach them then.
  for (const auto& child : children_)
    if (!child->destroying_ || destroying_) all.push_back(child.get());
  return all;
}

std::vector<Ref<Component>> SceneObject::listComponents() const {
  std::vector<Ref<Component>> all;
  all.reserve(components_.size());
  for (const auto& component : components_) all.push_back(component.get());
  return all;
}

// Starts at the last known index and goes down, from 0 round to the end. If two siblings before
// number 5 have left, it looks at 5, 4 and 3.
int SceneObject::siblingIndex() const {
  if (!parent_) return 0;
  const auto& siblings = parent_->children_;
  const uint32_t count = uint32_t(siblings.size());
  uint32_t index = std::min(sibling_, count - 1);  // mostly still there, or a little before
  for (uint32_t i = 0; i < count && siblings[index].get() != this; ++i) index = (index ? index : count) - 1;
  return int(sibling_ = index);
}

void SceneObject::setSiblingIndex(int index) {
  if (!parent_) return;
  auto& siblings = parent_->children_;
  const int from = siblingIndex();
  const int to = std::clamp(index, 0, int(siblings.size()) - 1);
  if (from == to) return;
  // Rotating keeps the order of the others: in A B C D, moving B from 1 to 3 gives A C D B, and
  // moving D from 3 to 1 gives A D B C.
  const auto first = siblings.begin();
  if (from < to)
    std::rotate(first + from, first + from + 1, first + to + 1);
  else
    std::rotate(first + to, first + from, first + from + 1);
  Stage::replanted(*this);
  parent_->childrenChanged();
}

void SceneObject::setParent(SceneObject& parent, Keep keep) {
  if (&parent == parent_ || sceneRoot_ || !parent_) return;
  if (parent.isInside(*this)) throw std::logic_error("an object can't be put into itself");
  if (!inScene_) hide();  // an ancestor that is just being hidden may not have come to it yet
  // Taken while the old parent still counts; after the move it would come out differently.
  const Affine world = toWorld();
  SceneObject& old = *parent_;
  parent.children_.push_back(takeOut());
  parent_ = &parent;
  if (keep == Keep::World) {
    // The place in the new parent that gives the same place in the world, taken apart below into
    // turn, scale and position.
    const Affine local = parent.toWorld().inverse() * world;
    rotation_ = {0, 0, std::atan2(local.b, local.a) * 180 / std::numbers::pi_v<float>};
    // A negative determinant means a mirrored picture, which the height's scale takes on: a = 2, d
    // = -3 and no turn give the scales 2 and -3.
    const float mirror = local.a * local.d - local.b * local.c < 0 ? -1 : 1;
    scale_ = {std::hypot(local.a, local.b), std::hypot(local.c, local.d) * mirror, scale_.z};
    setPosition({local.tx, local.ty, position_.z});
    reanchor();
  } else {
    reshape();
  }
  moved();
  refresh();
  Stage::replanted(*this);
  old.childrenChanged();
  parent.childrenChanged();
}

bool SceneObject::isInside(const SceneObject& ancestor) const {
  for (const SceneObject* object = this; object; object = object->parent_)
    if (object == &ancestor) return true;
  return false;
}

SceneObject& SceneObject::root() {
  SceneObject* object = this;
  while (object->parent_) object = object->parent_;
  return *object;
}

const std::string& SceneObject::layer() const {
  return layers()[layer_];
}

void SceneObject::setLayer(const std::string& layer, bool recursively) {
  setLayer(layerNumber(layer), recursively);
}

void SceneObject::setLayer(int layer, bool recursively) {
  layer_ = uint8_t(layer);
  if (recursively)
    for (const auto& child : children_) child->setLayer(layer, true);
}

// --- Finding ---

Found<SceneObject> SceneObject::find(std::string_view path) const {
  // For "board/title" each child named "board" is searched for "title", so a second "board" gets
  // its turn if the first has none.
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (const auto& child : children_) {
    if ((child->destroying_ && !destroying_) || child->name != first) continue;
    if (slash == path.npos) return Found(child.get());
    if (const auto found = child->find(path.substr(slash + 1))) return found;
  }
  return Found<SceneObject>(nullptr);
}

Found<SceneObject> SceneObject::findDeep(std::string_view name) const {
  for (const auto& child : children_) {
    if (child->destroying_ && !destroying_) continue;
    // A child comes before its own descendants, and these before the next sibling.
    if (child->name == name) return Found(child.get());
    if (const auto found = child->findDeep(name)) return found;
  }
  return Found<SceneObject>(nullptr);
}

// --- Components ---

Component& SceneObject::add(std::unique_ptr<Component> made) {
  Component& component = *made;
  component.object_ = this;
  handles_ |= component.type().handles;
  components_.push_back(std::move(made));
  // Outside the scene created() waits for create(), so fields can be filled in first.
  if (!inScene_) return component;
  component.created_ = true;
  if (component.type().handles & hCreated) guarded([&] { component.created(); });
  // created() may have taken the component off or switched the object off.
  if (component.object_ && inScene_) component.show();
  return component;
}

Component* SceneObject::addComponent(std::string_view type) {
  const Class* known = Class::named(type);
  if (known && known->make) return &add(known->make());
  Log::error("there is no component named ", type);
  return nullptr;
}

Component* SceneObject::getComponent(std::string_view type) const {
  const Class* wanted = Class::named(type);
  for (const auto& component : components_)
    if (wanted && component->type().is(*wanted)) return component.get();
  return nullptr;
}

void SceneObject::childrenChanged() {
  if (!has(hChildren)) return;
  for (const Ref<Component>& ref : listComponents())
    if (ref && ref->type().handles & hChildren) guarded([&] { ref->childrenChanged(); });
}

MEMBERS(SceneObject, void, name, number, tag, setTag, active, activeInScene, setActive, destroy, destroyAfter,
        destroyChildren, parent, childCount, children, siblingIndex, setSiblingIndex, toFront, toBack,
        findDeep, find, position, setPosition, worldPosition, setWorldPosition, rotation, setRotation, turn,
        scale, (setScale, void(Vec3), void(float)), size, setSize, anchored, setAnchored, addChild,
        getComponent, addComponent)
