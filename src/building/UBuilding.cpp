/*
 * Holds what a building is on the map and carries it from one state to the next. setState takes in
 * the server's state and times, sets the picture and figure to match, and then runs updateState;
 * frame goes on calling that while the building is under construction, and calls produce when it
 * is idle. Tags, level checks and the shared tip are served from here as well.
 */
#include "building/UBuilding.h"

#include <algorithm>

#include "building/ProgressUIManager.h"
#include "building/RedDotTip.h"
#include "building/UBuildingAnimalTrace.h"
#include "building/UBuildingManager.h"
#include "building/UbuildingSpineManager.h"
#include "building/objtext.h"
#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "game/BuildingMsg.pb.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "production/CropManager.h"
#include "ui/BaseWindow.h"

MEMBERS(UBuilding, Component, id, buildingType, dx, dy, width, height, locked, canEdit, settleSurface,
        MaterialIndex, center, state, startTime, endTime, buildtime, ModelLevel, ModelNum, modelTheme,
        canUseHelpNum, IsFence, fenceModel, GetState, setBuildingType, checkTag, NeedFixed,
        CheckBuildingLevel, updateState, updateModel, SetBeHelp, setSelectState, setSortOrder, InventoryUp,
        ShopFlush, producttip, editarrow, helpGengDi, helpBuilding, producticon, effectStatePrefab,
        buildAnimation, UpEnd, (updateFenceModel, void(Neighbours, bool), void(int, bool, bool)), setState,
        GetRedDotTipsUI, OnPointerDown, OnPointerUp, OnPointerClick, addEditSprites, showEdit,
        setSpineWorkerActive, (BuildRegulation, bool(), bool(int, int, int, int, std::vector<int>)),
        CheckHelpBuilding, CheckHelpGengDi, upDateBeHelp, RequestHelpBuild,
        (updateMakingState, void(Shared<const BuildingFactoryRes>), void(Shared<const BuildingHusbandryRes>)),
        RequestCollect, plantCrop, UpdateCropTime, checkCanUnlock, GetCheckCanUnlock, updateCanUnlockState,
        ShowEffects, CloseEffects, UpdateSpine, addTimeText, onClickEnd, ReqBuildingGetEndRewardReq,
        updateSynthesisData, updateHusbandryData, updateMakingParticle, UpdateCropSpine, making, isGrowed,
        crop, cropDragLock, FinishCount, timerText, effectState, aniType, factoryData, husbandryRes,
        fenceList, isEditing, constructionOver, isUnlock, spineObj, animalTrace, sideBlocks, manager)

using Type = BuildingType;

SpriteRenderer& UBuilding::picture() const {
  // The first child has to be the picture; nothing may be put before it.
  return *object().child(0).get<SpriteRenderer>();
}

bool UBuilding::covers(int x, int y) const {
  // The far edges are left out: with dx 3 and width 2 it covers 3 and 4, but not 5.
  return x >= dx && x < dx + width && y >= dy && y < dy + height;
}

void UBuilding::setBuildingType(int type) {
  HOTFIX(this, type);
  buildingType = type;
  // Only plots have animals. Their object is made on first need, and merely hidden when the type
  // changes to something else.
  if (!isPlot()) return animalTrace ? animalTrace->hide() : void();
  if (!animalTrace) animalTrace = object().addChild("animals").add<UBuildingAnimalTrace>();
  animalTrace->show(MaterialIndex, this);
}

void UBuilding::checkTag() {
  HOTFIX(this);
  static constexpr int guided[] = {Type::shipinjiagongchang, Type::siliaochang,     Type::gengdi,
                                   Type::danjichang,         Type::cangku,          Type::shangdian,
                                   Type::rencaishichang,     Type::nongmaoshichang, Type::weijiesuodikuai,
                                   Type::kuaidizhan,         Type::gaotie,          Type::gangkou};
  if (!std::ranges::count(guided, buildingType)) return;
  const std::string tag = str("GUIDE_building_0_building_", buildingType);
  const auto tagged = [&](const Ref<SceneObject>& other) { return other && other->tag() == tag; };
  // The guide finds a building by its tag, such as GUIDE_building_0_building_501. Only the first
  // of a type gets it, except for fields, which all do.
  if (isField() || std::ranges::none_of(UBuildingManager::buildingObjectsList, tagged)) object().setTag(tag);
}

