/*
 * Fills the level-up panel: the level's text, a row of received items and a row of things newly
 * unlocked. Show() switches the panel on through its base class, fills the first row from the
 * reply and leaves the second to showUnlocked(), which searches the tables for the level. Either
 * row is switched off when it stays empty.
 */
#include "task/UpLevel.h"

#include "building/BuildingType.h"
#include "core/AssetsManager.h"
#include "core/tables/building.h"
#include "core/tables/production.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "net/messageValue.h"
#include "ui/itemCell.h"

MEMBERS(UpLevel, UpMessage, tip, content, UnlockContent, newThings, Show)

void UpLevel::Show(std::string level, Shared<const ItemShowRes> itemChangeRes) {
  HOTFIX(this, level, itemChangeRes);
  UpMessage::Show();
  tip->setText(str("您已升级到", level, "级"));
  // The panel is used again for later levels, so the row is emptied before the new items go in.
  endCells(*content, 0);
  int shown = 0;
  if (itemChangeRes)
    for (const ItemInfo& item : itemChangeRes->items()) {
      SceneObject& cell = cellAt(*content, shown);
      showItem(cell, item.itemid(), "");
      countUp(*cell.findDeep("count"), item.num(), "x");
      popIn(cell, shown++);
    }
  content->setActive(shown > 0);
  // A text that doesn't start with a number gives level 0 here.
  showUnlocked(std::atoi(level.c_str()));
}

void UpLevel::showUnlocked(int level) {
  endCells(*UnlockContent, 0);
  int shown = 0;
  // Recipes and buildings share this row and its counter, so the buildings continue where the
  // recipes stop.
  const auto next = [&]() -> SceneObject& {
    SceneObject& cell = cellAt(*UnlockContent, shown);
    popIn(cell, shown++);
    return cell;
  };
  for (const auto& [id, recipe] : SynthesisJsonData::dataForIDDic)
    if (recipe->F_unlocking == level) showItem(next(), recipe->F_item_id, "");
  const auto* buildings = BuildingUnlockJsonData::UnLockLevelBuildingDic.get(level);
  for (const auto& [type, rows] : buildings ? *buildings : ItemCounts()) {
    const auto row = BuildingBaseData::getItemData(type);
    // Types without a base row, and weijiesuodikuai, take no cell; next() must therefore come
    // after this test.
    if (!row || type == BuildingType::weijiesuodikuai) continue;
    SceneObject& cell = next();
    showItem(cell, 0, "");  // the rows of a level don't tell how many more may be built
    cell.findDeep("icon")->get<Image>()->sprite = AssetsManager::LoadBuildingMenuIcon(row->icon);
    cell.findDeep("icon")->setActive(true);
    cell.findDeep("name")->get<Text>()->setText(row->F_name);
  }
  newThings->setActive(shown > 0);
}
