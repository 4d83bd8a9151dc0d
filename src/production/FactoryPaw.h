#pragma once

#include "engine/object.h"

// The claw that brings a factory one more place.
class FactoryPaw : public Component {
 public:
  Bound<SceneObject> itemNode;  // where it holds what it carries
  static void members(Class&);
};
