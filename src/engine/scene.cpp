/*
 * Keeps the trees of objects that make up the scenes, and swaps them at one point of the frame.
 * loadLater only queues a state; stepLoads, run by the loop, has the tree made and hands it to
 * activate, which ends the old trees first unless the scene is added. The queued states are shared
 * with the SceneLoad handles, so a caller can follow a load or hold it back. Lookups walk the
 * trees in the order that roots() gives.
 */
#include "engine/scene.h"

#include <algorithm>

#include "engine/loop.h"
#include "engine/treeOrder.h"

struct SceneLoad::State {
  std::string name;
  bool added = false;
  bool allowed = true;
  bool started = false;
  bool failed = false;
  bool done = false;
  std::unique_ptr<SceneObject> tree;
};

namespace {

struct Tree {
  std::string name;
  std::unique_ptr<SceneObject> root;
};

std::string currentName;
std::vector<Tree> trees;  // the current scene first, then those added to it
std::unique_ptr<SceneObject> kept;
// Shared with the handles given out, so a load goes on when its handle is dropped, as load() does.
std::vector<std::shared_ptr<SceneLoad::State>> loads;

// Set by a static initialiser, so it must be there before.
struct Making {
  Scene::Maker make;
  Scene::Ready ready;
};
Making& making() {
  static Making one;
  return one;
}

}  // namespace

float SceneLoad::progress() const {
  return !state || state->done ? 1 : state->tree ? 0.9f : 0;
}
void SceneLoad::allowActivation(bool yes) {
  if (state) state->allowed = yes;
}
bool SceneLoad::over() const {
  return !state || state->done;
}
bool SceneLoad::failed() const {
  return state && state->failed;
}

void Scene::setMaker(Maker make, Ready ready) {
  making() = {std::move(make), std::move(ready)};
}

void Scene::load(const std::string& name) {
  loadLater(name);
}

SceneLoad Scene::loadLater(const std::string& name, bool added) {
  auto state = std::make_shared<SceneLoad::State>();
  state->name = name;
  state->added = added;
  loads.push_back(state);
  return SceneLoad(state);
}

std::unique_ptr<SceneObject> Scene::makeRoot(std::unique_ptr<SceneObject> root) {
  root->sceneRoot_ = true;
  return root;
}

// A null root is fine: reset() passes one when nothing is kept. The tree goes to Loop::bury at the
// end instead of being deleted on the spot.
void Scene::endTree(std::unique_ptr<SceneObject> root) {
  if (!root) return;
  root->sceneRoot_ = false;
  root->markDestroying();
  if (root->inScene_) {
    root->mark(false);
    root->hide();
  }
  root->end();
  root->expireAll();
  Loop::bury(std::move(root));
}

// The old scene has gone completely, memory included, before the new one comes.
void Scene::activate(SceneLoad::State& load) {
  if (!load.added) {
    // What is hidden at its end may still move elsewhere, such as into a pool, and make a new tree for that.
    while (!trees.empty())
      for (auto old = std::exchange(trees, {}); Tree & tree : old) endTree(std::move(tree.root));
    Loop::freeBuried();
    // Until here current() still gives the old name, also to code that runs while the old trees
    // end.
    currentName = load.name;
  }
  trees.push_back({load.name, makeRoot(std::move(load.tree))});
  load.done = true;
  // Refers to the object, not to its entry in the list, so it stays valid if refresh() leads to
  // code that makes the vector grow.
  SceneObject& root = *trees.back().root;
  root.refresh();
}

void Scene::stepLoads() {
  const auto& [maker, ready] = making();
  // Goes through a copy, since making or activating a scene may ask for further loads. Those wait
  // for the next call.
  for (const auto& load : std::vector(loads)) {
    // `ready` is asked again at each step until it agrees, and no more once the tree is made.
    // Without one, the load goes straight on.
    if (load->done || (!load->tree && ready && !ready(load->name))) continue;
    if (!load->tree && !load->failed)
      guarded([&, &maker = maker] {
        // Set before the maker runs, so that it stays true if the maker throws. A null tree, or no
        // maker at all, counts as failure too.
        load->failed = true;
        load->tree = maker ? maker(load->name) : nullptr;
        load->failed = !load->tree;
      });
    if (load->failed) {
      Log::error("there is no scene named ", load->name);
      load->done = true;
    } else if (load->allowed) {
      activate(*load);
    }
  }
  std::erase_if(loads, [](const auto& load) { return load->done; });
}

