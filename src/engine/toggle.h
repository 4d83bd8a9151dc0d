#pragma once

#include "engine/control.h"

class ToggleGroup;

// On or off.
class Toggle : public Control {
 public:
  Signal<bool> change;               // by the player's hand only
  Ref<SceneObject> onMark, offMark;  // shown in that state
  Ref<ToggleGroup> group;            // without one, the nearest above

  bool on() const { return on_; }
  void setOn(bool on);

  void created() override;
  void OnPointerClick(const PointerEvent&) override;

  static void members(Class&);

 private:
  friend class ToggleGroup;
  void show();
  bool on_ = false;
};

// Only one of its toggles is on.
class ToggleGroup : public Component {
 public:
  bool allowNone = false;  // a press on the one that is on turns it off

  Ref<Toggle> chosen() const;
  std::vector<Ref<Toggle>> toggles() const;

  static void members(Class&);

 private:
  friend class Toggle;
  void enter(Toggle& toggle);
  std::vector<Toggle*> turnOffOthers(const Toggle& on);
  mutable std::vector<Ref<Toggle>> toggles_;
};
