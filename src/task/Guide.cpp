// Which step of the guide comes, and how it is told to the server.
#include "task/Guide.h"

#include <nlohmann/json.hpp>

#include "badges/RedDotSystem.h"
#include "building/UBuildingManager.h"
#include "building/objtext.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/tables/task.h"
#include "engine/button.h"
#include "engine/cover.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "game/Guide.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "market/MarketScene.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/logText.h"
#include "net/send.h"
#include "production/PlantManager.h"
#include "task/EventPenetrate.h"
#include "ui/BaseWindow.h"

MEMBERS(Guide, Component, instance, guiding, operanum, speedUpGuide, GuideId, GuideStep, TargetStart,
        TargetEnd, hasGuide, checkNeedGuide, checkNeedLevelGuide, showGuide, onStepOver, StepOver,
        (finishStep, void(), void(int, int)), finishCG, guidePaused, showGuideCallBcak, hide, reshow, onClick,
        showCG, lockOperation, unlockOperation, changeDragingRaycastMode, setLockState, blink, idle,
        _rawImage, background, arrownode, pointereffectnode, handnode, itemIcon, tipboard, nexttip, NpcNode,
        asideNode, bighead, minihead, guidePlant, tip, asideTip, head, initListener, clearListener, onDataRes,
        Clear, updateTip, EndShowText, showCircleGuide, showRectMask, CreateCircleMask, CreateRectangleMask,
        showGuidePlant, CloseGuidePlant)

using Tarn::CommonVariable;
using GUIDE_ENTRY = CommonVariable::GUIDE_ENTRY;
using Type = BuildingType;

Ref<Guide> Guide::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::GuideListRes, MSG::FinishGuideRes};
constexpr int manyCrops = 6;

enum Flag { Acted = 0, Finished = 1 };
void report(int group, int step, Flag flag) {
  FinishGuideReq request;
  request.set_guideid(group);
  request.set_step(step);
  request.set_flag(flag);
  Net::send(MSG::FinishGuideReq, request);
}

bool isOpen(int window) {
  return bool(MainButtonUi::opened<BaseWindow>(window));
}

Ref<UBuilding> standing(int type) {
  const Ref<UBuilding>* found = UBuildingManager::buildingforTypeDic.get(type);
  return found ? *found : nullptr;
}

}  // namespace

bool Guide::isAt(int group, int step) {
  return guiding && instance && instance->GuideId == group && instance->GuideStep == step;
}

bool Guide::pointsAt(const Ref<SceneObject>& object) {
  return guiding && instance && object && instance->TargetStart == object;
}

// --- What the server knows ---

void Guide::initListener() {
  HOTFIX();
  Tarn::MsgManager::listen(heard, &onDataRes);
}

void Guide::clearListener() {
  HOTFIX();
  Tarn::MsgManager::unlisten(heard, &onDataRes);
}

void Guide::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  if (msg == MSG::FinishGuideRes) return;
  const auto list = event.as<GuideListRes>();
  Loom::QueueOnMainThread([list] { takeIn(*list); });
}

void Guide::takeIn(const GuideListRes& list) {
  for (const GuideInfo& done : list.guides()) guidelist[done.guideid()] = done.step() + 1;
  markRecommendedTasks();
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainTask);
  if (!std::exchange(told, true)) CommonVariable::checkDataInitOver();

  // What the player did when the connection ended, before he could go on.
  const int group = list.preguide().guideid(), step = list.preguide().step();
  if (group < 1) return;
  const auto known = guidelist.find(group);
  if (known == guidelist.end()) {
    guidelist[group] = step;
  } else if (known->second < step + 1) {
    finishStep(group, step);
    known->second = step + 1;
  } else {
    OrlDebug::LogError("你出bug了GuideListRes check guide list" + logText(list));
  }
}

void Guide::finishStep(int group, int step) {
  HOTFIX(group, step);
  report(group, step, Finished);
}

void Guide::finishCG() {
  HOTFIX();
  report(0, 1, Finished);
}

// --- Which groups are still to come ---

bool Guide::hasGuide() {
  HOTFIX_VALUE();
  return !guidelist.empty();
}

bool Guide::checkNeedGuide(int group, int step) {
  HOTFIX_VALUE(group, step);
  if (OrlDebug::IsDebug())
    OrlDebug::Log(str("check guide ", group, " ", step, " ", nlohmann::json(guidelist).dump()));
  const auto next = guidelist.find(group);
  if (next == guidelist.end()) return true;
  if (const int* last = CommonVariable::g_guide_maxstep.get(group)) return *last >= next->second;
  return step >= next->second && next->second != -1;
}