void Scene::unload(const std::string& name) {
  // Starts at 1, as the first tree is the current scene, which can't be unloaded. Of several added
  // under one name, the earliest goes.
  for (size_t i = 1; i < trees.size(); ++i)
    if (trees[i].name == name) {
      auto root = std::move(trees[i].root);
      // Leaves the list before it ends, so code that runs at its end doesn't meet it in roots().
      trees.erase(trees.begin() + i);
      return endTree(std::move(root));
    }
}

const std::string& Scene::current() {
  return currentName;
}

SceneObject& Scene::root() {
  if (trees.empty()) {
    // Listed before refresh(), so that a call of root() from there finds this tree instead of
    // making another.
    trees.push_back({"", makeRoot(SceneObject::make("scene"))});
    trees[0].root->refresh();
  }
  return *trees[0].root;
}

SceneObject& Scene::keptRoot() {
  if (!kept) {
    kept = makeRoot(SceneObject::make("kept"));
    kept->refresh();
  }
  return *kept;
}

void Scene::keep(SceneObject& object) {
  object.setParent(keptRoot());
}

std::vector<SceneObject*> Scene::roots() {
  std::vector<SceneObject*> all;
  for (const Tree& tree : trees) all.push_back(tree.root.get());
  if (kept) all.push_back(kept.get());
  return all;
}

namespace {

// Active objects, parents before children; stops when `visit` answers true.
template <class F>
SceneObject* walk(SceneObject& object, F& visit) {
  // An inactive object hides everything below it from the search.
  if (!object.activeInScene()) return nullptr;
  if (visit(object)) return &object;
  for (int i = 0; i < object.childCount(); ++i)
    if (SceneObject* found = walk(object.child(i), visit)) return found;
  return nullptr;
}

template <class F>
SceneObject* search(F visit) {
  for (SceneObject* root : Scene::roots())
    if (SceneObject* found = walk(*root, visit)) return found;
  return nullptr;
}

}  // namespace

SceneObject* Scene::find(std::string_view path) {
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  SceneObject* found = nullptr;
  // "Canvas/board" looks for an active "Canvas" and then for "board" under it. If that is missing
  // or inactive, the walk goes on to the next "Canvas".
  search([&](SceneObject& object) {
    if (object.name != first) return false;
    found = slash == path.npos ? &object : object.find(path.substr(slash + 1));
    return found && found->activeInScene();
  });
  // Checked again, because `found` may still hold the last candidate that was turned down.
  return found && found->activeInScene() ? found : nullptr;
}

SceneObject* Scene::byNumber(uint32_t number) {
  return search([&](SceneObject& object) { return object.number() == number; });
}

static int depthOf(const SceneObject& object) {
  return object.parent() ? depthOf(*object.parent()) + 1 : 0;
}

// Lifts the deeper one to the other's level, then both until they share a parent, where the
// sibling index decides. With depths 3 and 1, `a` climbs twice. If they meet already then, one
// contains the other and the outer comes first; an object doesn't come before itself. Without a
// shared parent, the order of roots() decides.
bool comesBefore(const SceneObject& one, const SceneObject& other) {
  const SceneObject *a = &one, *b = &other;
  const int deeper = depthOf(one) - depthOf(other);
  for (int i = 0; i < deeper; ++i) a = a->parent();
  for (int i = 0; i > deeper; --i) b = b->parent();
  if (a == b) return deeper < 0;
  for (; a->parent() != b->parent(); a = a->parent()) b = b->parent();
  if (a->parent()) return a->siblingIndex() < b->siblingIndex();
  const auto roots = Scene::roots();
  return std::ranges::find(roots, a) < std::ranges::find(roots, b);
}

void Scene::reset() {
  loads.clear();
  // Repeats because code that runs at a tree's end may make a new tree or a new kept root.
  while (!trees.empty() || kept) {
    for (auto old = std::exchange(trees, {}); Tree & tree : old) endTree(std::move(tree.root));
    endTree(std::move(kept));
  }
  Loop::freeBuried();
  currentName.clear();
}

namespace {
const bool loading = Loop::at(Phase::Begin, &Scene::stepLoads);
}
