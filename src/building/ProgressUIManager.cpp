/*
 * Makes the labels and tips that float over buildings, all under Parent. Labels are copied one for
 * each call, while the two tips are made on first use and then handed out again.
 */
#include "building/ProgressUIManager.h"

#include "building/UBuilding.h"
#include "building/objtext.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "map/onlyOne.h"

MEMBERS(ProgressUIManager, Component, instance, Instance, timerTextPrefab, townTip, redDotTip, Parent,
        cTownTip, cReddotTip, createTimerText, getTownTip, getRedDotTip, Clear)

Ref<ProgressUIManager> ProgressUIManager::instance;

namespace {

Ref<SceneObject> shared(Ref<SceneObject>& tip, const Ref<SceneObject>& prefab,
                        const Ref<SceneObject>& parent) {
  // Gives the tip made earlier, or none when the template or the parent is missing. The reference
  // lets the new copy be stored in the caller's member.
  if (tip || !prefab || !parent) return tip;
  tip = copy(*prefab, &*parent);
  tip->toBack();
  return tip;
}

}  // namespace

Ref<ProgressUIManager> ProgressUIManager::Instance() {
  HOTFIX_VALUE();
  return onlyOne(instance);
}

void ProgressUIManager::createTimerText(Ref<UBuilding> building, Ref<Camera> GUICamera) {
  HOTFIX(this, building, GUICamera);
  if (!timerTextPrefab || !Parent) return;
  SceneObject& label = copy(*timerTextPrefab, &*Parent);
  building->addTimeText(label, GUICamera);
  // addTimeText takes no label for visitors or while the guide awaits ChoseField; the unused copy
  // must not stay behind.
  if (!building->timerText) label.destroy();
}

Ref<SceneObject> ProgressUIManager::getTownTip() {
  HOTFIX_VALUE(this);
  return shared(cTownTip, townTip, Parent);
}

Ref<SceneObject> ProgressUIManager::getRedDotTip() {
  HOTFIX_VALUE(this);
  return shared(cReddotTip, redDotTip, Parent);
}

void ProgressUIManager::Clear() {
  HOTFIX();
  instance = nullptr;
}
