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
#include "core/parse.h"
#include "core/tables/task.h"
#include "engine/cover.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "engine/time.h"
#include "game/Guide.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/logText.h"
#include "net/send.h"
#include "production/PlantManager.h"
#include "task/EventPenetrate.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

MEMBERS(Guide, Component, instance, guiding, guidelist, operanum, speedUpGuide, GuideId, GuideStep,
        TargetStart, TargetEnd, hasGuide, checkNeedGuide, checkNeedLevelGuide, showGuide, onStepOver,
        StepOver, (finishStep, void(), void(int, int)), finishCG, guidePaused, showGuideCallBcak, hide,
        reshow, onClick, showCG, lockOperation, unlockOperation, changeDragingRaycastMode, setLockState,
        blink, idle, _rawImage, background, arrownode, pointereffectnode, handnode, itemIcon, tipboard,
        nexttip, NpcNode, asideNode, bighead, minihead, guidePlant, tip, asideTip, head, initListener,
        clearListener, onDataRes, Clear, updateTip, EndShowText, showCircleGuide, showRectMask,
        CreateCircleMask, CreateRectangleMask, showGuidePlant, CloseGuidePlant, closeGuide, checkNextStep,
        invokeNext, ShowText, showDragTarget, GetEv)

using Tarn::CommonVariable;
using GUIDE_ENTRY = CommonVariable::GUIDE_ENTRY;
using Type = BuildingType;

Ref<Guide> Guide::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::GuideListRes, MSG::FinishGuideRes, MSG::TipRes};

// Groups and steps since the login. A broken line may have lost some.
std::set<std::pair<int, int>> finished;
constexpr double forAnswer = 8;  // seconds
double paysUntil = 0;            // what the last one brings may still be on its way

enum Flag { Acted = 0, Finished = 1 };
void report(int group, int step, Flag flag) {
  paysUntil = Clock::seconds() + forAnswer;
  if (flag == Finished) finished.emplace(group, step);
  FinishGuideReq request;
  request.set_guideid(group);
  request.set_step(step);
  request.set_flag(flag);
  Net::send(request);
}

// The server pays for a step when it hears of it, and often that opens the next lesson.
void reportLost(const GuideListRes& list) {
  std::map<int, int> heard;
  for (const GuideInfo& done : list.guides()) heard[done.guideid()] = done.step();
  for (const auto& [group, step] : finished) {
    if (step <= heard[group]) continue;
    report(group, step, Finished);
    int& next = Guide::guidelist[group];
    next = std::max(next, step + 1);
  }
}

// "Placed=105": what stands before its number, and that one, 0 where it is missing.
std::pair<std::string, int> numbered(const std::string& text) {
  const auto parts = split(text, '=');
  return {parts[0], parts.size() > 1 ? wholeNumber(parts[1]).value_or(0) : 0};
}

// Whether a column names the act: "Opened=14;Named".
bool names(const std::string& column, Act act, int what) {
  return std::ranges::any_of(split(column, ';'), [&](const std::string& one) {
    return one == enumName(act) || one == str(enumName(act), "=", what);
  });
}

std::vector<std::pair<Act, int>> actsIn(const std::string& column) {
  std::vector<std::pair<Act, int>> acts;
  for (const std::string& one : split(column, ';')) {
    const auto [name, what] = numbered(one);
    if (const auto act = enumValue<Act>(name)) acts.emplace_back(*act, what);
  }
  return acts;
}

// The acts that end a step or make it pointless.
std::vector<std::pair<Act, int>> actsOf(const GuideJsonData& step) {
  return actsIn(str(step.F_Past, ';', step.F_Act));
}

// The server keeps it, and the lesson goes on behind it after a new login.
bool isKept(const GuideJsonData& step) {
  return step.F_Crux == 1 || step.F_End == 1;
}

// The server may have refused what the player was taken to have done when he left.
bool isMissing(const GuideJsonData& step) {
  return std::ranges::any_of(actsIn(step.F_Act), [](const auto& one) {
    const auto [act, what] = one;
    if (act == Act::Started && isSeen(Act::Ready, what)) return false;
    return (act == Act::Placed || act == Act::Repaired || act == Act::Started) && !isSeen(act, what);
  });
}

