#pragma once

#include "engine/control.h"

class Text;

// A choice out of a list that opens over everything.
class Dropdown : public Control {
 public:
  Signal<int> change;  // by the player's hand only
  std::vector<std::string> options;
  Ref<Text> label;         // shows the choice
  Ref<SceneObject> list;   // hidden while it is closed
  Ref<SceneObject> entry;  // in the list, hidden: copied for each option, which its text shows

  int value() const { return value_; }
  void setValue(int value);
  void open();
  void close();

  void created() override { show(); }
  void hidden() override;
  void draw(Painter&) override { show(); }
  void OnPointerClick(const PointerEvent&) override;

  static void members(Class&);

 private:
  void choose(int value);
  void show();

  int value_ = 0;
  Ref<SceneObject> opened_;  // what the open list lies in
};
