// How long a building still takes, and the end of it.
#include "building/UBuilding.h"

#include <algorithm>

#include "building/UBuildingManager.h"
#include "building/objtext.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/timeText.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/stock.h"
#include "main/MainButtonUi.h"
#include "net/NetManager.h"
#include "net/msg.h"
#include "net/sendOnce.h"
#include "production/PlantManager.h"
#include "task/Guide.h"
#include "toast/BlankOffToast.h"
#include "toast/ToastManager.h"

using Tarn::CommonVariable;
using Type = BuildingType;

namespace {

void countDown(UBuilding& building, int64_t now) {
  const int unit = CommonVariable::g_build_time_unit, rate = CommonVariable::g_build_time_pricerate;
  // With buildtime 600 and 450 seconds gone, 150 are left and part is 0.75. Once the time is over,
  // left stays at 0.
  const int64_t elapsed = now - building.startTime, left = std::max<int64_t>(building.buildtime - elapsed, 0);
  const int price = priceOfTime(left, CommonVariable::g_build_time_price, rate);
  if (unit < 0 || rate < 1 || price < 0) return;  // the table says nothing
  // At least 1, so that a building without a building time does not divide by zero.
  const float part = float(elapsed) / float(std::max<int64_t>(building.buildtime, 1));
  building.timerText->updateTime(countdown(left), building.object().name, unit, price, part,
                                 elapsed < 1 ? 1 : std::clamp(part, 0.0f, 1.0f), left);
}

void offerEnd(UBuilding& building) {
  if (building.timerText) {
    building.timerText->show();
    building.timerText->showOver("");
  }
  // Setting Ready here is what keeps updateState from calling this again in the next frame.
  building.ShowEffects(building.effectState = EffectState::Ready, true);
}

void rest(UBuilding& building) {
  const Ref<SceneObject> current = UBuildingManager::currentBuilding;
  const bool chosen = current == Ref(building.object());
  // A chosen field whose crop still grows keeps its label; for all others at rest it is hidden.
  const bool grows = building.isField() && building.isGrowed && building.crop && !building.crop->canHarvest;
  if (building.timerText && !(chosen && grows)) building.timerText->hide();
  // Drops the outline only when another building has been chosen. With none chosen it is left as
  // it is.
  if (current && !chosen && std::ranges::count(UBuildingManager::listOutlineBuilding, Ref(building)))
    building.setSelectState(false);
}

}  // namespace

void UBuilding::addTimeText(Ref<SceneObject> label, Ref<Camera> GUICamera) {
  HOTFIX(this, label, GUICamera);
  // timerText then stays null, which is why its users test it first.
  if (Tarn::UserData::IsVisitor || Guide::awaits(Act::ChoseField)) return;
  timerText = label->get<objtext>();
  timerText->init(object(), GUICamera);
  // A tap elsewhere also ends the selection, but not while the guide is leading the player.
  timerText->speedUpNode->get<BlankOffToast>()->OffCallback = mine([this] {
    if (!Guide::guiding) setSelectState(false);
  });
  timerText->hide();
}

// Asked in every frame while it is being built. A label that nobody sees is not kept up to date.
void UBuilding::updateState() {
  HOTFIX(this);
  const int64_t now = Net::Connection::now();
  if (state != Idle) {
    InventoryUp->setActive(false);
    ShopFlush->setActive(false);
  }
  if (state == Working && now < endTime) {
    // constructionOver marks the change between the two phases: the site and its effect are set up
    // once, not in every frame.
    if (std::exchange(constructionOver, false)) {
      showSite();
      ShowEffects(effectState = EffectState::Doing, true);
    }
    if (timerText && timerText->object().active()) countDown(*this, now);
  } else if (state == Working) {
    // The time is up, but state stays Working until setState is called with another. Meanwhile the
    // finished picture is drawn once and the end is offered.
    if (!std::exchange(constructionOver, true)) showNormalPicture();
    if (effectState != EffectState::Ready) offerEnd(*this);
    Guide::did(Act::Completed, buildingType);
  } else if (state == Idle) {
    rest(*this);
  }
  // Only for the guide's speed-up step: it is told of buildings that are not being built, fields
  // excepted.
  if (!Guide::speedUpGuide || state == Working || isField()) return;
  Guide::touched(object());
  if (timerText) Guide::touched(timerText->object());
}

void UBuilding::showSite() {
  if (!isPlot()) picture().sprite = AssetsManager::LoadBuildingLockIcon(buildingType);
  fenceModel = -1;  // none of its shapes is seen
}

void UBuilding::showNormalPicture() {
  // A fence's picture depends on its neighbours, so it never takes the ordinary icon.
  if (IsFence) return updateFenceModel(fenceList, false);
  // A plot comes before ruins, and ruins before the finished building.
  picture().sprite = isPlot()    ? AssetsManager::LoadDiKuaiUnLockIcon()
                     : inRuins() ? AssetsManager::ruinOf(buildingType)
                                 : AssetsManager::LoadBuildingIcon(buildingType, -1);
}

// --- The end ---

void UBuilding::onClickEnd() {
  HOTFIX(this);
  if (state != Working || !mayAsk(MSG::BuildingGetEndRewardReq)) return;
  // Set even when the tap comes before the time is up.
  isUnlock = true;
  if (Net::Connection::now() < endTime) return;
  // The key joins type and model, such as "102_1" for type 102 with model 1.
  const auto row = BuildingUnlockJsonData::getItemData(str(buildingType, "_", ModelNum));
  if (!row) return;
  // With nothing to pay the server is asked at once; otherwise a window opens for the materials.
  if (row->buildFinishCostDic.empty())
    ReqBuildingGetEndRewardReq();
  else if (MainButtonUi::_instance)
    MainButtonUi::_instance->openFinishBuilding(this);
}

void UBuilding::ReqBuildingGetEndRewardReq() {
  HOTFIX(this);
  BuildingGetEndRewardReq request;
  request.set_id(id);
  // The guide moves on only when the request was really sent.
  if (Net::sendOnce(request)) Guide::asked(Act::Inaugurated, buildingType);
}
