#include "map/CameraManager.h"

#include <random>

#include "building/UBuilding.h"
#include "core/OrlDebug.h"
#include "engine/collider.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "engine/press.h"
#include "map/CameraBoundScript.h"
#include "map/UTouchManager.h"
#include "map/brush.h"
#include "production/PlantManager.h"
#include "social/ShareManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

using Tarn::UTouchManager;

Ref<CameraManager> CameraManager::instance;
Vec2 CameraManager::mapClickPoint;

MEMBERS(CameraManager, Component, instance, MainCamera, UICamera, MiniMapCamera, IsUsingUI, IsPanning,
        IsPanningScene, fromUIArea, _maxZoomFactor, _minZoomFactor, _clampZoomOffset, MaxZoom, MinZoom,
        ClampZoom, getScaleFactor, GetScreenHit, _TryGetRaycastHitBaseGround, ScreenPosToGround,
        checkCoordByLocalPos, moveToBasePosition,
        (moveMainCameraToPosition, void(Vec3, std::function<void()>, float),
         void(Ref<UBuilding>, std::function<void()>, float)),
        (ShakeCamera, void(), void(float, float)), UpdateSceneZoom, ClampCamera, _GetTouches, RayCastMapPoint,
        OnScenePan, UpdatePanInertia, screenEdgeMove)

namespace {

const Vec3 home{0, -47, -200};

// The town was tuned at 45 frames in a second.
constexpr float tunedRate = 45;
constexpr float slowest = 0.05f * tunedRate;  // of a map that slides on, world units in a second
constexpr float edgeSpeed = 0.2f * tunedRate;

// How much of a way is left behind in this time.
float slowing(float seconds) {
  return std::clamp(2 * seconds, 0.0f, 1.0f);
}

// The share screen lets the player choose what is on the photo.
bool takesPhoto() {
  const Ref<ShareManager> share = ShareManager::instance;
  return share && share->Shareing && !share->moveFromSlider;
}

void lockGuide(bool lock) {
  if (!Guide::guiding || !Guide::instance) return;
  lock ? Guide::instance->lockOperation() : Guide::instance->unlockOperation();
}

}  // namespace

void CameraManager::created() {
  instance = this;
}

void CameraManager::frame(float seconds) {
  RayCastMapPoint();
  if (Tarn::Brush::inHand()) IsUsingUI = true;  // whatever has closed over the drawing
  if (IsUsingUI && !takesPhoto()) {
    screenEdgeMove(seconds);
  } else {
    // A lesson may begin while the map is dragged, and then nobody sees the finger let go.
    if (Guide::guiding) {
      IsPanning = false;
      _panVelocity = {};
      return;
    }
    UpdateScenePan(seconds);
  }
  zoomByHand(seconds);
}

// --- Points ---

Vec3 CameraManager::getScaleFactor() {
  HOTFIX_VALUE(this);
  const float factor = 7 / MainCamera->halfHeight;
  return {factor, factor, factor};
}

Vec3 CameraManager::GetScreenHit(Vec2 touch) {
  HOTFIX_VALUE(this, touch);
  return MainCamera->toWorld(touch);
}

Vec3 CameraManager::_TryGetRaycastHitBaseGround(Vec2 touch) {
  HOTFIX_VALUE(this, touch);
  return GetScreenHit(Input::pointer());
}

Vec3 CameraManager::ScreenPosToGround(Vec2 pos2D) {
  HOTFIX_VALUE(pos2D);
  return {mapClickPoint.x, 0, mapClickPoint.y};
}

void CameraManager::checkCoordByLocalPos(Vec2 position, int& x, int& y) {
  HOTFIX(position, x, y);
  const float half = (position.x + 80) * 0.5f;
  x = int(half - position.y);
  y = int(half + position.y);
}

void CameraManager::RayCastMapPoint() {
  HOTFIX(this);
  if (Input::touches().empty()) return ToastManager::offBlankOffCheck();
  const Vec2 place = GetScreenHit(Input::pointer()).xy();
  if (const auto hit = Collider::at(place, "TileRay"); !hit.empty()) {
    int x = 0, y = 0;
    checkCoordByLocalPos(hit[0]->object().fromWorld(place), x, y);
    mapClickPoint = {float(x), float(y)};
  }
  ToastManager::checkBlankOffUI(Input::pointer());
}

// --- Panning ---