// The level may have been passed while something else was open.
bool Guide::checkNeedLevelGuide(bool force) {
  HOTFIX_VALUE(force);
  using Tarn::UserData;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (main && (UserData::ChgLevel > 0 || force))
    for (int level = UserData::level - 1; level <= UserData::level; ++level)
      if (const std::vector<int>* groups = GuideJsonData::levelGuideDic.get(level))
        for (const int group : *groups)
          if (main->checkGuide(group, 0)) return true;
  UserData::ChgLevel = 0;
  return false;
}

void Guide::markRecommendedTasks() {
  if (const Ref<MainMenuManager> menu = MainMenuManager::instance; menu && menu->recommendTaskGuideRedDot)
    menu->recommendTaskGuideRedDot->setActive(!guidelist.contains(GUIDE_ENTRY::RecommendTASK_GUIDE));
}

// --- A step begins ---

void Guide::showGuide(int group, int step) {
  HOTFIX(this, group, step);
  cancel(&Guide::invokeNext);
  if (std::exchange(GuideId, group) != group) helpedAt = 0;
  guiding = true;
  presented = paused = false;
  waited = 0;
  tries = 0;
  const auto [next, isNew] = guidelist.emplace(group, 1);
  GuideStep = isNew ? 1 : std::max(next->second, step);
  tipboard->setActive(false);
  CloseGuidePlant();
  clearCover();
  if (const auto row = GuideJsonData::getItemData(tableKey(GuideId, GuideStep))) {
    finalstep = row->F_End == 1;
    keystep = row->F_Crux == 1;
    linktonext = row->F_Next_Step != 0;
    // Makes no sense to somebody who has just come back.
    constexpr int onlyInPassing = 2;
    if (row->F_Crux == onlyInPassing && !prelink) return onStepOver(false, false, 99);
    prelink = true;
    isSkip = row->f_Skip_Boot == 1;
    if (isSkip) return onStepOver(false, false, 99);
    if (!prepare()) return;
  }
  showGuideCallBcak();
}

// Opens what the step needs. False when the step is shown later, or not at all.
bool Guide::prepare() {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  const auto present = mine([this] { showGuideCallBcak(); });
  const auto between = [this](int first, int last) { return GuideStep >= first && GuideStep <= last; };
  const auto& crops = PlantManager::cropList;
  if (!main) return true;
  switch (GuideId) {
    case GUIDE_ENTRY::MARKET_GUIDE: {
      if (GuideStep < 2 || MainButtonUi::opened<MarketScene>(WindowType::Market)) return true;
      main->OpenMarket(present);
      return false;
    }
    case GUIDE_ENTRY::Harvest_GUIDE: {
      const Ref<UBuilding> henhouse = standing(Type::danjichang);
      if (!between(10, 12) || !henhouse || isOpen(WindowType::Breed)) return true;
      main->openBreed(henhouse, present);
      return false;
    }
    case GUIDE_ENTRY::NAMING_GUIDE:
      if (main->NameEdit && main->NameEdit->active()) return true;
      main->showNameEdit(true);  // and calls the guide again
      return false;
    case GUIDE_ENTRY::PLANT_GUIDE:
      break;
    default:
      return true;
  }
  if (between(3, 4) && crops.size() >= manyCrops) return showGuide(GuideId, 5), false;
  if (GuideStep == 4) showGuidePlant();
  // Whoever has harvested before he was asked to
  if (between(6, 7) && crops.empty()) return onStepOver(false, false, 99), false;
  const Ref<UBuilding> mill = standing(Type::siliaochang);
  if (GuideStep == 12 && mill && mill->timerText) mill->timerText->show();
  if (!between(16, 18) || !mill || isOpen(WindowType::Factory)) return true;
  main->openFactory(mill, present);
  return false;
}

// --- And ends ---

void Guide::onStepOver(bool needPause, bool force, int Step) {
  HOTFIX(this, needPause, force, Step);
  if (std::exchange(unlock, true)) return;
  GetEv()->setRaycastMode(EventPenetrate::RAYCAST_MODE::block);
  if (finalstep || keystep || force) report(GuideId, force ? Step : GuideStep, Acted);
  if (!needPause) return StepOver();
  paused = true;
  waited = 0;
  guidePaused();
}

