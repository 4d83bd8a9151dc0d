#include "ui/BonusnodeUI.h"

#include "engine/hotfix.h"
#include "ui/itemCell.h"
#include "ui/keepOnScreen.h"

MEMBERS(BonusnodeUI, PopUpWindow, RewardShow, ResetPos, board, cells)

void BonusnodeUI::RewardShow(OrderedMap<int, int> RewardGroup) {
  HOTFIX(this, RewardGroup);
  int shown = 0;
  for (const auto& [item, count] : RewardGroup) showItem(cellAt(*cells, shown++), item, str("x", count));
  endCells(*cells, shown);
}

void BonusnodeUI::ResetPos(Ref<SceneObject> pos, float Offset) {
  HOTFIX(this, pos, Offset);
  object().setWorldPosition(pos->worldPosition() + Vec3{0, Offset});
  keepOnScreen(object(), board->size());
}
