#pragma once

#include "engine/object.h"
#include "engine/tween.h"

// The sparks where a gain lands. They return to the pool when they have gone out.
class GetItemEffect : public Component {
 public:
  // At a place of the interface, which gives a little jump and flashes: once for all that land together.
  static void burst(const Ref<SceneObject>& sparks, SceneObject& place);

  void Push();

  void shown() override;
  static void members(Class&);

 private:
  Bound<SceneObject> flash;
  Tween jump;  // of the place
};
