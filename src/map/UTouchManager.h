#pragma once

#include "engine/signal.h"
#include "map/TouchPlus.h"

namespace Tarn {

// Turns fingers and the mouse into gestures on the map. What lies on the interface never gets here.
class UTouchManager : public Component {
 public:
  using Event = Signal<const TouchPlus&>;
  inline static Event touchBeginEvent, touchNormalEvent;
  inline static Event dragEvent;       // in each frame in which the finger moves
  inline static Event longPressEvent;  // in each frame, after the first second
  inline static Event tapEvent, touchEndEvent;
  inline static Signal<> beginZoomEvent, endZoomEvent;
  // With two fingers: 0 at first, growing as they part. With the wheel: its steps, scaled.
  inline static Signal<float> zoomValueEvent;

  static bool fingerIsDown();
  static bool CheckGUIRaycastObjects(Vec2 position);
  static bool CheckGUIRaycastObjects(Vec2 position, Ref<SceneObject> exceptTarget);
  static bool CheckGUIRaycastCollectObjects(Vec2 position, Ref<SceneObject> Target);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void one(TouchPlus& touch);
  void moved(TouchPlus& touch);
  void ended(TouchPlus& touch);
  void two();

  std::array<TouchPlus, 2> managedTouches;
  float doubleTouchInitialDistance = 0;  // pixels
};

}  // namespace Tarn
