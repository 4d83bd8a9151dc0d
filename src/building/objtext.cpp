#include "building/objtext.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "building/overBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/tables/item.h"
#include "core/tip.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"
#include "net/msg.h"
#include "net/news.h"
#include "production/workplace.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

MEMBERS(objtext, Component, _TargetObj, _Text, buildingName, btnOverTip, speedUpNode, tag, offsetY,
        speedUpPrice, repayNum, unitIcon, repayIcon, progressImg, repayObj, init, updateTime, setText, show,
        hide, showOver, isCurrentGuideObject, onClickOver, onClickToSpeedUp, onClickSpeedUp, onClickVideo,
        Pos)

using Tarn::CommonVariable;

namespace {

enum Pays { Currency = 0, Voucher = 2 };

}  // namespace

UBuilding* objtext::building() const {
  return _TargetObj ? _TargetObj->get<UBuilding>() : nullptr;
}

void objtext::init(Ref<SceneObject> target, Ref<Camera> UICamera) {
  HOTFIX(this, target, UICamera);
  _TargetObj = target;
  const int type = building() ? building()->buildingType : 0;
  if (type == BuildingType::danjichang || type == BuildingType::siliaochang) {
    tag->setTag("GUIDE_building_1_bfactory_speedup");
    btnOverTip->setTag("GUIDE_building_1_btn_confirm_101");
  }
}

// --- What it shows ---

void objtext::show() {
  HOTFIX(this);
  object().setActive(true);
  if (speedUpNode->active()) ToastManager::addBlankOffToast(*speedUpNode);
}

void objtext::hide() {
  HOTFIX(this);
  if (!object().active()) return;
  object().setActive(false);
  ToastManager::removeBlankOffToast(*speedUpNode);
}

void objtext::showOver(std::string name) {
  HOTFIX(this, name);
  buildingName->setText(name);
  speedUpNode->setActive(false);
  btnOverTip->setActive(true);
  ToastManager::removeBlankOffToast(*speedUpNode);
}

void objtext::setText(std::string text) {
  HOTFIX(this, text);
  _Text->setText(text);
}

void objtext::updateTime(std::string time, std::string name, int unitid, int price, float rate,
                         float progress, int64_t lefttime) {
  HOTFIX(this, time, name, unitid, price, rate, progress, lefttime);
  if (!building()) return;
  _Text->setText(time);
  buildingName->setText(name);
  speedUpPrice->setText(priceText(price, unitid));
  speedUpPriceCost = price;
  if (unitId != unitid) unitIcon->sprite = AssetsManager::LoadItemIcon(unitId = unitid);
  speedUpNode->setActive(true);
  btnOverTip->setActive(false);
  progressImg->fillAmount = progress;
  updateRepay(lefttime);
}

void objtext::updateRepay(int64_t lefttime) {
  if (lefttime > 0 && !std::exchange(repayCheck, true)) {
    constexpr int savesTime = 1;
    using Kind = CommonVariable::TIME_ACCELERATE;
    const int type = building()->buildingType;
    const auto rows = ItemTimeRepayJsonData::getItemDataByFunc(savesTime, type, 0);
    const int kind = rows.empty() ? 0 : rows[0]->module_type;
    if (kind == Kind::BUILD || (kind == Kind::PLANT_BREED && type == BuildingType::gengdi)) {
      repayRow = rows[0]->id;
      repayUnit = rows[0]->item_id;
      repayIcon->sprite = AssetsManager::LoadItemIcon(repayUnit);
    }
  }
  const auto row = ItemTimeRepayJsonData::getItemData(repayRow);
  const bool offered = lefttime > 0 && row;
  repayObj->setActive(offered);
  if (!offered) return;
  repayCost = row->getNeedNum(lefttime);
  repayNum->setText(str(repayCost));
}

bool objtext::isCurrentGuideObject() {
  HOTFIX_VALUE(this);
  return Guide::pointsAt(*tag);
}

// --- Where it is ---

void objtext::shown() {
  since = watched();
}

bool objtext::IsRaycastLocationValid(Vec2) {
  return watched() - since > 0.5;
}

void objtext::started() {
  Pos();
}

void objtext::lateFrame() {
  Pos();
}

Rect objtext::box() const {
  const Vec2 size = speedUpNode->active() ? Vec2{420, 212} : Vec2{190, 106}, at = object().position().xy();
  return {at.x - size.x / 2, at.y, size.x, size.y};
}

// Over the building. Near the edges it slides in front of it, since the main screen's buttons lie at the
// upper one, and below them on the right the task.
void objtext::Pos() {
  HOTFIX(this);
  if (!building()) return;
  putOver(*building(), {0, offsetY}, object());
  constexpr float buttons = 214, task = 136, taskWidth = 500, transition = 100;
  const Vec2 edge = object().parent()->size() / 2;
  Rect own = box();
  own.x -= std::clamp(own.right() - edge.x, 0.f, own.w / 2);
  own.x += std::clamp(-edge.x - own.x, 0.f, own.w / 2);
  const float underTask = std::clamp((own.right() - edge.x + taskWidth) / transition + 1, 0.f, 1.f);
  own.y -= std::clamp(own.top() - (edge.y - buttons - underTask * task), 0.f, 2 * own.h);
  object().setPosition(Vec2{own.x + own.w / 2, own.y});
  keepApart();
}

// Of neighbours that get ready together each has a button that can be seen.
void objtext::keepApart() {
  SceneObject& labels = *object().parent();
  for (int i = 0; &labels.child(i) != &object(); ++i) {
    const objtext* other = labels.child(i).active() ? labels.child(i).get<objtext>() : nullptr;
    if (!other || !box().overlaps(other->box())) continue;
    const Rect taken = other->box();
    const bool above = box().y >= taken.y;
    object().setPosition(Vec2{object().position().x, above ? taken.top() : taken.y - box().h});
  }
}

// --- Its buttons ---

void objtext::onClickOver() {
  HOTFIX(this);
  if (!building()) return OrlDebug::LogError("null");
  building()->onClickEnd();
}

void objtext::onClickToSpeedUp() {
  HOTFIX(this);
  onClickSpeedUp(false);
}

void objtext::onClickSpeedUp(bool repay) {
  HOTFIX(this, repay);
  OrlDebug::Log("========> on click speed up");
  if (!building()) return;
  const int item = repay ? repayUnit : unitId, cost = repay ? repayCost : speedUpPriceCost;
  if (cost < 0 || InventoryManager::inquireAmount(item) < cost)
    return ToastManager::tip(repay ? Tip::noneHeld : Tip::notEnoughForSpeedUp);
  if (paid.waits() || !Net::mayBegin() || !mayAsk(MSG::BuildingAccelerateReq)) return;
  request(repay ? Voucher : Currency, repayUnit);
  Guide::asked(Act::Completed, building()->buildingType);
}

void objtext::onClickVideo() {
  HOTFIX(this);
  if (!building() || paid.waits()) return;
  const int64_t own = object().number();
  AdManager::requestRewardAD(AdManager::AdModule::SpeedUp, own, {building()->id},
                             [own, id = building()->id](int64_t watched) {
                               if (watched == own) speedUpForVideo(id, 1);
                             });
}

void objtext::request(int repayType, int repayOption) {
  BuildingAccelerateReq request;
  request.set_id(building()->id);
  request.set_index(1);
  request.set_repaytype(repayType);
  request.set_repayoption(repayOption);
  paid.send(request, {MSG::BuildingInfosRes, MSG::BuildingHusbandryRes});
}
