// A step that can't be done holds nobody up: its lesson steps aside, and comes back.
#include "task/Guide.h"

#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/tables/task.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/time.h"
#include "main/MainButtonUi.h"
#include "net/NetManager.h"
#include "net/news.h"
#include "production/CropManager.h"
#include "production/PlantManager.h"
#include "social/TalkManager.h"
#include "task/EventPenetrate.h"
#include "ui/BaseWindow.h"

namespace {

constexpr float patience = 5, forServer = 8;  // seconds, for what should be there, and for an answer

// Whether the part of a second is over in which something is looked at again.
bool isTime(float before, float now, float pause) {
  return int(before / pause) != int(now / pause);
}

// Seeds were sown, and nothing is ripe yet.
bool cropsGrow() {
  const auto ripe = [](const Ref<SceneObject>& crop) { return crop->get<CropManager>()->canHarvest; };
  return PlantManager::allSown() && std::ranges::none_of(PlantManager::cropList, ripe);
}

}  // namespace

void Guide::watch(float seconds) {
  const bool cut = Net::Connection::socket() && !Net::lineStands();
  if (cut || !MainButtonUi::_instance) return void(waited = inVain = freeFor = 0);
  // What a lesson speaks of is at home, and what stands in another one's town says nothing of how far it is.
  if (Tarn::UserData::IsVisitor) {
    if (guiding) stepAside();
    return _rawImage->object().setActive(false);
  }
  if (guiding) return freeFor = 0, urge(seconds);
  if (state == State::Aside) waitAside(seconds);
  offer(seconds);
}

// What stands still for some seconds may be led back to; else it steps aside.
void Guide::urge(float seconds) {
  watchTouches(seconds);
  const bool well = goesWell();
  const float before = std::exchange(waited, well ? 0 : waited + seconds);
  if (isRefused()) return stepAside();
  if (waited > (state == State::Asked ? forServer : patience)) return goBack() ? void() : stepAside();
  // It may only be late.
  const bool mayCome = state == State::Shown || state == State::Opening;
  if (!well && mayCome && isTime(before, waited, state == State::Shown ? 0.5f : patience / 2)) present();
}

// A step goes well while its target can be touched. Crops that still grow are waited for.
bool Guide::goesWell() const {
  if (state == State::Passing) return true;
  if ((awaits(Act::Sowed) || awaits(Act::ChoseCrops)) && cropsGrow()) return true;
  if (state != State::Shown) return false;
  if (guideMode == GUIDE_MODE::MSG) return true;
  const bool there =
      TargetStart && TargetStart->activeInScene() && (guideMode != GUIDE_MODE::DRAG || TargetEnd);
  return there && (guideMode == GUIDE_MODE::WAIT || draging || reachable());
}

// Notices when the player does what he is told, and nothing comes of it.
void Guide::watchTouches(float seconds) {
  const auto onTarget = [this](const Touch& touch) {
    return touch.phase == TouchPhase::Began && !touch.stray && touch.hit && touch.hit->isInside(*TargetStart);
  };
  const int grown = int(PlantManager::cropList.size());
  const bool goesOn = std::exchange(crops, grown) != grown;
  if (state != State::Shown || goesOn || tried != TargetStart) tries = 0;
  inVain = tries ? inVain + seconds : 0;
  if (!TargetStart || vanIsAway() || std::ranges::none_of(Input::touches(), onTarget)) return;
  tried = TargetStart;
  ++tries;
}

// Everybody hits a button, but a drag may miss. Whoever only waits may do so, unless he can't leave.
bool Guide::isRefused() const {
  const int enough = guideMode == GUIDE_MODE::DRAG ? 3 : 1;
  return (guideMode != GUIDE_MODE::WAIT || keepsWindow()) && tries >= enough && inVain > patience;
}

// What a step needs may have gone with its window, or an answer with the line. The lesson goes on where a new
// login would take it up, but not twice for the same step.
bool Guide::goBack() {
  const int step = stepAtLogin();
  if (!lost || step == GuideStep || !ledBack.insert(GuideStep).second) return false;
  prelink = false;
  guidelist[GuideId] = step;
  showGuide(GuideId, step);
  return true;
}

// --- Aside ---

// The player is free, and may do in his own way what the lesson asks for. She stays, and points at it.
void Guide::stepAside() {
  OrlDebug::Log(str("the guide steps aside at ", GuideId, "_", GuideStep));
  cancel(&Guide::invokeNext);
  enter(State::Aside);
  resting.insert(GuideId);
  guidelist[GuideId] = stepAtLogin();
  waited = 0;
  tries = 0;
  freeTown();
  tell();
  demonstrate();
}

bool Guide::mayGoOn() const {
  const int own = ownWindow().first;
  return MainButtonUi::_instance->isIdle() || (own && isSeen(Act::Opened, own));
}

// What he does himself she follows at once, unless he has gone on to something else when the answer comes:
// what is left out then can still be seen, or asked for, when he is idle.
bool Guide::mayFollow(Act act) const {
  const Ref<SceneObject> seeds = MainButtonUi::_instance->plant;
  const bool sows = act == Act::Sowed && seeds && seeds->active();
  if (isDoneByTime(act) && !sows && Clock::seconds() > hurriedUntil) return mayGoOn();
  return act == Act::BuildMenuOpened || !isElsewhere();
}

// He builds, talks, or has only windows open that the lesson doesn't speak of.
bool Guide::isElsewhere() const {
  if (MainButtonUi::_instance->builds()) return true;
  bool reads = TalkManager::isShowIng;  // or it lies below a window
  for (const auto& [type, window] : MainButtonUi::Window) {
    if (!window || !window->object().active()) continue;
    if (speaksOf(type)) return false;
    reads = true;
  }
  return reads;
}

// She stays wherever the target can be seen. Time, or a tap somewhere else, may do what she asks for.
void Guide::waitAside(float seconds) {
  const float before = std::exchange(waited, waited + seconds);
  if (isTime(before, waited, 0.5f)) {
    if (mayGoOn() && (catchUp() || isPast())) return;
    if (!inSight()) findTargets(*row);
    if (!demonstration.running()) demonstrate();
  }
  _rawImage->object().setActive(!hiding && inSight());
}

// Once nothing has asked for the player for a while, the first lesson that is due begins, also one that has
// stepped aside.
void Guide::offer(float seconds) {
  constexpr float aWhile = 10;
  constexpr int atMost = 3;
  if (MainButtonUi::_instance->isBusy() || _rawImage->object().active()) return void(freeFor = 0);
  const float before = std::exchange(freeFor, freeFor + seconds);
  if (before >= aWhile || freeFor < aWhile) return;
  std::erase_if(resting, [](int lesson) { return !waitsForTime(lesson) && offers[lesson]++ < atMost; });
  beginFrom(1);
}
