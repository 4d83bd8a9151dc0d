/*
 * Fills the build menu with a button for each group of counters and puts them in order of use to
 * the player. Show() makes the menu active and refreshes it; UpdateFurnitures() asks
 * getFurnitureBuildState() about each group, hands the answer to the button and then sorts those
 * that are still active.
 */
#include "market/MarketBuildMenu.h"

#include <algorithm>

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "market/MarketFurnitureButton.h"
#include "market/MarketScene.h"
#include "market/MarketSceneUI.h"
#include "task/Guide.h"
#include "ui/itemCell.h"

MEMBERS(MarketBuildMenu, Component, content, Show, Hide, UpdateFurnitures, getFurnitureBuildState)

namespace {

// What can be built comes first, then what the next levels bring.
std::pair<int, int> place(const Ref<MarketFurnitureButton>& button) {
  // Pairs compare by their first number, so the unlock level only decides within the same state.
  return {button->CanBuild() ? 0 : button->Locked() ? 1 : 2, button->UnlockLevel()};
}

}  // namespace

void MarketBuildMenu::Show() {
  HOTFIX(this);
  object().setActive(true);
  UpdateFurnitures();
  Guide::did(Act::FurnitureOffered);
}

void MarketBuildMenu::Hide() {
  HOTFIX(this);
  object().setActive(false);
  if (MarketScene::instance) MarketScene::instance->sceneUI->OnCloseBuildMenu();
}

void MarketBuildMenu::UpdateFurnitures() {
  HOTFIX(this);
  std::vector<Ref<MarketFurnitureButton>> buttons;
  for (const int group : FurnitureJsonData::counterList) {
    bool locked = false;
    Row next;
    Cell num;
    const bool canBuild = getFurnitureBuildState(group, locked, next, num);
    buttons.push_back(cellAt(*content, int(buttons.size())).get<MarketFurnitureButton>());
    buttons.back()->Init(next, canBuild, locked, num);
    // Cells are used again, so a tag from the last update could otherwise stay on a button that is
    // no longer first.
    buttons.back()->object().setTag("");
  }
  endCells(*content, int(buttons.size()));
  std::erase_if(buttons, [](const auto& button) { return !button->object().active(); });
  std::ranges::stable_sort(buttons, {}, place);
  // The sort is stable: buttons that compare equal keep the order of counterList.
  for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->object().setSiblingIndex(int(i));
  if (!buttons.empty()) buttons[0]->object().setTag("GUIDE_market_build_furniture");
}

bool MarketBuildMenu::getFurnitureBuildState(int groupId, bool& locked, Row& data, Cell& num) {
  HOTFIX_VALUE(this, groupId, locked, data, num);
  // Relies on the rows being in order of unlock level, as all before the first that is too high
  // count as allowed. With unlock levels 1, 3, 6 and 9 at level 5, two are allowed. If only the
  // first stands, the second is offered and `num` is {2, 1}; if both stand, the row for level 6 is
  // returned and `num` is {2, 2}.
  const auto rows = FurnitureJsonData::getItemList(groupId);
  const auto opens = std::ranges::find_if(
      rows, [](const Row& row) { return row->container_unlock_lv > Tarn::UserData::level; });
  const auto next = std::find_if(rows.begin(), opens, [](const Row& row) {
    const auto* piece = MarketScene::Furnitures().get(row->id);
    return !piece || !*piece;
  });
  const bool canBuild = next != opens;
  // Tells that a higher level brings more, so it can be true together with canBuild.
  locked = opens != rows.end();
  data = canBuild ? *next : locked ? *opens : Row();
  num = {int(opens - rows.begin()), int(next - rows.begin())};
  return canBuild;
}