// For scripts. Only the first finger has a place.
void CameraManager::_GetTouches(int& touchCount, Vec2& touch0, Vec2& touch1) {
  HOTFIX(this, touchCount, touch0, touch1);
  constexpr Vec2 nowhere{9999, 9999};
  touchCount = int(Input::touches().size());
  touch0 = touchCount ? Input::touches()[0].at : nowhere;
  touch1 = nowhere;
}

void CameraManager::_RefreshTouchValues() {
  const auto& touches = Input::touches();
  const bool ended = touches.empty() || touches[0].phase == TouchPhase::Ended;
  const int count = ended ? 0 : int(touches.size());
  _touchCountChanged = count > 0 && count != _previousTouchCount;
  if (count == 0) fromUIArea = false;
  if (count == 1) _touchPosition = touches[0].at;
  if (count > 1) _touchPosition = (touches[0].at + touches[1].at) / 2;
  _canPan = count > 0;
  if (_canPan && _previousTouchCount == 0 && UTouchManager::CheckGUIRaycastObjects(_touchPosition))
    fromUIArea = true;
  _previousTouchCount = count;
}

void CameraManager::UpdateScenePan(float seconds) {
  constexpr float startingWay = 1;  // a finger that moves less only trembles
  _RefreshTouchValues();
  if (fromUIArea && !takesPhoto()) return;

  if (_canPan) {
    const Vec3 point = _TryGetRaycastHitBaseGround(_touchPosition);
    if (_touchCountChanged) _tapGroundStartPosition = _previousPanPoint = point;
    if (!IsPanning && (_tapGroundStartPosition - point).xy().length() >= startingWay) {
      _previousPanPoint = point;
      IsPanning = true;
      for (const Touch& finger : Input::touches())  // what it holds on the map follows it
        if (!UTouchManager::CheckGUIRaycastObjects(finger.at)) withholdClick(finger.id);
    }
    if (IsPanning) OnScenePan(point, seconds);
  } else {
    IsPanning = false;
    IsPanningScene = gliding.running();
  }
  if (!IsPanningScene) UpdatePanInertia(seconds);
}

// The point that the finger has taken hold of stays under it.
void CameraManager::OnScenePan(Vec3 point, float seconds) {
  HOTFIX(this, point, seconds);
  IsPanningScene = true;
  const Vec2 way = (_previousPanPoint - point).xy();
  moveBy(way);
  if (seconds > 0) _panVelocity = way / seconds;
}

void CameraManager::UpdatePanInertia(float seconds) {
  HOTFIX(this, seconds);
  if (_panVelocity.length() < slowest) _panVelocity = {};
  if (_panVelocity == Vec2{}) return;
  _panVelocity = _panVelocity * (1 - slowing(seconds));
  moveBy(_panVelocity * seconds);
}

// While the player drags something, the map moves when the finger comes near the edge.
void CameraManager::screenEdgeMove(float seconds) {
  HOTFIX(this, seconds);
  _RefreshTouchValues();
  if (fromUIArea || Input::touches().size() != 1) return;
  const Vec2 pointer = Input::pointer(), screen = Screen::size();
  const float edge = screen.x * 0.05f, step = edgeSpeed * seconds;
  if (pointer.x < edge) {
    moveBy({-step, 0});
  } else if (pointer.x > screen.x - edge) {
    moveBy({step, 0});
  } else if (pointer.y < edge) {
    moveBy({0, -step});
  } else if (pointer.y > screen.y - edge) {
    moveBy({0, step});
  }
}

void CameraManager::moveBy(Vec2 way) {
  SceneObject& camera = MainCamera->object();
  camera.setPosition(camera.position() + way);
  ClampCamera();
}

Vec2 CameraManager::halfView() const {
  const Vec2 screen = Screen::size();
  return {MainCamera->halfHeight * screen.x / screen.y, MainCamera->halfHeight};
}

void CameraManager::ClampCamera() {
  HOTFIX(this);
  if (!CameraBoundScript::instance) return;
  SceneObject& camera = MainCamera->object();
  const Vec3 at = camera.position();
  camera.setPosition({CameraBoundScript::instance->clamp(at.xy(), halfView()), at.z});
}

// --- Zooming ---

