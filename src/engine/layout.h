#pragma once

#include <utility>

#include "engine/object.h"

// Layout groups that have something to arrange. Places are asked for more often than they change, so the work
// waits for the first question.
class Layouts {
 public:
  static void settle() {
    if (!waiting.empty()) arrange();
  }
  static void add(Component& group, void (*arrange)(Component&));
  static void arrange();

  // While a template is read, its groups know only half of what they are told.
  class Pause {
    const bool before = std::exchange(arranging, true);

   public:
    Pause() = default;
    Pause(const Pause&) = delete;
    ~Pause() { arranging = before; }
  };

 private:
  struct Group {
    Ref<Component> component;
    void (*arrange)(Component&);
    int depth;  // in the tree
  };
  inline static std::vector<Group> waiting;
  inline static bool arranging = false;
};