Ref<UBuilding> standing(int type) {
  const Ref<UBuilding>* found = UBuildingManager::buildingforTypeDic.get(type);
  return found ? *found : nullptr;
}

}  // namespace

bool Guide::pointsAt(const Ref<SceneObject>& object) {
  return guiding && instance && object && instance->TargetStart == object;
}

void Guide::enter(State next) {
  state = next;
  hurriedUntil = 0;
  guiding = next != State::None && next != State::Aside;
}

// --- What the player does ---

bool Guide::awaits(Act act, int what) {
  return guiding && instance && instance->asksFor(act, what);
}

bool Guide::asksFor(Act act, int what) const {
  return row && state != State::None && state != State::Passing && names(row->F_Act, act, what);
}

bool Guide::did(Act act, int what) {
  if (Tarn::UserData::IsVisitor) return false;  // what gets ready or ripe there is another one's
  const bool goesOn = instance && (instance->state != State::Aside || instance->mayFollow(act));
  const bool over = goesOn && instance->hears(act, what);
  learn(act, what);
  if (goesOn) instance->catchUp();
  return over;
}

bool Guide::hears(Act act, int what) {
  if (asksFor(act, what)) return state == State::Asked ? StepOver() : onStepOver(), true;
  if (leap(act, what)) return true;
  if (act == Act::Closed) lost = true;
  // The player may leave what a lesson has opened.
  if (act == Act::Closed && state == State::Shown && what == ownWindow().first) stepAside();
  return false;
}

void Guide::asked(Act act, int what) {
  if (instance && instance->state == State::Aside && instance->asksFor(act, what))
    instance->hurriedUntil = Clock::seconds() + forAnswer;
  if (!awaits(act, what)) return;
  instance->tipboard->setActive(false);
  instance->CloseGuidePlant();
  instance->onStepOver(true);
}

void Guide::touched(const Ref<SceneObject>& object) {
  if (instance && object && instance->TargetStart == object) instance->onStepOver();
}

void Guide::refused() {
  const bool asks = guiding && instance && instance->row && !instance->row->F_Act.empty();
  if (asks && Clock::seconds() > paysUntil) instance->stepAside();
}

// With a tip, instead of the answer.
void Guide::refusedByServer() {
  if (instance && instance->state == State::Asked) instance->stepAside();
}

bool Guide::keepsWindow() {
  return guiding && instance && instance->row && instance->row->F_Stay;
}

bool Guide::teaches(int group) {
  return instance && instance->state != State::None && instance->GuideId == group;
}

// What the player does without its lesson needs no teaching any more. Looking into a window isn't enough, and
// buildings are completed by themselves.
void Guide::learn(Act act, int what) {
  if (act == Act::Opened || act == Act::Closed || act == Act::Completed) return;
  for (const auto& [group, next] : guidelist) {
    if (guiding && instance && instance->GuideId == group) continue;
    int step = next;
    for (auto row = GuideJsonData::getItemData(tableKey(group, step)); row;
         row = GuideJsonData::getItemData(tableKey(group, ++step)))
      if (isKept(*row) && names(row->F_Act, act, what)) {
        passTo(group, step + 1);
        break;
      }
  }
}

// The server pays for all that is passed on the way.
void Guide::passTo(int group, int next) {
  for (int& step = guidelist[group]; step < next; ++step)
    if (const auto row = GuideJsonData::getItemData(tableKey(group, step)); row && isKept(*row))
      report(group, step, Finished);
}

// Whoever is ahead of the lesson goes on behind the steps that ask for what he has done.
bool Guide::leap(Act act, int what) {
  const auto isPassed = [&](const GuideJsonData& step) {
    return names(step.F_Past, act, what) || names(step.F_Act, act, what);
  };
  if (!row || state == State::None || state == State::Passing || !isPassed(*row)) return false;
  int next = GuideStep;
  for (auto step = row; step && isPassed(*step);)
    step = GuideJsonData::getItemData(tableKey(GuideId, ++next));
  passTo(GuideId, next);
  goOn(next);
  return true;
}

// So does a lesson that has stepped aside.
bool Guide::catchUp() {
  if (state != State::Aside || guidelist[GuideId] <= GuideStep) return false;
  goOn(guidelist[GuideId]);
  return true;
}

