// A cast: the hook goes down, something bites, and the player has four pulls to bring it out.
#include "minigame/fishing/FishingWindow.h"

#include <random>

#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/tables/activity.h"
#include "engine/button.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Fishing.pb.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "net/send.h"

namespace {

constexpr int pulls = 4, landed = 100;
constexpr float areaMaxLength = 688;  // from the middle of the bar to the end of the marker's way
constexpr float gauge[] = {0, 0.24f, 0.45f, 0.58f, 1};  // by the pulls that are left

}  // namespace

void FishingWindow::OnClickPull() {
  HOTFIX(this);
  if (fishingState == FishingState::Idle) RequestFishing();
}

void FishingWindow::RequestFishing() {
  HOTFIX(this);
  FishingReadyReq request;
  request.set_rodid(currentRodId);
  request.set_baitid(currentBaitId);
  cast.send(request);
}

void FishingWindow::Pull() {
  HOTFIX(this);
  cast.answered();
  untold = false;
  if (!currentRodSpine) return;
  hidePull();
  baitList->setActive(false);
  btnNode->setActive(false);
  btnPull->object().setActive(false);
  btnPullOut->object().setActive(true);
  btnPullOut->interactable = false;
  chanceNode->setActive(true);
  currentRodSpine->play("a_yugan/pulldown");
  fishingState = FishingState::Waiting;
}

void FishingWindow::rodDone(Figure& rod, const std::string& animation) {
  if (animation == "a_yugan/pulldown") return rod.play("a_yugan/wait");
  if (animation != "a_yugan/wait") return;
  rod.play("a_yugan/pull", true);
  progressNode->setActive(true);
  btnPullOut->interactable = true;
  fishingState = FishingState::Pull;
  ShowPowerArea();
}

// --- The marker ---

void FishingWindow::ShowPowerArea() {
  HOTFIX(this);
  static std::mt19937 chance{std::random_device()()};
  powerNode->setActive(true);
  powerArea->setActive(true);
  Tween::stop(*powerArea);
  Vec3 place = powerArea->position();
  place.x = std::uniform_real_distribution(-areaMaxLength, areaMaxLength)(chance);
  powerArea->setPosition(place);
  direct = place.x > 0 ? 1 : -1;
  StartAreaMove();
}

// Better rods have a slower one.
void FishingWindow::StartAreaMove() {
  HOTFIX(this);
  constexpr float step = 0.1f;  // seconds
  const auto rod = RodJsonData::getItemData(currentRodId);
  if (!rod) return OrlDebug::LogError(str("the rod ", currentRodId, " has no speed"));
  Tween::move(*powerArea, {direct * float(rod->parameter01) * step, 0, 0}, step)
      .relative()
      .ease(Ease::Linear)
      .then(mine([this] {
        const float x = powerArea->position().x;
        if (x < -areaMaxLength) direct = 1;
        if (x > areaMaxLength) direct = -1;
        StartAreaMove();
      }));
}

// --- Pulling ---

void FishingWindow::OnClickPullOut() {
  HOTFIX(this);
  if (fishingState != FishingState::Pull || pullOutChance < 1) return;
  --pullOutChance;
  int verdict = 0;
  pullProgress = std::min(pullProgress + CheckPullOutRate(verdict), landed);
  UpdateChanceTip();
  progressNum->setText(str(pullProgress, "%"));
  Tween::stop(*progressImg);
  Tween::fill(progressImg, float(pullProgress) / landed, 0.2f);
  if (pullProgress == landed || pullOutChance < 1) {
    btnPullOut->interactable = false;
    land(pullProgress == landed);
  } else {
    PullCD();
  }
  ShowPullTip(verdict);
}

void FishingWindow::land(bool fish) {
  fishingState = FishingState::PullOut;
  FishingResultReq request;
  request.set_result(fish);
  landing.send(request);
  pulled = true;
  untold = fish;
}

int FishingWindow::CheckPullOutRate(int& index) {
  HOTFIX_VALUE(this, index);
  constexpr int points[] = {50, 25, 0};
  const float off = std::abs(powerArea->position().x);
  for (index = 0; index < int(checkArea.size()); ++index)
    if (off < checkArea[size_t(index)]->size().x / 2) break;
  return points[index];
}

void FishingWindow::UpdateChanceTip() {
  HOTFIX(this);
  if (pullOutChance >= 0 && pullOutChance <= pulls) chanceTip->fillAmount = gauge[pullOutChance];
}

