/*
 * Lists the items of a group as cells, with the locked one marked, and sends the player's choice
 * for the buff to the server. ShowBuffItemChoose stores the buff and its present lock; Sure
 * compares them with CurryPrivilegeCell and closes the panel.
 */
#include "logistics/TrainBuffItemChooseManager.h"

#include "core/cooldown.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/object.h"
#include "game/Buff.pb.h"
#include "logistics/Train.h"
#include "logistics/trainPrivilegeCell.h"
#include "net/msg.h"
#include "net/send.h"
#include "ui/EffectsManager.h"
#include "ui/itemCell.h"

MEMBERS(TrainBuffItemChooseManager, Component, ShowBuffItemChoose, Sure, CloseBuffItemChoose, buffEffect,
        content, trainPrivilegeCell, CurryPrivilegeCell, buffid, nowLockItemID)

void TrainBuffItemChooseManager::ShowBuffItemChoose(int chooseItemGroup, int buffid, int lockItemId) {
  HOTFIX(this, chooseItemGroup, buffid, lockItemId);
  buffEffect->Open(nullptr, false, nullptr);
  this->buffid = buffid;
  nowLockItemID = lockItemId;
  // Cleared first, so that a choice from the last opening can't count for this buff.
  CurryPrivilegeCell = nullptr;
  const std::vector<int>* items = itemRandomJsonData::GroupDataDic.get(chooseItemGroup);
  const int count = items ? int(items->size()) : 0;
  for (int i = 0; i < count; ++i) {
    SceneObject& object = cellAt(*content, i, *trainPrivilegeCell);
    ::trainPrivilegeCell& cell = *object.get<::trainPrivilegeCell>();
    const int item = (*items)[size_t(i)];
    object.setActive(true);
    cell.InitItem(item);
    // Zero or less means that nothing is locked, so no cell is marked.
    if (lockItemId <= 0 || item != lockItemId) continue;
    cell.mark(true);
    CurryPrivilegeCell = cell;
  }
  endCells(*content, count);
}

// Without a chosen item the reward is left to chance.
void TrainBuffItemChooseManager::Sure() {
  HOTFIX(this);
  if (!Train::instance || !mayAsk(MSG::BuildingBuffRewardChooseReq)) return;
  const int chosen = CurryPrivilegeCell ? CurryPrivilegeCell->GetItemId() : 0;
  // With 7 locked, choosing 7 just closes the panel, choosing 9 sends 9, and no choice sends 0.
  if (!CurryPrivilegeCell || chosen != nowLockItemID) {
    BuildingBuffRewardChooseReq request;
    request.set_buildingid(Train::instance->Buildingid());
    BuildingBuffsRewardLockInfo& lock = *request.add_locks();
    lock.set_buffid(buffid);
    lock.set_lockitemid(chosen);
    // If sending fails, the panel stays open and keeps the choice.
    if (!Net::send(request)) return;
  }
  CloseBuffItemChoose();
}

void TrainBuffItemChooseManager::CloseBuffItemChoose() {
  HOTFIX(this);
  // The cells are cleared only once the panel has closed, so they don't vanish while it is still
  // in sight.
  buffEffect->Close(mine([this] { endCells(*content, 0); }), false);
}