void Guide::goOn(int step) {
  enter(State::Passing);
  showGuide(GuideId, step);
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
  if (msg == MSG::FinishGuideRes) return void(paysUntil = 0);
  if (msg == MSG::TipRes) return Loom::QueueOnMainThread(&Guide::refusedByServer);
  const auto list = event.as<GuideListRes>();
  Loom::QueueOnMainThread([list] { takeIn(*list); });
}

void Guide::takeIn(const GuideListRes& list) {
  for (const GuideInfo& done : list.guides()) guidelist[done.guideid()] = done.step() + 1;
  reportLost(list);
  markRecommendedTasks();
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainTask);
  if (!std::exchange(told, true)) CommonVariable::checkDataInitOver();
  takeUp(list);
  if (instance && guiding) instance->lineIsBack();
}

// The answer for which a step waits may have been lost.
void Guide::lineIsBack() {
  lost = true;
  ledBack.clear();
  if (state == State::Asked) goOn(GuideStep);
}

// What the player did when the connection ended, before he could go on.
void Guide::takeUp(const GuideListRes& list) {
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

// Where the lesson goes on after a login.
int Guide::stepAtLogin() const {
  int step = GuideStep;
  const auto begins = [&] {
    const auto before = GuideJsonData::getItemData(tableKey(GuideId, step - 1));
    return !before || (isKept(*before) && !isMissing(*before));
  };
  while (!begins()) --step;
  return step;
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
  if (resting.contains(group)) return false;
  const auto next = guidelist.find(group);
  if (next == guidelist.end()) return true;
  if (const int* last = CommonVariable::g_guide_maxstep.get(group)) return *last >= next->second;
  return step >= next->second && next->second != -1;
}

// The level may have been passed while something else was open.
bool Guide::checkNeedLevelGuide(bool force) {
  HOTFIX_VALUE(force);
  using Tarn::UserData;
  if ((UserData::ChgLevel > 0 || force) && beginFrom(UserData::level - 1)) return true;
  UserData::ChgLevel = 0;
  return false;
}

bool Guide::beginFrom(int level) {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  for (; main && level <= Tarn::UserData::level; ++level)
    if (const std::vector<int>* groups = GuideJsonData::levelGuideDic.get(level))
      for (const int group : *groups)
        if (main->checkGuide(group, 0)) return true;
  return false;
}

// Whether its next step will be done by itself.
bool Guide::waitsForTime(int group) {
  const auto next = GuideJsonData::getItemData(tableKey(group, guidelist[group]));
  return next && std::ranges::any_of(actsOf(*next),
                                     [](const auto& one) { return comesByItself(one.first, one.second); });
}

void Guide::explain(int group) {
  if (!guiding && checkNeedGuide(group, 0) && MainButtonUi::_instance)
    MainButtonUi::_instance->invokeTriggerGuide(group);
}

void Guide::markRecommendedTasks() {
  if (const Ref<MainMenuManager> menu = MainMenuManager::instance; menu && menu->recommendTaskGuideRedDot)
    menu->recommendTaskGuideRedDot->setActive(!guidelist.contains(GUIDE_ENTRY::RecommendTASK_GUIDE));
}

// --- A step begins ---

void Guide::showGuide(int group, int step) {
  HOTFIX(this, group, step);
  cancel(&Guide::invokeNext);
  if (!guiding) prelink = false;
  enter(State::Opening);
  GuideId = group;
  waited = 0;
  const auto [next, isNew] = guidelist.emplace(group, 1);
  GuideStep = isNew ? 1 : std::max(next->second, step);
  tipboard->setActive(false);
  CloseGuidePlant();
  clearCover();
  row = GuideJsonData::getItemData(tableKey(GuideId, GuideStep));
  if (row) {
    finalstep = row->F_End == 1;
    keystep = row->F_Crux == 1;
    linktonext = row->F_Next_Step != 0;
    // Makes no sense to somebody who has just come back.
    constexpr int onlyInPassing = 2;
    if (row->F_Crux == onlyInPassing && !prelink) return onStepOver();
    prelink = true;
    isSkip = row->f_Skip_Boot == 1;
    if (isSkip) return onStepOver();
  }
  present();
}

// Whatever has become of the town and its windows since the step began.
void Guide::present() {
  enter(State::Opening);
  if (!row || (!isPast() && prepare())) showGuideCallBcak();
}

// The player has done before what the step asks for. A window that the step opens has still to be closed.
bool Guide::isPast() {
  return std::ranges::any_of(actsOf(*row), [this](const auto& one) {
    const auto [act, what] = one;
    const bool closesOwn = act == Act::Closed && !row->F_Window.empty();
    return !closesOwn && isSeen(act, what) && leap(act, what);
  });
}

// Its number, and the type of the building for which it is opened.
std::pair<int, int> Guide::ownWindow() const {
  const auto [number, type] = numbered(row->F_Window);
  return {wholeNumber(number).value_or(0), type};
}

// Whether any step of the lesson opens it, needs it or closes it.
bool Guide::speaksOf(int window) const {
  const auto speaks = [window](const GuideJsonData& step) {
    return numbered(step.F_Window).first == str(window) || names(step.F_Act, Act::Opened, window) ||
           names(step.F_Act, Act::Closed, window);
  };
  for (int step = 1;; ++step) {
    const auto one = GuideJsonData::getItemData(tableKey(GuideId, step));
    if (!one || speaks(*one)) return bool(one);
  }
}

// Opens what the step needs. False when the step is shown later.
bool Guide::prepare() {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main) return true;
  const auto opened = mine([this] {
    if (state == State::Opening && !isPast()) showGuideCallBcak();
  });
  const bool naming = GuideId == GUIDE_ENTRY::NAMING_GUIDE && Tarn::UserData::townName.empty();
  if (naming && !(main->NameEdit && main->NameEdit->active())) {
    main->showNameEdit(true);  // and calls the guide again
    return false;
  }
  // Seeds and sickle lie over the town.
  const bool sows = names(row->F_Act, Act::Sowed, 0), reaps = names(row->F_Act, Act::Harvested, 0);
  if (sows) showGuidePlant();
  if (!sows && !reaps && main->plant && main->plant->active()) main->closePlant();
  const Ref<SceneObject> site = targetOf(row->F_UITarget);
  if (const UBuilding* building = site ? site->get<UBuilding>() : nullptr)
    if (building->timerText && building->state == UBuilding::Working) building->timerText->show();

  const auto [window, type] = ownWindow();
  const Ref<UBuilding> place = standing(type);
  const bool opens =
      place && (window == WindowType::UnlockWindow ? place->isShut() : place->state == UBuilding::Idle);
  if (!opens || isSeen(Act::Opened, window) || !main->checkNoneWindow()) return true;
  if (window == WindowType::Market)
    main->OpenMarket(opened);
  else
    main->InitWindow(window, place, opened);
  return false;
}

