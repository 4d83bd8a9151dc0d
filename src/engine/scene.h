#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/object.h"

// A scene that is being loaded in the background. Can be waited for in a routine.
class SceneLoad {
 public:
  struct State;
  SceneLoad() = default;
  explicit SceneLoad(std::shared_ptr<State> state) : state(std::move(state)) {}
  float progress() const;          // 0.9 when everything is read and only the activation is missing
  void allowActivation(bool yes);  // false holds the loaded scene back until it is asked for
  bool over() const;
  bool failed() const;

 private:
  std::shared_ptr<State> state;
};

// The trees of objects that are shown now: the current scene, those added to it, and what outlives them.
class Scene {
 public:
  // Replaces the current scene at the next frame's start; the old one is destroyed completely before.
  static void load(const std::string& name);
  static SceneLoad loadLater(const std::string& name, bool added = false);
  static void unload(const std::string& name);
  static const std::string& current();

  static SceneObject& root();                // of the current scene
  static SceneObject& keptRoot();            // of what outlives scene changes
  static void keep(SceneObject& object);     // from now on it outlives scene changes
  static std::vector<SceneObject*> roots();  // all trees, in drawing order

  // Among active objects, in tree order; none when there is none.
  static SceneObject* find(std::string_view path);  // "Canvas/board", from any depth for the first name
  static std::vector<Ref<SceneObject>> withTag(const std::string& tag);
  static SceneObject* byNumber(uint32_t number);
  template <class T>
  static T* findComponent(bool hiddenToo = false) {
    for (SceneObject* root : roots())
      if (auto found = root->inChildren<T>(hiddenToo); !found.empty()) return found[0];
    return nullptr;
  }

  // How a scene's tree is made from its name; set by the part that reads templates.
  using Maker = std::function<std::unique_ptr<SceneObject>(const std::string& name)>;
  // `ready` begins to read what the scene needs, and answers whether all of it is there.
  using Ready = std::function<bool(const std::string& name)>;
  static void setMaker(Maker maker, Ready ready = nullptr);

  static void reset();      // destroys everything; tests and the program's end
  static void stepLoads();  // the frame loop

 private:
  static std::unique_ptr<SceneObject> makeRoot(std::unique_ptr<SceneObject> root);
  static void endTree(std::unique_ptr<SceneObject> root);
  static void activate(SceneLoad::State& load);
};
