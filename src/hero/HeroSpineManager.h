#pragma once

#include <string>
#include <vector>

#include "core/table.h"
#include "engine/component.h"

// Brings the portrait of a hero to life: it appears, rests, and closes its eyes now and then.
class HeroSpineManager : public Component {
 public:
  float baseBlankTime = 2;  // seconds between two blinks at least

  // The names are a hero's own: to appear, to blink, to rest.
  void showBorn(std::vector<BaseFormData::Text> actions, bool activeSelf);
  void CancelBlink();

  static void members(Class&);

 private:
  Routine toBlink(std::string action);

  Routine blink;
};

// The portrait that stands in one place of a window.
class HeroPortrait {
 public:
  void show(int model, SceneObject& place, float scale);  // in place of the one before
  void putAway();
  void rest();  // no more blinking
  int model() const { return figure ? shown : 0; }

 private:
  Ref<SceneObject> figure;
  int shown = 0;
  std::string name;  // of its template
};