// --- And ends ---

void Guide::onStepOver(bool needPause, bool force, int Step) {
  HOTFIX(this, needPause, force, Step);
  if (state == State::None || state == State::Asked || state == State::Passing) return;
  if (finalstep || keystep || force) report(GuideId, force ? Step : GuideStep, Acted);
  if (!needPause) return StepOver();
  enter(State::Asked);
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
  enter(State::Passing);
  lost = lost && row->F_Class == GUIDE_MODE::MSG;  // a text that was read brings no window back
  guidePaused();
  guidelist[GuideId] = ++GuideStep;
  if (!finalstep) return checkNextStep();
  if (!checkNeedLevelGuide(true)) closeGuide();
}

void Guide::checkNextStep() {
  HOTFIX(this);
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
  HOTFIX(this);
  showGuide(GuideId, GuideStep);
}

void Guide::closeGuide() {
  HOTFIX(this);
  enter(State::None);
  TargetStart = TargetEnd = nullptr;
  ledBack.clear();
  _rawImage->object().setActive(false);
  freeTown();
  CommonVariable::firstEvent = false;
}

void Guide::freeTown() {
  speedUpGuide = false;
  GetEv()->clearUIBlock();
}

void Guide::Clear() {
  HOTFIX();
  guidelist.clear();
  resting.clear();
  offers.clear();
  finished.clear();
  guiding = told = speedUpGuide = false;
  operanum = 0;
}
