#pragma once

#include "engine/object.h"

namespace Tarn {

// A clock with hands that shows the local time.
class Clock : public Component {
 public:
  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Bound<SceneObject> hpointer, mpointer, spointer;
};

}  // namespace Tarn
