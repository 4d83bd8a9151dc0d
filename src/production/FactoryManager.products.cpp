// What a factory can make, in the list at the foot of its window.
#include "production/FactoryManager.h"

#include <algorithm>
#include <cmath>

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/tween.h"
#include "inventory/InventoryManager.h"
#include "inventory/TextMsgManager.h"
#include "production/FactoryProduceIcon.h"
#include "production/FactorySwitch.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

using Tarn::UserData;

namespace {

constexpr int seenAtOnce = 5;

FactoryProduceIcon& iconIn(const SceneObject& cell) {
  return *cell.inChildren<FactoryProduceIcon>(true).at(0);
}

}  // namespace

std::vector<Row<SynthesisJsonData>> FactoryManager::getItemList() {
  HOTFIX_VALUE(this);
  std::vector<Row<SynthesisJsonData>> list;
  if (const auto* recipes = SynthesisJsonData::dataBuildingDic.get(operaBuilding->buildingType))
    std::ranges::copy_if(*recipes, std::back_inserter(list),
                         [](const auto& recipe) { return recipe->F_show_or_not == 1; });
  std::ranges::stable_sort(list, {}, [](const auto& recipe) { return recipe->F_unlocking; });
  const auto next =
      std::ranges::find_if(list, [](const auto& recipe) { return recipe->F_unlocking > UserData::level; });
  if (next != list.end()) list.erase(next + 1, list.end());
  return list;
}

int FactoryManager::getCanMakeInfo(int synthesisId) {
  HOTFIX_VALUE(synthesisId);
  const auto recipe = SynthesisJsonData::getSynthesisData(synthesisId);
  int least = -1;
  if (recipe)
    for (const auto& [item, count] : recipe->Cost())
      if (count > 0) {
        const int times = InventoryManager::inquireAmount(item) / count;
        least = least < 0 ? times : std::min(least, times);
      }
  return std::max(least, 0);
}

void FactoryManager::updateProduceList(bool reset) {
  HOTFIX(this, reset);
  const auto list = getItemList();
  int cells = 0;
  for (const auto& recipe : list) addProduct(cellAt(*content, cells++), *recipe);
  endCells(*content, cells);
  if (!reset) return;
  scrollRect->setEnabled(cells > seenAtOnce);
  scrollRect->toStart();
  if (cells <= seenAtOnce)  // in the middle
    content->setAnchored({(content->parent()->size().x - content->size().x) / 2, content->anchored().y});
  for (int i = 0; i < cells; ++i) popIn(content->child(i), i);
}

void FactoryManager::addProduct(SceneObject& cell, const SynthesisJsonData& recipe) {
  constexpr int firstOfTheGuide = 2002;
  const bool unlocked = UserData::level >= recipe.F_unlocking;
  const int item = recipe.F_item_id;
  cell.setActive(true);
  cell.get<Image>()->sprite = factorySwitch->WplXia;
  FactoryProduceIcon& icon = iconIn(cell);
  icon.id = item;
  icon.synthesisId = recipe.id;
  icon.unlockLevel = recipe.F_unlocking;
  icon.initScrollRect(scrollRect);
  icon.get<Image>()->sprite = AssetsManager::LoadItemIcon(item);
  icon.get<Image>()->tint = unlocked ? Tint::Plain : Tint::Grey;
  icon.object().setTag(item == firstOfTheGuide ? str("GUIDE_factory_1_item_", item) : "");
  icon.get<TextMsgManager>()->Init(item, 0, operaBuilding, 0, WindowType::SkipUI);
  icon.updateInfo(getCanMakeInfo(recipe.id),
                  unlocked ? std::string(recipe.F_name) : str(recipe.F_unlocking, "级解锁"));
  icon.initDragState(unlocked);
}

void FactoryManager::updateItemInfo() {
  HOTFIX(this);
  if (!object().active() || !operaBuilding) return;
  for (FactoryProduceIcon* icon : content->inChildren<FactoryProduceIcon>())
    icon->updateInfo(getCanMakeInfo(icon->synthesisId), "");
}

// --- The arrows beside it ---

void FactoryManager::showArrows() {
  constexpr float end = 0.001f;
  const bool moves = scrollRect->enabled() && scrollRect->shownPart().x < 1;
  const float at = scrollRect->position().x;
  left->setActive(moves && at > end);
  right->setActive(moves && at < 1 - end);
}

// By one cell, so that whole cells are seen.
void FactoryManager::OnClickArrow(int direct) {
  HOTFIX(this, direct);
  constexpr float pitch = 256;
  const float view = content->parent()->size().x, range = content->size().x - view;
  if (range <= 0) return;
  const float cells = std::round(range * scrollRect->position().x / pitch) + float(direct);
  const float target = std::clamp(cells * pitch, 0.f, range);
  Tween::stop(*scrollRect);
  scrollRect->stop();
  Tween::scroll(*scrollRect, {target / range, 0}, 0.2f);
}
