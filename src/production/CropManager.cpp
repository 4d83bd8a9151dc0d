/*
 * Runs the clock of one crop and draws the stage it has reached. init takes the item, the harvest
 * and the times from the server's data, then starts growingVoid once a second. That method derives
 * the stage from the server clock, tells the field when ripeness changes, asks the server once
 * when a crop ripens under its eyes, and passes on the remaining time with its price. The crop has
 * to sit below its UBuilding, since field() looks for it among the parents.
 */
#include "production/CropManager.h"

#include <algorithm>

#include "building/BuffManager.h"
#include "building/UBuilding.h"
#include "building/UbuildingSpineManager.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/timeText.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/stock.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "production/PlantManager.h"
#include "task/Guide.h"
#include "ui/PoolMgr.h"

using Tarn::CommonVariable;

MEMBERS(CropManager, Component, id, baseId, step, canHarvest, nowGetNum, nowGetExp, cropName, SR, startTime,
        endTime, speedUpNode, speedUpSpinePrefab, speedUpSpine, init, updateState, updateSortOrder,
        growingVoid, showSpeedUpSpine)

Found<UBuilding> CropManager::field() const {
  return object().inParents<UBuilding>();
}

void CropManager::init(int id, std::string cropName, const SynthesisData& data) {
  HOTFIX(this, id, cropName, data);
  baseId = id;
  // The harvest may be another item than the one sown. Pictures go by baseId, and without an item
  // in the data both ids are the same.
  this->id = data.itemid() > 0 ? data.itemid() : id;
  this->cropName = std::move(cropName);
  nowGetNum = int(data.nownum());
  nowGetExp = data.exp();
  for (size_t i = 0; i < SR.size(); ++i) {
    SR[i]->sprite = AssetsManager::LoadCropGrowSprite(baseId, int(i));
    if (!SR[i]->sprite) OrlDebug::LogError(str("load CropGrowing Image err id = ", baseId));
  }
  updateState(data.starttime(), data.endtime());
  // init may run again on the same crop: without the cancel a second timer would join the first.
  // The stage is already right, because updateState has looked at the clock.
  cancel(&CropManager::growingVoid);
  every(1, 1, &CropManager::growingVoid);
}

void CropManager::updateState(int64_t starttime, int64_t endtime) {
  HOTFIX(this, starttime, endtime);
  startTime = starttime / 1000;
  endTime = endtime / 1000;
  growingVoid();
}

void CropManager::updateSortOrder(int order) {
  HOTFIX(this, order);
  for (const Ref<SpriteRenderer>& stage : SR) stage->sortingOrder = order;
}

void CropManager::setOutline(bool on) {
  const Tint tint = on ? Tint::Outline : Tint::Plain;
  // The last picture is the ripe one. Rice has its outline on the parts of the field's figure
  // instead.
  if (!SR.empty()) SR.back()->tint = tint;
  if (const Ref<SceneObject> figure = riceFigure())
    for (Figure* part : figure->inChildren<Figure>()) part->tint = tint;
}

void CropManager::growingVoid() {
  HOTFIX(this);
  const int64_t now = Net::Connection::now(), left = endTime - now, whole = endTime - startTime;
  // The extra 0.1 keeps the divisor above zero when start and end are equal. With 300 seconds a
  // stage lasts about 100.03: after 150 the crop is at stage 1, after 299 still at 2, and only the
  // end itself brings 3.
  const float stage = (float(whole) + 0.1f) / total;
  step = left <= 0 ? total : std::clamp(int(float(now - startTime) / stage), 0, total);
  showStep();
  // Runs only when ripeness changes. A crop that is ripe at its first look counts as a change too,
  // since canHarvest starts as false.
  if (canHarvest != (left <= 0)) {
    canHarvest = left <= 0;
    if (canHarvest) ripen();
    field()->updateState();
  }
  // Armed while the crop is growing and used up when it is ripe, so one request is sent. A crop
  // that arrives ripe was never armed and sends none.
  if (step < total) canReq = true;
  if (step == total && std::exchange(canReq, false)) {
    BuildingSynthesisShowReq request;
    request.set_id(field()->id);
    Net::send(request);
  }
  if (left < 1) return;
  // With 300 seconds in all and 75 left this is 0.75. It falls below 0 if the clock is still
  // before the start, which is why a clamped copy goes along with it.
  const float part = whole < 1 ? 1 : float(whole - left) / float(whole);
  field()->UpdateCropTime(
      countdown(left), cropName, CommonVariable::g_plant_time_unit,
      priceOfTime(left, CommonVariable::g_plant_time_price, CommonVariable::g_plant_time_pricerate), part,
      std::clamp(part, 0.0f, 1.0f), left);
}

Ref<SceneObject> CropManager::riceFigure() const {
  return baseId == paddy ? field()->spineObj : nullptr;
}

void CropManager::showStep() {
  const Ref<SceneObject> figure = riceFigure();
  if (figure) figure->get<UbuildingSpineManager>()->UpdateFarmSpineAnimation(str("animation/shuidao_", step));
  // Only the picture of the current stage is on, and none at all where the field's figure draws
  // the rice.
  for (size_t i = 0; i < SR.size(); ++i) SR[i]->setEnabled(int(i) == step && !figure);
}

void CropManager::ripen() {
  if (PlantManager::allSown()) Guide::did(Act::Sowed);
}

void CropManager::destroyed() {
  // PlantManager keeps a list of the crops, which must not hold on to one that is gone.
  std::erase(PlantManager::cropList, Ref<SceneObject>(object()));
}

// --- Crops grow faster for a time ---

void CropManager::showSpeedUpSpine() {
  HOTFIX(this);
  constexpr int growsFaster = 101, privilege = 121;
  BuffManager::updateBuffTime();
  const auto speeds = [](const auto& buff) { return buff->id == growsFaster || buff->id == privilege; };
  // No second clock starts while one is still running, and a ripe crop gets none.
  if (speedUpSpine || canHarvest || std::ranges::none_of(BuffManager::buffList, speeds)) return;
  speedUpSpine = PoolMgr::GetInstance().GetObj(*speedUpSpinePrefab);
  speedUpSpine->setParent(*speedUpNode, Keep::Local);
  speedUpSpine->setPosition({});
  Figure& clock = *speedUpSpine->get<Figure>();
  clock.play("animation/born");
  clock.queue("animation/idle");
  clock.queue("animation/end");
  // The figure comes from a pool and may still carry the callback of the crop that used it before,
  // so that is removed before this one is added.
  clock.completed.clear();
  clock.completed.add({this, &CropManager::endClock});
}

// Waits for the last of the three animations. Clearing speedUpSpine lets showSpeedUpSpine start
// another clock later.
void CropManager::endClock(std::string animation) {
  if (animation != "animation/end") return;
  PoolMgr::GetInstance().PushObj(speedUpSpinePrefab->name, std::exchange(speedUpSpine, nullptr));
}
