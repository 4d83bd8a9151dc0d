#pragma once

#include "engine/control.h"

class Text;

// A choice out of a list that opens over everything.
class Dropdown : public Control {
 public:
  Signal<int> change;  // by the player's hand only
  std::vector<std::string> options;
  Ref<Text> label;         // shows the choice
  Ref<SceneObject> list;   // hidden until the list is open
  Ref<SceneObject> entry;  // in the list: copied for each option, with a text in it

  int value() const { return value_; }
  void setValue(int value);
  void open();
  void close();

  void created() override;
  void hidden() override;
  void OnPointerClick(const PointerEvent&) override;

  static void members(Class&);

 private:
  void choose(int value);
  void show();
  int value_ = 0;
  Ref<SceneObject> opened;
};
