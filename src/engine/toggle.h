#pragma once

#include "engine/control.h"

// On or off. Below a ToggleGroup only one is on.
class Toggle : public Control {
 public:
  Signal<bool> change;               // by the player's hand only
  Ref<SceneObject> onMark, offMark;  // shown in that state

  bool on() const { return on_; }
  void setOn(bool on);

  void created() override { show(); }
  void draw(Painter&) override { show(); }
  void OnPointerClick(const PointerEvent&) override;

  static void members(Class&);

 private:
  std::vector<Toggle*> turnOffOthers();
  void show();

  bool on_ = false;
};

class ToggleGroup : public Component {
 public:
  bool allowNone = false;  // a press on the one that is on turns it off

  std::vector<Toggle*> toggles() const;
  Ref<Toggle> chosen() const;  // none when all are off

  static void members(Class&);
};
