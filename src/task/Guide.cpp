#include "task/Guide.h"

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/object.h"
#include "game/Guide.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"

Ref<Guide> Guide::instance;

MEMBERS(Guide, Component, instance, guiding, GuideId, GuideStep, TargetStart, onStepOver, StepOver,
        finishStep, hide, reshow, lockOperation, unlockOperation)

bool Guide::isAt(int group, int step) {
  return guiding && instance && instance->GuideId == group && instance->GuideStep == step;
}

bool Guide::pointsAt(const Ref<SceneObject>& object) {
  return guiding && instance && object && instance->TargetStart == object;
}

void Guide::onStepOver(bool needPause, bool force, int Step) {
  HOTFIX(this, needPause, force, Step);
  OrlDebug::Log("there is no guide whose step could end yet");
}

void Guide::StepOver() {
  HOTFIX(this);
  OrlDebug::Log("there is no guide that could go on yet");
}

void Guide::finishStep() {
  HOTFIX(this);
  OrlDebug::Log("there is no guide whose step could be finished yet");
}

void Guide::hide() {
  HOTFIX(this);
}

void Guide::reshow() {
  HOTFIX(this);
}

void Guide::lockOperation() {
  HOTFIX(this);
  OrlDebug::Log("no guide can lock the player's clicks yet");
}

void Guide::unlockOperation() {
  HOTFIX(this);
}

void Guide::initListener() {
  HOTFIX();
  Tarn::MsgManager::AddListener(MSG::GuideListRes, &onDataRes);
}

void Guide::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  if (msg != MSG::GuideListRes) return;
  for (const GuideInfo& done : event.as<GuideListRes>()->guides()) guidelist[done.guideid()] = done.step();
  if (!std::exchange(told, true)) Tarn::CommonVariable::checkDataInitOver();
}

void Guide::Clear() {
  HOTFIX();
  guidelist.clear();
  guiding = told = speedUpGuide = false;
  operanum = 0;
}
