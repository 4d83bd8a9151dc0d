// More room in the warehouse, and which badges depend on what the player holds.
#include "inventory/InventoryManager.h"

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuildingManager.h"
#include "building/UBuildingUnlockCell.h"
#include "building/buildingLevel.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/cost.h"
#include "core/tables/building.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/NotEnoughUIManager.h"
#include "inventory/stock.h"
#include "net/msg.h"
#include "task/Guide.h"
#include "ui/itemCell.h"

using Tarn::CommonVariable;
using Tarn::UserData;

namespace {

void update(bool& lacking, bool lacks, Pim::RedDotDefine badge) {
  lacking = lacks;
  Pim::RedDotSystem::UpdateRedDotState(badge);
}

bool affordable(const BaseFormData::Text& text) {
  ItemCounts cost;
  readCostWithoutFailures(text, cost);
  return holds(cost);
}

// What the warehouse's next level takes; none without a warehouse.
Row<BuildingLevelJsonData> nextUpgrade() {
  const Ref<UBuilding> house = UBuildingManager::building(CommonVariable::InventoryBuildingId);
  return house ? levelOf(*house) : nullptr;
}

}  // namespace

void InventoryManager::checkPriceInfo() {
  HOTFIX(this);
  if (UserData::IsVisitor) return;
  checkUpgrade();
  checkLand();
}

// The costs are shown whatever the player's level is. The highest level has none.
void InventoryManager::checkUpgrade() {
  const auto level = nextUpgrade();
  const bool further = level && !level->F_upgrade_cost.empty();
  upgradeBtn->setActive(further);
  notEnough->ClearRewards();
  int cells = 0;
  if (further) {
    const auto next = BuildingLevelJsonData::getItemData(tableKey(level->F_building_id, level->F_lv + 1));
    if (next) upgradeTip->setText(str("容量 ", UserData::itemBagNum, " → ", next->F_capacity));
    ItemCounts cost;
    readCostWithoutFailures(level->F_upgrade_cost, cost);
    for (const auto& [item, count] : cost) {
      SceneObject& object = cellAt(*upgradeCostContent, cells++);
      object.setActive(true);
      UBuildingUnlockCell& cell = *object.get<UBuildingUnlockCell>();
      if (!cell.init(item, count)) notEnough->AddRewards(item, cell.NeedNum);
    }
  }
  endCells(*upgradeCostContent, cells);
  IsNotEnough = !notEnough->GetRewardGroup.empty();
  update(RedDotDataMgr::Main_Invetroy_isUnEnought,
         !further || IsNotEnough || UserData::level < level->F_player_lv, Pim::RedDotDefine::MainInventory);
}

void InventoryManager::checkLand() {
  constexpr int plot = BuildingType::weijiesuodikuai;
  const auto& opened = UBuildingManager::deleteDic;
  const auto plots = std::ranges::count_if(opened, [](const auto& one) { return one.second == plot; });
  const int number = BuildingUnlockJsonData::numberUpTo(plot, int(plots));
  const auto next = BuildingUnlockJsonData::getItemData(tableKey(plot, number + 1));
  update(RedDotDataMgr::Main_UnLockDiKuai_isUnEnought,
         !next || next->F_build_start_cost.empty() || UserData::level < next->f_level ||
             !affordable(next->F_build_start_cost),
         Pim::RedDotDefine::MainUnLockDiKuai);
}

// --- The player asks for more room ---

void InventoryManager::toShowUpgrade() {
  HOTFIX(this);
  checkPriceInfo();
  upgradeNode->setActive(true);
}

void InventoryManager::hideUpgrade() {
  HOTFIX(this);
  upgradeNode->setActive(false);
}

void InventoryManager::requestUpgrade() {
  HOTFIX(this);
  if (IsNotEnough) return notEnough->ShowUI("Inv");
  if (!mayAsk(MSG::BuildingUpgradeReq)) return;
  BuildingUpgradeReq request;
  request.set_id(CommonVariable::InventoryBuildingId);
  if (upgrade.send(request)) Guide::did(Act::Expanded);
}

// The new counts may still be on their way.
void InventoryManager::UpdateDateShow() {
  HOTFIX(this);
  checkPriceInfo();
  IsNotEnough = false;
}

void InventoryManager::onBuildingUpgrade(bool islevelUp) {
  HOTFIX(this, islevelUp);
  checkPriceInfo();
  if (!islevelUp) return;
  upgrade.answered();
  hideUpgrade();  // the celebration comes
}
