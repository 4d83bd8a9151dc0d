/*
 * Turns the drag of one feed over the pens into a request for each pen that it touches. offer
 * chooses the recipe, and updateState keeps its three ids, on which the later checks for stock and
 * cost rest. OnBeginDrag enters the icon as BreedManager's current feed and moves it under the
 * window, and ExitPointer takes both back. In between, the trigger calls run feed, which asks the
 * farm to start work and has the cost taken off once the request was accepted.
 * BreedManager::instance has to exist before a drag begins.
 */
#include "production/BreedProduceIcon.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "core/tables/production.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/TextMsgManager.h"
#include "inventory/stock.h"
#include "main/MainButtonUi.h"
#include "production/BreedItemManager.h"
#include "production/BreedManager.h"
#include "ui/WindowManager.h"

MEMBERS(BreedProduceIcon, IconDrag, id, synthesisId, costid, itemNum, itemName, updateState, updateNum,
        produce, CheckNeedFeedNum, ExitPointer, OnBeginDrag, OnEndDrag)

// --- What it says ---

void BreedProduceIcon::offer(Ref<UBuilding> farm) {
  constexpr int firstOfTheGuide = 2002;
  const auto* recipes = SynthesisJsonData::dataBuildingDic.get(farm->buildingType);
  if (!recipes) return;
  for (const auto& recipe : *recipes)
    if (recipe->F_show_or_not && !recipe->Cost().empty()) {
      // Only the first item of the cost is treated as the feed. The loop does not stop at a match,
      // so if several recipes are shown, the last one stays.
      const int food = recipe->Cost().begin()->first;
      updateState(recipe->F_item_id, recipe->id, InventoryManager::inquireAmount(food), food);
    }
  // Has to follow the loop, because updateState sets costid.
  if (costid == firstOfTheGuide) object().setTag(str("GUIDE_breeding_1_item_", costid));
  get<TextMsgManager>()->Init(costid, CheckNeedFeedNum(), farm, farm->buildingType, WindowType::SkipUI);
}

// Also forgets which boxes were fed. An item without data gets an empty name instead of the
// previous one.
void BreedProduceIcon::updateState(int id, int synthesisId, int num, int costid) {
  HOTFIX(this, id, synthesisId, num, costid);
  this->id = id;
  this->synthesisId = synthesisId;
  this->costid = costid;
  sendstate.clear();
  const auto item = ItemJsonData::getItemData(costid);
  itemName->setText(item ? std::string(item->F_name) : "");
  get<Image>()->sprite = AssetsManager::LoadItemIcon(costid);
  itemNum->setText(str(num));
}

void BreedProduceIcon::updateNum() {
  HOTFIX(this);
  itemNum->setText(str(InventoryManager::inquireAmount(costid)));
}

// Reads the stock anew in each frame, so the number follows feeding and buying without being told.
void BreedProduceIcon::frame(float) {
  updateNum();
}

// --- Under the finger ---

// Over everything else in the window.
void BreedProduceIcon::OnBeginDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  // One feed at a time: a second finger cannot pick up another icon while one is being dragged.
  if (BreedManager::currentProduce) return;
  IconDrag::OnBeginDrag(event);
  // The base class may decline the drag. Nothing has been moved or entered yet, so there is
  // nothing to undo.
  if (!dragFlag) return;
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseSkipUI();
  BreedManager::currentProduce = this;
  BreedManager::instance->draging = true;
  // Place, position and order must be noted before setParent, since afterwards they would describe
  // the window.
  baseParent = object().parent();
  rest = object().anchored();
  preIndex = object().siblingIndex();
  object().setParent(BreedManager::instance->object());
  MusicManager::play(Sound::dragStart);
}

void BreedProduceIcon::OnEndDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  ExitPointer(event);
}

void BreedProduceIcon::ExitPointer(const PointerEvent& event) {
  HOTFIX(this, event);
  pointerdown = false;
  sendstate.clear();
  // A drag can end twice: feed calls this when the stock runs out, and OnEndDrag calls it when the
  // finger lifts. The second call stops here, so the icon is put back once.
  if (!std::exchange(dragFlag, false)) return;
  BreedManager::currentProduce = nullptr;
  BreedManager::instance->draging = false;
  // The parent comes first, because order and anchored position count within it.
  object().setParent(*baseParent, Keep::Local);
  object().setSiblingIndex(preIndex);
  object().setAnchored(rest);
}

// --- Feeding ---

void BreedProduceIcon::feed(SceneObject& box) {
  BreedManager& farm = *BreedManager::instance;
  // Pens look empty before the first answer, so nothing may be fed until then. Touching something
  // that is not directly in breedBoxes is ignored.
  if (!dragFlag || !farm.knowsPens() || box.parent() != &*farm.breedBoxes) return;
  const int index = box.siblingIndex();
  const BreedItemManager& pen = farm.pen(index);
  // The trigger keeps calling while the finger rests on a box. Only an idle pen with no answer
  // outstanding that was not tried in this drag goes on.
  if (pen.statusValue != BreedItemManager::Idle || pen.asked.waits() || sendstate.contains(index)) return;
  if (!produce(id)) {
    // Ends the drag before the offer to get more feed appears, so the icon is back in its place by
    // then.
    ExitPointer({});
    return get<TextMsgManager>()->BreedShowUI();
  }
  // Noted before asking: if the farm refuses, the same box is not tried again in this drag, and no
  // cost is taken off.
  sendstate.insert(index);
  if (!farm.requestSynthesis(index, synthesisId)) return;
  farm.addNewWork(synthesisId);
  MusicManager::play(Sound::feed);
}

bool BreedProduceIcon::produce(int produceID) {
  HOTFIX_VALUE(this, produceID);
  const auto recipe = SynthesisJsonData::getItemData(produceID);
  // An id without a recipe counts as enough, so it does not end the drag.
  return !recipe || holds(recipe->Cost());
}

// Gives 0 when there is no recipe for id or when its cost does not contain costid.
int BreedProduceIcon::CheckNeedFeedNum() {
  HOTFIX_VALUE(this);
  const auto recipe = SynthesisJsonData::getItemData(id);
  const int* count = recipe ? recipe->Cost().get(costid) : nullptr;
  return count ? *count : 0;
}
