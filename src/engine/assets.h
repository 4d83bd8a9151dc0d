#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "engine/object.h"
#include "engine/sprite.h"

class AudioClip;
class Texture;

// Named pictures that lie in common textures: one *.spriteatlas of content/.
class Atlas {
 public:
  std::unordered_map<std::string, Sprite> sprites;

  Sprite get(const std::string& name) const;  // none when there is none
};

// What has been packed, by address: the path below content/, such as "Prefab/UI/Setting/NameBox.prefab".
// A sprite is "UI/Common/board": the atlas Art/UI/Common.spriteatlas has one of that name, or there is a
// picture Art/UI/Common/board.png. Everything is read once and then kept until released.
// Addresses that do not exist give none, and a log entry names them.
namespace Assets {

// std::string (text), nlohmann::json, Texture, Atlas, Sprite, SceneObject, and what others file a loader for.
// Main thread only, except inside loaders.
template <class T>
std::shared_ptr<const T> load(const std::string& address);
bool exists(const std::string& address);

// The bytes of a file, out of the catalogues that are open now. On any thread.
std::shared_ptr<const std::string> bytes(const std::string& address);

Sprite sprite(const std::string& address);
// A template: a scene object outside every scene; make copies of it. None when there is none.
Found<SceneObject> prefab(const std::string& address);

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
void releaseAll();

// What the game writes in front of its addresses, such as "Assets/Res/"; it may be there or not.
void setRoot(std::string prefix);

// --- For those who add a type ---

// Files how a type is made, from a static initialiser: filed<AudioClip>(&decode). It runs on a worker thread
// too and may load other assets. What can only be made on the main thread also says what a worker can do
// before.
template <class T>
bool filed(std::shared_ptr<const T> (*load)(const std::string& address),
           void (*prepare)(const std::string& address) = nullptr);

// From now on the address stands for this value, packed or not.
template <class T>
void provide(const std::string& address, std::shared_ptr<const T> value);

}  // namespace Assets

#include "engine/assets.inl"