void CameraManager::zoomByHand(float seconds) {
  if (PlantManager::_instance && PlantManager::_instance->draging) return;
  const auto& touches = Input::touches();
  const float size = MainCamera->halfHeight;
  // Over a list the wheel turns the list.
  float wheel = Input::wheel();
  if (wheel != 0 && UTouchManager::CheckGUIRaycastObjects(Input::pointer())) wheel = 0;
  if (touches.size() != 2) {
    _isZoomingStarted = false;
    return zoomTo(size - 2 * wheel, seconds);
  }
  // The two points of the map come back under the fingers.
  const float distance = Vec3::distance(GetScreenHit(touches[0].at), GetScreenHit(touches[1].at));
  if (!std::exchange(_isZoomingStarted, true)) _previousPinchDistance = distance;
  const float ratio = Screen::size().x / Screen::size().y;
  zoomTo(size + (_previousPinchDistance - distance) / (2 * ratio) - wheel, seconds);
}

void CameraManager::UpdateSceneZoom(float scrollAmount) {
  HOTFIX(this, scrollAmount);
  zoomTo(MainCamera->halfHeight - 2 * scrollAmount, Time::delta);
  const Ref<ShareManager> share = ShareManager::instance;
  const float nearest = _minZoomFactor + _clampZoomOffset, farthest = _maxZoomFactor - _clampZoomOffset;
  if (share && share->Shareing && share->cameraSlider)
    share->cameraSlider->setValue((MainCamera->halfHeight - nearest) / (farthest - nearest));
}

// The picture can be pushed a little beyond where it comes to rest.
void CameraManager::zoomTo(float size, float seconds) {
  size = std::clamp(size, _minZoomFactor, _maxZoomFactor);
  const float rest = std::clamp(size, _minZoomFactor + _clampZoomOffset, _maxZoomFactor - _clampZoomOffset);
  size += (rest - size) * slowing(seconds);
  if (size == std::exchange(_oldZoom, size)) return;
  MainCamera->halfHeight = size;
  ClampCamera();
}

// --- Gliding ---

void CameraManager::moveToBasePosition(std::function<void()> callback, float time) {
  HOTFIX(this, callback, time);
  gliding.stop();
  gliding = Tween::move(MainCamera->object(), home, time).ease(Ease::InOutSine).then(std::move(callback));
}

void CameraManager::moveMainCameraToPosition(Vec3 position, std::function<void()> callback, float time) {
  HOTFIX(this, position, callback, time);
  OrlDebug::Log(str("(", position.x, ", ", position.y, ", ", position.z, ")===========>cameramove try"));
  gliding.stop();
  IsPanningScene = true;
  lockGuide(true);
  SceneObject& camera = MainCamera->object();
  Vec2 target = position.xy();
  if (CameraBoundScript::instance) target = CameraBoundScript::instance->clamp(target, halfView());
  gliding = Tween::move(camera, {target, camera.position().z}, time)
                .ease(Ease::InOutSine)
                .then(mine([this, callback = std::move(callback)] {
                  guarded([&] { callback ? callback() : void(); });
                  IsPanningScene = false;
                  lockGuide(false);
                }));
}

void CameraManager::moveMainCameraToPosition(Ref<UBuilding> building, std::function<void()> callback,
                                             float time) {
  HOTFIX(this, building, callback, time);
  constexpr float near = 5;  // squared
  const Vec3 target = building->object().worldPosition() + building->center;
  const Vec2 way = (target - MainCamera->object().position()).xy();
  if (Vec2::dot(way, way) < near) return callback ? callback() : void();
  moveMainCameraToPosition(target, mine([this, callback = std::move(callback)] {
                             _panVelocity = {};
                             if (callback) callback();
                           }),
                           time);
}

// --- Shaking ---

void CameraManager::ShakeCamera() {
  HOTFIX(this);
  ShakeCamera(0.5f, 0.5f);
}

void CameraManager::ShakeCamera(float amount, float duration) {
  HOTFIX(this, amount, duration);
  if (!_isShaking) _originalPos = object().position();
  _shakeAmount = amount;
  _shakeDuration = duration;
  if (!std::exchange(_isShaking, true)) shake();
}

Routine CameraManager::shake() {
  static std::minstd_rand random;
  std::uniform_real_distribution<float> angle(0, 6.2832f), part(0, 1);
  for (; _shakeDuration > 0.01f; _shakeDuration -= Time::delta) {
    const float turn = angle(random), way = std::sqrt(part(random)) * _shakeAmount;
    object().setPosition(_originalPos + Vec3{std::cos(turn) * way, std::sin(turn) * way});
    co_await nextFrame();
  }
  _shakeDuration = 0;
  _isShaking = false;
  object().setPosition(_originalPos);
}