bool UBuilding::NeedFixed() {
  HOTFIX_VALUE(this);
  const auto kind = row();
  // Decorations need no fixing, and neither does a type without a row.
  return kind && kind->F_code_type != Tarn::Ids::BUILDING_CODE::DECORATION;
}

bool UBuilding::CheckBuildingLevel() {
  HOTFIX_VALUE(this);
  static constexpr int byLevel[] = {Type::shangdian,  Type::rencaishichang, Type::nongyansuo,
                                    Type::kuaidizhan, Type::gaotie,         Type::gangkou};
  // Types outside the list pass at any level. The others need the level in the row of their first
  // model, such as "501_1"; without that row they fail.
  if (!std::ranges::count(byLevel, buildingType)) return true;
  const auto first = BuildingUnlockJsonData::getItemData(str(buildingType, "_1"));
  return first && Tarn::UserData::Level() >= first->f_level;
}

// --- What the server tells ---

namespace {

// Some have a figure in place of the picture, which rests while they are built.
void showFigure(UBuilding& building) {
  if (!building.spineObj || building.isField()) return;
  const bool built = building.state != UBuilding::Working && !building.inRuins();
  building.spineObj->setActive(built);
  // Figure and picture take turns, so that never both are seen. Fields are left out above and keep
  // their picture.
  building.picture().setEnabled(!built);
}

}  // namespace

void UBuilding::setState(int state, const BuildingState* buildingState, bool init) {
  HOTFIX(this, state, buildingState, init);
  this->state = state;
  // Leaves first: nothing below may touch a building that has been removed.
  if (state == Removed) return UBuildingManager::Instance()->removeBuilding(*this);
  // Without a buildingState the earlier times stay in force.
  if (state == Working && buildingState) {
    if (isPlot()) {
      UBuildingManager::deleteDic.insert({id, buildingType});
      showNormalPicture();  // its trees are gone, also where the work has ended meanwhile
    }
    // The message's times are divided by 1000 before the difference is taken: 10500 and 70900
    // become 10 and 70, so buildtime is 60.
    startTime = buildingState->starttime() / 1000;
    endTime = buildingState->endtime() / 1000;
    buildtime = endTime - startTime;
  }
  if (state != Working) {
    // Prepares the next construction: updateState shows the site only when it finds this true.
    constructionOver = true;
    // Effects are cleared only if there was one, and the field is already None when ShowEffects
    // runs.
    if (std::exchange(effectState, EffectState::None) != EffectState::None)
      ShowEffects(EffectState::None, true);
    showNormalPicture();
  }
  // Comes after the state is set, since that decides between figure and picture.
  showFigure(*this);
  // frame calls this only while Working, so the other states get their pass here, which hides the
  // label of an idle building.
  updateState();
}

UbuildingSpineManager* UBuilding::figure() const {
  // Null for a building without a figure; callers have to test it.
  return spineObj ? spineObj->get<UbuildingSpineManager>() : nullptr;
}

void UBuilding::updateModel(int level, int theme, bool islevelUp) {
  HOTFIX(this, level, theme, islevelUp);
  ModelLevel = level;
  // Back to 1 whatever the level, so onClickEnd then looks up the row ending in "_1".
  ModelNum = 1;
  modelTheme = theme;
  // The open window is told after the level and theme are stored, so it can read the new values.
  if (manager) manager->get<BaseWindow>()->onBuildingUpgrade(islevelUp);
  UpdateSpine();
}

// All buildings share it, so each has to call it anew.
Ref<SceneObject> UBuilding::GetRedDotTipsUI() {
  HOTFIX_VALUE(this);
  const Ref<SceneObject> tip = ProgressUIManager::Instance()->getRedDotTip();
  // Points the shared tip at this building, taking it from whichever had it before.
  if (tip) tip->get<RedDotTip>()->init(this);
  return tip;
}

void UBuilding::started() {}

void UBuilding::shown() {}

// Most buildings of a full town have nothing to do.
void UBuilding::frame(float seconds) {
  // Holding counts time only while the touch lasts, and the place is checked only while editing,
  // so a building at rest costs little.
  if (touchFlag) hold(seconds);
  if (isEditing) checkPlace();
  if (isField()) plantCrop();
  if (state == Working) updateState();
  if (state == Idle) produce();
  if (Tarn::UserData::IsVisitor) upDateBeHelp();
}

void UBuilding::destroyed() {
  fadeAway();
  // The label hangs under the layer of ProgressUIManager, not under this object, so it would
  // outlive the building.
  if (timerText) timerText->object().destroy();
}
