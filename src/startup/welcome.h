#pragma once

#include "engine/object.h"

class Button;
class Text;

// The first thing to see: a small town, in which the player plants trees.
class Welcome : public Component {
 public:
  void plant();

  void created() override;

  static void members(Class&);

 private:
  void enliven();

  Bound<SceneObject> town, tree;
  Bound<Text> count;
  Bound<Button> plantButton;
  std::vector<Ref<SceneObject>> drifting, rocking;
  std::vector<Vec2> places;  // where trees may grow
  int planted = 0;
};
