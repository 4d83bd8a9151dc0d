/*
 * Keeps the thief's figure under an anchor in the town, copied from a template on first use and
 * switched on and off after that. InItStealNPC() remembers his building; from then on frame()
 * compares it and the visiting state with what is shown, until leave() forgets it. A reward pops
 * up at his figure.
 */
#include "social/StealMap.h"

#include "building/UBuildingManager.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "game/Info.pb.h"
#include "social/mapStealNPCCell.h"
#include "toast/ToastManager.h"

MEMBERS(StealMap, Component, instance, CurryNode, InItStealNPC, InitNPC, leave, NPCNode, StealNPCTemplate,
        GetInstance)

Ref<StealMap> StealMap::instance;

Ref<StealMap> StealMap::GetInstance() {
  HOTFIX_VALUE();
  if (!instance) instance = Scene::findComponent<StealMap>();
  return instance;
}

mapStealNPCCell* StealMap::thief() const {
  return CurryNode && CurryNode->childCount() ? CurryNode->child(0).get<mapStealNPCCell>() : nullptr;
}

void StealMap::InItStealNPC(int buildingID) {
  HOTFIX(this, buildingID);
  beside = buildingID;
  if (thief()) thief()->object().setActive(false);
  // If the building isn't there yet, he stays hidden until frame() finds it.
  if (UBuildingManager::buildingDic.contains(buildingID)) InitNPC(0);
}

void StealMap::InitNPC(int PositionID) {
  HOTFIX(this, PositionID);
  if (PositionID < 0 || PositionID >= int(NPCNode.size())) return;
  CurryNode = NPCNode[PositionID];
  if (!CurryNode) return;
  if (!thief()) copy(*StealNPCTemplate, CurryNode.get());
  thief()->InitStealNpcCell(NPCPosition[PositionID]);
  thief()->object().setActive(true);
}

void StealMap::leave() {
  HOTFIX(this);
  // With 0 here frame() returns at once, so it can neither hide him nor put him back at his place
  // while he runs. The cell switches itself off when the run ends.
  beside = 0;
  if (thief() && thief()->object().active()) thief()->runAway();
}

void StealMap::dropReward(const Item& reward) {
  if (thief() && ToastManager::Instance)
    ToastManager::Instance->createGetItem(thief()->object(), reward.itemid(), reward.num());
}

// He doesn't come along when the player visits somebody, and is still there afterwards.
void StealMap::frame(float) {
  if (!beside) return;
  const bool home = !Tarn::UserData::IsVisitor && UBuildingManager::buildingDic.contains(beside);
  const bool shown = thief() && thief()->object().active();
  if (home && !shown) InitNPC(0);
  if (!home && shown) thief()->object().setActive(false);
}
