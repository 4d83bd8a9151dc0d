#pragma once

#include <memory>
#include <string>

#include "engine/object.h"
#include "engine/sprite.h"

class AudioClip;
class Texture;

// What has been packed, by address: the path below content/, such as "Prefab/UI/Setting/NameBox.prefab".
// A sprite of an atlas is "UI/Common/board". Everything is read once and then kept until released.
// Addresses that do not exist give none, and a log entry names them.
namespace Assets {

template <class T>
std::shared_ptr<const T> load(const std::string& address);  // main thread only
bool exists(const std::string& address);

// The bytes of a file, out of the catalogues that are open now.
std::shared_ptr<const std::string> bytes(const std::string& address);

Sprite sprite(const std::string& address);
// A template: a scene object outside every scene; make copies of it. None when there is none.
SceneObject* prefab(const std::string& address);

// Loaded in the background; `over()` and `result()`, so that a routine can wait for it.
template <class T>
class Later {
 public:
  struct State {
    bool done = false;
    std::shared_ptr<const T> value;
  };
  explicit Later(std::shared_ptr<State> state) : state(std::move(state)) {}
  bool over() const { return state->done; }
  std::shared_ptr<const T> result() const { return state->value; }

 private:
  std::shared_ptr<State> state;
};
template <class T>
Later<T> loadLater(const std::string& address);

void release(const std::string& address);

}  // namespace Assets
