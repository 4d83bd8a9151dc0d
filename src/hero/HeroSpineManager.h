#pragma once

#include <string>
#include <vector>

#include "core/table.h"
#include "engine/component.h"

// Brings the portrait of a hero to life: it appears, rests, and closes its eyes now and then.
class HeroSpineManager : public Component {
 public:
  // The names of a hero's own animations: to appear, to blink, to rest.
  using Actions = std::vector<BaseFormData::Text>;

  float baseBlankTime = 2;  // seconds between two blinks at least
  float blankTime = 0;      // until the next one
  bool needActive = false;  // blinks although nobody has made him appear
  Actions actions;

  void setActions(Actions value);
  void testAction();  // names that all heroes have
  void showBorn(Actions actions, bool activeSelf);
  void showBlink();
  void CancelBlink();

  void started() override;
  void shown() override;
  static void members(Class&);

 private:
  Routine toBlink();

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