void FishingWindow::ShowPullTip(int index) {
  HOTFIX(this, index);
  constexpr int missed = 2;
  for (const Ref<Image>& tip : pullTipList) tip->object().setActive(false);
  if (index < 0 || index >= int(pullTipList.size())) return;
  Image& tip = *pullTipList[size_t(index)];
  SceneObject& object = tip.object();
  Tween::stop(object);
  object.setActive(true);
  object.setScale(0);
  tip.color = Color{};
  Sequence show(tip);
  if (index == missed)
    show.append(Tween::scale(object, 1, 0.2f)).append(Tween::scale(object, 1.01f, 0.3f));
  else
    show.append(Tween::scale(object, 1.5f, 0.2f))
        .append(Tween::scale(object, 0.9f, 0.2f))
        .append(Tween::scale(object, 1, 0.2f));
  show.append(Tween::opacity(Ref<Image>(tip), 0, 0.5f)).call([&object] { object.setActive(false); });
}

Routine FishingWindow::PullCD() {
  HOTFIX_ROUTINE(this);
  btnPullOut->interactable = false;
  co_await seconds(1);
  btnPullOut->interactable = true;
}

// --- The catch ---

Row<ItemJsonData> FishingWindow::caught(const FishingResultRes& res) {
  for (const int id : res.item())
    if (const auto row = ItemJsonData::getItemData(id)) return row;
  return {};
}

void FishingWindow::ShowResult(Shared<const FishingResultRes> frRes) {
  HOTFIX(this, frRes);
  landing.answered();
  untold = false;
  for (const int id : frRes->item())
    if (const auto row = ItemJsonData::getItemData(id)) {
      fishList[id] = row->quality;
      OrlDebug::Log(str("==========> on fish get:", id, " ", row->quality));
    }
  if (!std::exchange(pulled, false)) return;  // so late that the player has gone on
  Tween::stop(*powerArea);
  btnPullOut->interactable = false;
  if (!caught(*frRes)) {
    if (currentRodSpine) currentRodSpine->play("a_yugan/pullup");
    ToReset(1, nullptr, nullptr, 0);
    return;
  }
  const Action celebrate = [frRes] {
    if (MainButtonUi::_instance) MainButtonUi::_instance->showBonusTip(frRes);
  };
  ToReset(1, celebrate, mine([this, frRes] { PullOut(frRes); }), 1);
}

Routine FishingWindow::ToReset(float time, Action callback, Action precall, float pretime) {
  HOTFIX_ROUTINE(this, time, callback, precall, pretime);
  if (pretime > 0) {
    co_await seconds(pretime);
    if (precall) precall();
  }
  co_await seconds(time);
  ResetRod();
  if (callback) callback();
}

void FishingWindow::PullOut(Shared<const FishingResultRes> fishRes) {
  HOTFIX(this, fishRes);
  constexpr int glassRod = 7007;
  constexpr float depth = 260, rises = 0.45f;
  clearHook();
  const auto row = caught(*fishRes);
  if (SceneObject* figure = row ? AssetsManager::LoadFishSpinePrefab(row->id, row->F_spine) : nullptr) {
    SceneObject& caught = copy(*figure, currentRodId == glassRod ? &*hookNodeGlass : &*hookNode);
    fish = caught;
    caught.setActive(true);
    if (Figure* moves = caught.get<Figure>()) moves->play("animation/pull", true);
    const Vec3 hook = caught.position();
    caught.setPosition(hook - Vec3{0, depth, 0});
    Tween::move(caught, hook, rises).ease(Ease::OutBack);
  }
  currentRodSpine->play("a_yugan/pullup");
}

void FishingWindow::ResetRod() {
  HOTFIX(this);
  pulled = false;
  hidePull();
  clearHook();
  btnNode->setActive(true);
  btnPull->object().setActive(true);
  if (currentRodSpine) currentRodSpine->play("a_yugan/idle", true);
  fishingState = FishingState::Idle;
}

// As before a cast.
void FishingWindow::hidePull() {
  Tween::stop(*powerArea);
  Tween::stop(*progressImg);
  pullOutChance = pulls;
  pullProgress = 0;
  progressNum->setText("0%");
  progressImg->fillAmount = 0;
  UpdateChanceTip();
  for (SceneObject* part : {&*progressNode, &*powerNode, &*powerArea, &*chanceNode, &btnPullOut->object()})
    part->setActive(false);
  for (const Ref<Image>& tip : pullTipList) tip->object().setActive(false);
}

void FishingWindow::clearHook() {
  hookNode->destroyChildren();
  hookNodeGlass->destroyChildren();
  fish = nullptr;
}