void Guide::guidePaused() {
  HOTFIX(this);
  hidePointers();
  clearCover();
  GetEv()->setRaycastMode(EventPenetrate::RAYCAST_MODE::block);
}

void Guide::finishStep() {
  HOTFIX(this);
  if (finalstep || keystep) report(GuideId, GuideStep, Finished);
}

void Guide::StepOver() {
  HOTFIX(this);
  finishStep();
  paused = false;
  clearCover();
  guidelist[GuideId] = ++GuideStep;
  hidePointers();
  if (!finalstep) return checkNextStep();
  if (checkNeedLevelGuide(true)) return;
  unlock = false;
  closeGuide();
}

void Guide::checkNextStep() {
  constexpr float pause = 0.3f;
  tipboard->setActive(false);
  if (!linktonext) return closeGuide();
  cancel(&Guide::invokeNext);
  if (!isSkip) return later(pause, &Guide::invokeNext);
  GetEv()->clearUIBlock();
  GetEv()->setRaycastMode(EventPenetrate::RAYCAST_MODE::block);
  invokeNext();
}

void Guide::invokeNext() {
  unlock = false;
  showGuide(GuideId, GuideStep);
}

void Guide::closeGuide() {
  guiding = speedUpGuide = false;
  TargetStart = TargetEnd = nullptr;
  unlock = paused = false;
  _rawImage->object().setActive(false);
  if (const Ref<UBuildingManager> town = UBuildingManager::instance; town && town->panelBuilding)
    town->panelBuilding->child(1).get<Button>()->interactable = true;
  CommonVariable::firstEvent = false;
  GetEv()->clearUIBlock();
}

void Guide::Clear() {
  HOTFIX();
  guidelist.clear();
  guiding = told = speedUpGuide = false;
  operanum = 0;
}

// --- Nobody is left alone with a step that he can't do ---

// What the step points at is there, or what grows will bring it.
bool Guide::goesWell() const {
  const auto& crops = PlantManager::cropList;
  const auto ripe = [](const Ref<SceneObject>& crop) { return crop->get<CropManager>()->canHarvest; };
  const bool grows = GuideId == GUIDE_ENTRY::PLANT_GUIDE && (GuideStep == 4 || GuideStep == 6) &&
                     crops.size() >= manyCrops && std::ranges::none_of(crops, ripe);
  if (grows || waiting(&Guide::invokeNext)) return true;
  if (!presented || paused) return false;
  if (guideMode == GUIDE_MODE::MSG) return true;
  const bool there =
      TargetStart && TargetStart->activeInScene() && (guideMode != GUIDE_MODE::DRAG || TargetEnd);
  return there && (guideMode == GUIDE_MODE::WAIT || draging || reachable());
}

void Guide::watch(float seconds) {
  constexpr float forWindow = 5, forServer = 8;
  constexpr int patience = 5;
  if (presented && guideMode == GUIDE_MODE::BUTTON_TAP && TargetStart)
    for (const Touch& touch : Input::touches())
      tries +=
          touch.phase == TouchPhase::Ended &&
          std::ranges::any_of(Input::under(touch.at), [&](auto& hit) { return hit->isInside(*TargetStart); });
  if (tries >= patience) return StepOver();
  const float before = waited;
  waited = goesWell() ? 0 : waited + seconds;
  if (waited > (paused ? forServer : forWindow)) return help();
  // It may only be late.
  if (presented && !paused && waited > 0 && int(waited * 2) != int(before * 2)) showGuideCallBcak();
}

// First the player goes back to where the last thing that he was shown is still to be seen. When that leads
// nowhere, the step is left out.
void Guide::help() {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  unlock = false;
  waited = 0;
  if (std::exchange(paused, false)) return showGuide(GuideId, GuideStep);
  if (GuideStep <= helpedAt) return StepOver();
  helpedAt = GuideStep;
  OrlDebug::Log(str("the guide goes back from ", GuideId, "_", GuideStep));
  if (main) main->CloseAllWnd(), main->CloseOtherWnd();
  for (int step = GuideStep; --step > 0;) {
    const auto row = GuideJsonData::getItemData(tableKey(GuideId, step));
    if (row) findTargets(*row);
    if (!row || !TargetStart) continue;
    guidelist[GuideId] = step;
    return showGuide(GuideId, step);
  }
  closeGuide();
}
