/*
 * Opens the planting panel for one field, with seeds or with the sickle as finishFlag says. show
 * marks the field and, for seeds, calls init, which builds a cell for each recipe from
 * getCropList. The icons in the cells call back for the info box and raise draging while one is
 * under way. hidden gives up the field and clears the list. The static functions work on cropList
 * and need no open panel.
 */
#include "production/PlantManager.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "building/buffIcons.h"
#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "engine/button.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "map/CameraManager.h"
#include "net/send.h"
#include "production/PlantIconManager.h"
#include "task/Guide.h"
#include "ui/itemCell.h"

MEMBERS(PlantManager, Component, _instance, finishFlag, cropList, draging, canSow, canharvest, fromBuilding,
        cropIconPrefab, content, seedNode, baseBoard, liandao, liandaoIcon, btnAll, buffListContent,
        scrollRect, plantTxt, infoNode, infoEnabled, infoLocked, costIcon, costNum, costTime, infoName,
        unlockLevel, show, close, init, showCropInfo, hideCropInfo, harvestAll, clear, ClearStatic,
        getCropList, updateBuffList)

Ref<PlantManager> PlantManager::_instance;

void PlantManager::created() {
  _instance = this;
}

void PlantManager::frame(float) {
  btnAll->interactable = !Guide::guiding;  // newcomers learn to use the sickle first
  // The field was being harvested already when the panel opened for it.
  const bool reaped = finishFlag && fromBuilding && !fromBuilding->isGrowed;
  // The change to seeds waits for the end of a drag, so the sickle isn't taken from under the
  // finger.
  if (!reaped || draging || Guide::guiding) return;
  // Cleared before the call, because show reads it to choose between sickle and seeds. It also
  // keeps this from running again in the next frame.
  finishFlag = false;
  show(fromBuilding, 0);
}

// --- The field that the panel is open for ---

void PlantManager::mark(bool on) {
  // show calls this before the first field is set, and hidden may find none.
  if (!fromBuilding) return;
  fromBuilding->picture().tint = on ? Tint::Outline : Tint::Plain;
  fromBuilding->setSortOrder(on);  // the finger must find it, also behind a house
  // The crop gets its outline just for the harvest; with on false it is taken away in either case.
  if (fromBuilding->crop) fromBuilding->crop->setOutline(on && finishFlag);
}

void PlantManager::show(Ref<UBuilding> Building, int itemid) {
  HOTFIX(this, Building, itemid);
  // The old field must lose its mark here, since the next line forgets it.
  mark(false);
  fromBuilding = Building;
  baseBoard->setActive(!finishFlag);
  seedNode->setActive(!finishFlag);
  liandao->setActive(finishFlag);
  if (finishFlag) {
    PlantIconManager& sickle = *liandaoIcon->get<PlantIconManager>();
    // The sickle has no level to reach, so its drag is enabled outright.
    sickle.isSickle = sickle.dragenabled = true;
    sickle.object().setTag("GUIDE_seeding_1_harvest");
  } else {
    updateBuffList(BuffManager::buffList);
    init(itemid);
  }
  // Comes after fromBuilding and finishFlag are settled, as mark depends on both.
  mark(true);
  hideCropInfo();
  bringIntoView();
}

// What the panel covers can't be reached with the finger.
void PlantManager::bringIntoView() {
  const Ref<CameraManager> camera = CameraManager::instance;
  if (!camera || !fromBuilding) return;
  const Vec2 field = camera->MainCamera->toScreen(fromBuilding->object().worldPosition());
  const Rect panel = (finishFlag ? liandao : baseBoard)->worldRect();
  // Both heights are compared on the screen. With the panel's top at 400, a field at 300 lies
  // behind it and the camera moves; one at 500 stays where it is.
  if (field.y < object().inParents<Canvas>()->toScreen({0, panel.top()}).y)
    camera->moveMainCameraToPosition(fromBuilding, nullptr, 0.3f);
}

void PlantManager::close() {
  HOTFIX(this);
  object().setActive(false);
}

void PlantManager::hidden() {
  // A dragged icon hangs on the panel and not in its cell, so it must go back first for
  // destroyChildren below to reach it.
  if (const Ref<SceneObject> icon = PlantIconManager::currentDragObj)
    icon->get<PlantIconManager>()->putBack();
  // Needs fromBuilding, so it has to come before the reference is dropped.
  mark(false);
  fromBuilding = nullptr;
  canSow = canharvest = false;
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  content->destroyChildren();
}

// --- Seeds ---

std::vector<Row<SynthesisJsonData>> PlantManager::getCropList() {
  HOTFIX_VALUE(this);
  std::vector<Row<SynthesisJsonData>> seeds;
  Row<SynthesisJsonData> next;
  const auto* recipes = SynthesisJsonData::dataBuildingDic.get(BuildingType::gengdi);
  if (!recipes) return seeds;
  for (const auto& recipe : *recipes) {
    if (recipe->F_show_or_not != 1) continue;
    // At level 5, recipes for levels 3, 5, 9 and 7 give 3, 5 and 7: all that are open, and the
    // nearest locked one. Of several locked at the same level the first in the table is taken.
    if (recipe->F_unlocking <= Tarn::UserData::Level())
      seeds.push_back(recipe);
    else if (!next || recipe->F_unlocking < next->F_unlocking)
      next = recipe;
  }
  // Empty when the player has unlocked everything that is shown.
  if (next) seeds.push_back(next);
  // Stable, so seeds of the same level keep the order of the table.
  std::ranges::stable_sort(seeds, {}, [](const auto& seed) { return seed->F_unlocking; });
  return seeds;
}

