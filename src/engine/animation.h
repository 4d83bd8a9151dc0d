#pragma once

#include <map>

#include "engine/component.h"
#include "engine/keys.h"
#include "engine/sprite.h"

// What one object does in a clip. The values are its own, not changes to how it stands.
struct ClipPart {
  std::string path;  // from the animated object: "roof/flag"; empty for itself
  bool even = false;
  Keys<Vec2> at, scale;
  Keys<float> turn;     // degrees
  Keys<Color> color;    // of its picture or text
  Keys<float> opacity;  // of a group, or of a colour
  Keys<Sprite> sprite;
  Keys<bool> active;

  float length() const;
  static void members(Class&);
};

// Calls a method of the nearest component from the animated object upwards that has it.
struct ClipEvent {
  float at = 0;
  std::string call;
  static void members(Class&);
};

struct Clip {
  std::string name;
  float length = 0;  // in seconds; as long as its last key unless told
  bool loop = false;
  std::string when;  // "state 2": the parameter that chooses this clip, and the value, 1 unless told
  std::vector<ClipPart> part;
  std::vector<ClipEvent> event;
  static void members(Class&);
};

// A file of clips, *.clips in content/.
struct Clips {
  std::vector<Clip> clip;
  const Clip* find(std::string_view name) const;
  static void members(Class&);
};

// Moves an object and what is below it as designers have drawn it up in clips.
class Animator : public Component {
 public:
  std::shared_ptr<const Clips> clips;
  std::string clip;  // played whenever the object is shown
  float speed = 1;
  Signal<std::string> completed;  // tells the clip that has come to its end, or to the end of a round

  void play(const std::string& name, float from = 0);  // from a time in it
  void stop();                                         // everything stays as it is
  std::string playing() const { return now ? now->name : ""; }
  float time() const { return clock; }          // in the clip
  float length(const std::string& name) const;  // in seconds; 0 for an unknown one
  bool has(const std::string& name) const { return clips && clips->find(name); }

  // Parameters choose clips. set() plays one when the value changes, trigger() each time.
  void set(const std::string& parameter, int value);
  void trigger(const std::string& parameter);
  int parameter(const std::string& name) const;

  void shown() override;
  void frame(float seconds) override;

  static void members(Class&);

 private:
  // A member of some component that a part changes.
  struct Field {
    Ref<Component> owner;
    const Member* member = nullptr;
    template <class T>
    T* get() const;
  };
  struct Moved {
    const ClipPart* part;
    Ref<SceneObject> object;
    Field color, opacity, sprite;
  };
  Moved find(const ClipPart& part) const;
  void choose(const std::string& parameter, int value);
  void show() const;
  void tell(const Clip& clip, float from, float to) const;

  std::shared_ptr<const Clips> held;  // while one of them plays
  const Clip* now = nullptr;
  int plays = 0;  // handlers may play something else
  float clock = 0;
  std::vector<Moved> moved;
  std::map<std::string, int> parameters;
};
