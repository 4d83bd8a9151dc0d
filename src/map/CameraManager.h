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

  Ref<Camera> MainCamera, UICamera, MiniMapCamera;

  // The player works on something: the map doesn't follow the finger, and buildings take no taps.
  bool IsUsingUI = false;
  bool IsPanning = false;                           // the finger has gone far enough to drag the map
  bool IsPanningScene = false;                      // a pan or a glide is going on
  bool fromUIArea = false;                          // the touch began on the interface
  float MaxZoom() const { return _maxZoomFactor; }  // half the visible height, in world units
  float MinZoom() const { return _minZoomFactor; }
  float ClampZoom() const { return _clampZoomOffset; }

  Vec3 getScaleFactor();  // for what lies over buildings and keeps its size on the screen
  Vec3 GetScreenHit(Vec2 touch);
  Vec3 _TryGetRaycastHitBaseGround(Vec2 touch);  // under the pointer, whatever is asked for
  // The cell last touched, as (x, 0, y), whatever is asked for.
  static Vec3 ScreenPosToGround(Vec2 pos2D);
  static void checkCoordByLocalPos(Vec2 position, int& x, int& y);
  static void _GetTouches(int& touchCount, Vec2& touch0, Vec2& touch1);

  // Each calls back once it is there.
  void moveToBasePosition(std::function<void()> callback, float time);
  void moveMainCameraToPosition(Vec3 position, std::function<void()> callback, float time);
  void moveMainCameraToPosition(Ref<UBuilding> building, std::function<void()> callback, float time);

  void ShakeCamera();
  void ShakeCamera(float amount, float duration);
  void UpdateSceneZoom(float scrollAmount);  // a step from a button
  void ClampCamera();                        // keeps the view inside the map

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void RayCastMapPoint();
  void _RefreshTouchValues();
  void UpdateScenePan(float seconds);
  void OnScenePan(Vec3 point);
  void UpdatePanInertia(float seconds);
  void screenEdgeMove();
  void UpdateSceneZoom();
  void zoomTo(float size);
  void glide(Vec3 target, std::function<void()> callback, float time);
  Vec2 insideBounds(Vec3 target);
  Routine shake();
  bool takesPhoto() const;

  static Vec2 mapClickPoint;  // a cell

  float _maxZoomFactor = 13, _minZoomFactor = 2, _clampZoomOffset = 2;
  float screenRatio = 1;
  float screenEdgeRange = 0;         // pixels
  float screenEdgeMoveSpeed = 0.2f;  // world units in a frame

  int _previousTouchCount = 0;
  bool _touchCountChanged = false, _canPan = false;
  Vec2 _touchPosition;
  Vec3 _tapGroundStartPosition, _previousPanPoint, _panVelocity;

  bool _isZoomingStarted = false;
  float _previousPinchDistance = 0;
  float _oldZoom = -1;

  float _shakeAmount = 5, _shakeDuration = 1;
  bool _isShaking = false;
  Vec3 _originalPos;

  Tween gliding;
};