void PlantManager::init(int itemid) {
  HOTFIX(this, itemid);
  // The icons are about to be replaced, and a flag left over from one of them would block every
  // new drag.
  draging = false;
  content->destroyChildren();
  // An itemid of 0 means that no seed is looked for, so none is marked.
  for (const auto& recipe : getCropList()) addSeed(*recipe, itemid != 0 && recipe->F_item_id == itemid);
  scrollRect->toStart();
  if (const auto tip = TipJsonData::getItemData(Tip::plant)) plantTxt->setText(std::string(tip->F_explain));
}

void PlantManager::addSeed(const SynthesisJsonData& recipe, bool chosen) {
  constexpr int guidedSeed = 1001;
  SceneObject& cell = copy(*cropIconPrefab, &*content);
  // The icon is the cell's first child. It can leave for a drag while the cell keeps its place in
  // the list.
  PlantIconManager& seed = *cell.child(0).get<PlantIconManager>();
  // The same test as in getCropList, so at most one seed in the list comes out locked.
  const bool unlocked = recipe.F_unlocking <= Tarn::UserData::Level();
  seed.cropID = recipe.F_item_id;
  seed.boundID = recipe.binding_item_id;
  seed.synthesisId = recipe.id;
  seed.unlockLevel = recipe.F_unlocking;
  seed.initScrollRect(scrollRect);
  seed.initDragState(unlocked);
  if (recipe.F_item_id == guidedSeed) seed.object().setTag(str("GUIDE_seeding_1_plant_", guidedSeed));

  showItem(cell, recipe.F_item_id, "");
  seed.showAmount();
  seed.get<Image>()->tint = unlocked ? Tint::Plain : Tint::Grey;
  // The amount and the level needed exclude each other: an open seed shows the first, a locked one
  // the second.
  seed.num->object().setActive(unlocked);
  seed.lockText->setText(str(recipe.F_unlocking, "级解锁"));
  seed.lockText->object().setActive(!unlocked);
  seed.Select->setActive(chosen);
}

void PlantManager::showCropInfo(int itemId, Ref<SceneObject> target, bool enabled, int level) {
  HOTFIX(this, itemId, target, enabled, level);
  constexpr float above = 40;
  // The icon's position is relative to its parent, so the 40 units are added there and the sum is
  // then turned into world coordinates.
  infoNode->setWorldPosition(target->parent()->toWorld()(target->position().xy() + Vec2{0, above}));
  infoNode->setActive(true);
  infoEnabled->setActive(enabled);
  infoLocked->setActive(!enabled);
  unlockLevel->setText(str("在", level, "级解锁"));
  const auto recipe = SynthesisJsonData::getItemData(itemId);
  // Written before the check for a recipe, so that an item without one, or with no time, shows the
  // text for unknown data.
  costTime->setText(recipe && recipe->F_time > 0 ? wholeTime(recipe->F_time) : "未知数据");
  if (!recipe) return;
  infoName->setText(std::string(recipe->F_name));
  if (recipe->Cost().empty()) return;
  // The box has room for one ingredient, so just the first entry of the cost is shown.
  const auto& [item, count] = *recipe->Cost().begin();
  costIcon->sprite = AssetsManager::LoadItemIcon(item);
  costNum->setText(str("x", count));
}

void PlantManager::hideCropInfo() {
  HOTFIX(this);
  infoNode->setActive(false);
}

void PlantManager::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  showBuffs(*buffListContent, list, [this](const BuffJsonData& buff) {
    // A buff appears if the field's type is in its list; without a field the answer is false and
    // nothing is shown.
    return fromBuilding && std::ranges::count(buff.BuildingList(), fromBuilding->buildingType);
  });
}

// --- Crops ---

void PlantManager::harvestAll() {
  HOTFIX();
  for (const Ref<SceneObject>& crop : cropList) {
    // Unripe crops are passed over. Each ripe one gets a request of its own, and operanum goes up
    // by one with it.
    if (!crop->get<CropManager>()->canHarvest) continue;
    BuildingSynthesisCollectReq request;
    request.set_buildingid(std::atoi(crop->name.c_str()));
    request.set_index(1);
    Net::send(request);
    ++Guide::operanum;
  }
}

void PlantManager::clear() {
  HOTFIX();
  // The exchange empties cropList before the first crop is destroyed, so nothing that looks at the
  // list meanwhile finds a crop on its way out.
  for (const Ref<SceneObject>& crop : std::exchange(cropList, {})) crop->destroy();
}

void PlantManager::ClearStatic() {
  HOTFIX();
  // Without this the next panel would open with the sickle if the flag was still set.
  finishFlag = false;
  clear();
}
