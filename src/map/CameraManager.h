#pragma once

#include <functional>

#include "engine/camera.h"
#include "engine/tween.h"

class UBuilding;

// Moves the town's camera: a finger pans, two fingers or the wheel zoom, and windows let it glide to a place.
// It also knows the cell under the finger.
class CameraManager : public Component {
 public:
  static Ref<CameraManager> instance;

  Bound<Camera> MainCamera;
  Ref<Camera> UICamera, MiniMapCamera;

  // The player works on something: the map doesn't follow the finger, and buildings take no taps.
  bool IsUsingUI = false;
  bool IsPanning = false;       // the finger has gone far enough to drag the map
  bool IsPanningScene = false;  // the map is dragged, or glides to a place
  bool fromUIArea = false;      // the touch began on the interface

  // Half the visible height in world units: the limits, and how far from them the picture comes to rest.
  float MaxZoom() const { return _maxZoomFactor; }
  float MinZoom() const { return _minZoomFactor; }
  float ClampZoom() const { return _clampZoomOffset; }

  Vec3 getScaleFactor();          // for what lies over buildings and keeps its size on the screen
  Vec3 GetScreenHit(Vec2 touch);  // in the world
  Vec3 _TryGetRaycastHitBaseGround(Vec2 touch);  // under the first finger, whatever is asked for
  // The cell touched last, as (x, 0, y), whatever is asked for.
  static Vec3 ScreenPosToGround(Vec2 pos2D);
  // From a place on the object that catches the touches of the map.
  static void checkCoordByLocalPos(Vec2 position, int& x, int& y);

  // Each calls back when it is there.
  void moveToBasePosition(std::function<void()> callback, float time);
  void moveMainCameraToPosition(Vec3 position, std::function<void()> callback, float time);
  void moveMainCameraToPosition(Ref<UBuilding> building, std::function<void()> callback, float time);

  void ShakeCamera();
  void ShakeCamera(float amount, float duration);
  void UpdateSceneZoom(float scrollAmount);  // by a button
  void ClampCamera();

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void _GetTouches(int& touchCount, Vec2& touch0, Vec2& touch1);
  void RayCastMapPoint();
  void _RefreshTouchValues();
  void UpdateScenePan(float seconds);
  void OnScenePan(Vec3 point, float seconds);
  void UpdatePanInertia(float seconds);
  void screenEdgeMove(float seconds);
  void zoomByHand(float seconds);
  void zoomTo(float size, float seconds);
  void moveBy(Vec2 way);
  Vec2 halfView() const;
  Routine shake();

  static Vec2 mapClickPoint;  // a cell

  float _maxZoomFactor = 13, _minZoomFactor = 2, _clampZoomOffset = 2;

  int _previousTouchCount = 0;
  bool _touchCountChanged = false, _canPan = false;
  Vec2 _touchPosition;
  Vec3 _tapGroundStartPosition, _previousPanPoint;
  Vec2 _panVelocity;  // in a second

  bool _isZoomingStarted = false;
  float _previousPinchDistance = 0;  // in the world
  float _oldZoom = -1;

  float _shakeAmount = 5, _shakeDuration = 1;
  bool _isShaking = false;
  Vec3 _originalPos;

  Tween gliding;
};
