#pragma once

#include "engine/collider.h"

// All active colliders and where they are.
class Colliders {
 public:
  struct Seated {
    Ref<Collider> collider;
    Shape shape;  // in the world
    Rect bounds;
    bool onMap;  // or in the interface
  };
  static const std::vector<Seated>& all() { return seats; }
  static void settle();  // works the shapes out anew: transforms and fields change without a word

  static void enter(Collider& collider);
  static void leave(Collider& collider);

 private:
  inline static std::vector<Seated> seats;
};

// Ends the object's contacts, because nothing of it can be met any more.
void partFromAll(SceneObject& object);
