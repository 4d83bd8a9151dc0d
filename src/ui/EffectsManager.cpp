#include "ui/EffectsManager.h"

#include "building/UBuildingManager.h"
#include "core/LoadExcelData.h"
#include "core/MusicManager.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "engine/button.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "production/PlantManager.h"
#include "ui/PBTween.h"

MEMBERS(PB, void, startPosition, endPosition, startScale, endScale, startRotation, endRotation, durationTime,
        curve, startAlpha, endAlpha, alphaTime)
MEMBERS(EffectsManager, Component, Plan, Node, btnClose, Turnin, Turnout, TurnFly, testobj, targetObj, speedX,
        speedY, flyDurationTime, Open, Close, DoOpen, DoClose, CloseTween, Fly, FlyObj, DoFly, canvasGroup)

namespace {

Tween scale(Ref<SceneObject> object, Vec3 to, float seconds, const Curve& curve) {
  Tween tween = Tween::scale(object, to, seconds);
  return curve.empty() ? tween : tween.ease(curve);
}

}  // namespace

void EffectsManager::Open(Action callback, bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, callback, FromMainUI, RequestCallback);
  const std::string key = str(UBuildingManager::pointerupID, "open", object().number());
  if (!LoadExcelData::AddLockMessageDic(key, LoadExcelData::now(), 1, true)) return;
  const Ref<MainMenuManager> menu = MainMenuManager::instance;
  if (!FromMainUI || !menu) return DoOpen(std::move(callback), std::move(RequestCallback), 0);
  Plan->setScale(0.001f);  // until there is room: too small to be seen, but all in it is at work
  menu->hideButton(mine([=, this] { DoOpen(callback, RequestCallback, 0); }));
  MusicManager::play(Sound::panelOpen);
}

void EffectsManager::DoOpen(Action callback, Action RequestCallback, int type) {
  HOTFIX(this, callback, RequestCallback, type);
  Tween::stop(Plan);
  const Ref<PlantManager> planting = PlantManager::_instance;
  if (planting && planting->object().active() && MainButtonUi::_instance)
    MainButtonUi::_instance->closePlant();
  Plan->setActive(true);
  lockClose(Turnin.startAlpha, Turnin.endAlpha, Turnin.alphaTime);
  if (Node) Node->setActive(true);
  if (RequestCallback) RequestCallback();
  turn(Turnin, type, mine([=, this] {
         releaseClose();
         if (callback) callback();
       }));
}

void EffectsManager::Close(Action callback, bool ControlBtn) {
  HOTFIX(this, callback, ControlBtn);
  if (!mayAsk(int(uint32_t(UBuildingManager::pointerupID) + object().number()))) return;
  DoClose(std::move(callback), 0);
}

void EffectsManager::DoClose(Action callback, int type) {
  HOTFIX(this, callback, type);
  Tween::stop(Plan);
  if (!Plan->active()) return;
  lockClose(Turnout.startAlpha, Turnout.endAlpha, Turnout.alphaTime);
  turn(Turnout, type, mine([=, this] { CloseTween(callback); }));
}

void EffectsManager::CloseTween(Action callback) {
  HOTFIX(this, callback);
  Plan->setActive(false);
  if (Node) Node->setActive(false);
  if (canvasGroup) canvasGroup->interactable = true;
  if (callback) callback();
}

void EffectsManager::turn(const PB& way, int type, Action done) {
  const Vec3 own = Plan->position();
  Plan->setScale(way.startScale);
  Plan->setPosition(way.startPosition.value_or(own));
  Tween grown = scale(Plan, way.endScale, way.durationTime, way.curve);
  Tween moved = Tween::move(Plan, way.endPosition.value_or(own), way.durationTime);
  (type == 0 ? grown : moved).then(std::move(done));
}

void EffectsManager::lockClose(float from, float to, float seconds) {
  if (!btnClose) return;
  if (Button* button = btnClose->get<Button>()) button->interactable = false;
  if (!canvasGroup) canvasGroup = btnClose->need<Group>();
  canvasGroup->interactable = false;
  canvasGroup->opacity = from;
  Tween::opacity(canvasGroup, to, seconds);
}

void EffectsManager::releaseClose() {
  if (canvasGroup) canvasGroup->interactable = true;
  if (Button* button = btnClose ? btnClose->get<Button>() : nullptr) button->interactable = true;
}

// --- Flights of icons ---

void EffectsManager::Fly(Action callback) {
  HOTFIX(this, callback);
  const float time = flyDurationTime;
  const Vec3 from = TurnFly.startPosition.value_or(testobj->position()),
             to = TurnFly.endPosition.value_or(from);
  testobj->setScale(TurnFly.startScale);
  testobj->setPosition(from);
  Tween::move(testobj, from + Vec3{0, 32}, 0.2f * time);
  scale(testobj, TurnFly.endScale * 1.2f, 0.2f * time, TurnFly.curve).then(mine([=, this] {
    scale(testobj, TurnFly.endScale * 0.95f, 0.1f * time, TurnFly.curve);
    Tween::move(testobj, to, 0.5f * time).then(mine([=, this] {
      if (!targetObj) return callback();  // its window has gone
      Tarn::PBTween::flyToTarget(testobj, testobj->worldPosition(), targetObj->worldPosition(),
                                 TurnFly.durationTime, callback);
    }));
  }));
}

void EffectsManager::FlyObj(Action callback) {
  HOTFIX(this, callback);
  testobj->setScale(TurnFly.startScale);
  if (TurnFly.startPosition) testobj->setPosition(*TurnFly.startPosition);
  scale(testobj, TurnFly.endScale, TurnFly.durationTime, TurnFly.curve).then(mine([=, this] {
    DoFly(callback);
  }));
}

void EffectsManager::DoFly(Action callback) {
  HOTFIX(this, callback);
  later(flyDurationTime, [=, this] {
    Tarn::PBTween::traceObj(testobj, testobj->worldPosition(), targetObj->worldPosition(), speedX.x, speedX.y,
                            speedY.x, speedY.y, callback);
  });
}
