#include "building/UbuildingSpineManager.h"

#include <algorithm>

#include "building/UBuildingFarmer.h"
#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/chance.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "net/NetManager.h"
#include "net/messageValue.h"

MEMBERS(UbuildingSpineManager, Component, skeletonAnimation, animals, actions, codeType, buildingType, level,
        baseBlankTime, showBorn, SwitchAnimation, BuilingUp, BuilingDown, ShowSpineNode, IsSpineShowing,
        UpdateFarmSpineAnimation, ShowFarmer, updateTime)

using Code = Tarn::CommonVariable::BUILDING_CODE;
using Type = BuildingType;

namespace {

constexpr const char *idle = "animation/idle", *closeTheEyes = "animation/closetheeyes";
constexpr int surprising = 3;  // a further code type

SceneObject* workerOf(const SceneObject& figure) {
  return figure.find("worker");
}

bool hasFarmer(int field) {
  const Ref<UBuilding> building = UBuildingManager::building(field);
  const SceneObject* worker = building && building->spineObj ? workerOf(*building->spineObj) : nullptr;
  return worker && worker->active();
}

// The animation of an animal that shows how two places of a farm are getting on.
const char* doing(int a, int b, int type) {
  using Manager = UbuildingSpineManager;
  if (std::max(a, b) == Manager::Finished) return "animation/end";
  if (std::max(a, b) <= Manager::Empty) return idle;
  if (type != Type::yangzhuchang && type != Type::roujichang && type != Type::yangyangchang)
    return "animation/making";
  return std::max(a, b) == Manager::HalfDone ? "animation/making_b" : "animation/making_a";
}

}  // namespace

void UbuildingSpineManager::showBorn(std::vector<std::string> actions, int codeType, int buildingType) {
  HOTFIX(this, actions, codeType, buildingType);
  this->actions = std::move(actions);
  this->codeType = codeType;
  this->buildingType = buildingType;
  if (codeType == Code::DECORATION) skeletonAnimation->play(this->actions[0], true);
  if (codeType == surprising) playFree();
}

// Now and then a building does something special.
void UbuildingSpineManager::playFree() {
  if (!actions[1].empty()) {
    skeletonAnimation->queue(actions[1]);
    skeletonAnimation->queue(actions[0], true);
  }
  later(baseBlankTime + 12 + chance(2.0f, 8.0f), &UbuildingSpineManager::playFree);
}

void UbuildingSpineManager::SwitchAnimation(int SpineType, int buildingLevel,
                                            Shared<const BuildingHusbandryRes> data) {
  HOTFIX(this, SpineType, buildingLevel, data);
  if (codeType == Code::BREEDING) {
    if (skeletonAnimation->has(idle)) skeletonAnimation->play(idle, true);
    level = buildingLevel;
    if (data) this->data = data;
    return updateMapAnimalState();
  }
  const std::string& action = actions.at(size_t(SpineType));
  if (!action.empty() && skeletonAnimation->playing() != action) skeletonAnimation->play(action, true);
}

// --- Animals ---

UbuildingSpineManager::SlotStates UbuildingSpineManager::slotStates() const {
  SlotStates states;
  for (int i = 0; i < slots; ++i) states[size_t(i)] = i < level + 2 ? Empty : None;
  if (!data) return states;
  const int64_t now = Net::Connection::now();
  for (const SynthesisData& job : data->synthesisdata()) {
    if (job.index() < 1 || job.index() > slots) continue;
    const int64_t start = job.starttime() / 1000, end = job.endtime() / 1000;
    states[size_t(job.index() - 1)] = now >= end                      ? Finished
                                      : (end - start) / 2 < end - now ? Begun
                                                                      : HalfDone;
  }
  return states;
}

void UbuildingSpineManager::updateTime() {
  HOTFIX(this);
  if (slotStates() != laststate) updateMapAnimalState();
}

void UbuildingSpineManager::updateMapAnimalState() {
  laststate = slotStates();
  for (size_t i = 0; i < std::min(animals.size(), animalBlinks.size()); ++i) {
    const Ref<Figure> animal = animals[i];
    const int a = laststate[2 * i], b = laststate[2 * i + 1];
    animalBlinks[i].stop();
    animal->clear(1);
    animal->object().setActive(std::max(a, b) != None);
    if (!animal->object().active()) continue;
    const std::string action = doing(a, b, buildingType);
    animal->queue(action, true, chance(0.0f, 0.3f));
    if (std::max(a, b) == Finished && animal->has(closeTheEyes)) animalBlinks[i] = blink(animal);
  }
  cancel(&UbuildingSpineManager::updateTime);
  if (data && !data->synthesisdata().empty()) every(1, 1, &UbuildingSpineManager::updateTime);
}

Routine UbuildingSpineManager::blink(Ref<Figure> animal) {
  for (;;) {
    co_await seconds(baseBlankTime + chance(0.5f, 3.0f));
    animal->play(closeTheEyes, false, 1);
  }
}

// --- While it is moved ---

void UbuildingSpineManager::shade(float light) {
  skeletonAnimation->color = {light, light, light, skeletonAnimation->color.a};
}

void UbuildingSpineManager::BuilingUp() {
  HOTFIX(this);
  if (buildingType == Type::gengdi) return;
  flashTween.stop();
  flashTween = Tween::run(*this, 1, [this](float part) { shade(1 - part / 2); }).yoyo();
}

void UbuildingSpineManager::BuilingDown() {
  HOTFIX(this);
  if (flashTween.over()) return;
  flashTween.stop();
  shade(1);
}

// --- Fields ---

void UbuildingSpineManager::ShowSpineNode(bool tag, bool empty) {
  HOTFIX(this, tag, empty);
  object().child(0).setActive(tag);
  ShowFarmer(empty);
}

bool UbuildingSpineManager::IsSpineShowing() const {
  return object().child(0).active();
}

void UbuildingSpineManager::UpdateFarmSpineAnimation(std::string aniName) {
  HOTFIX(this, aniName);
  if (skeletonAnimation->playing() != aniName) skeletonAnimation->play(aniName, true);
}

// The first empty field has one for sure, each further one seldom.
void UbuildingSpineManager::ShowFarmer(bool tag) {
  HOTFIX(this, tag);
  const SceneObject* worker = workerOf(object());
  UBuildingFarmer* farmer = worker ? worker->get<UBuildingFarmer>() : nullptr;
  if (!farmer) return;
  if (tag && (std::ranges::none_of(UBuildingManager::gengdiList, hasFarmer) || chance(0, 7) == 1))
    farmer->Show();
  else
    farmer->Hide();
}
