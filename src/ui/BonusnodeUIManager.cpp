#include "ui/BonusnodeUIManager.h"

#include "building/UBuilding.h"
#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "main/MainButtonUi.h"
#include "ui/BonusnodeUI.h"
#include "ui/WindowManager.h"

MEMBERS(BonusnodeUIManager, Component, GetRewardGroup, Offest, AddRewards, ClearRewards, ShowUI, CloseUI,
        OnPointerDown, OnPointerUp)

void BonusnodeUIManager::AddRewards(int ItemId, int num) {
  HOTFIX(this, ItemId, num);
  GetRewardGroup[ItemId] += num;
}

void BonusnodeUIManager::ClearRewards() {
  HOTFIX(this);
  GetRewardGroup.clear();
}

void BonusnodeUIManager::ShowUI(Ref<SceneObject> pos) {
  HOTFIX(this, pos);
  if (const Ref<MainButtonUi> main = MainButtonUi::_instance)
    main->OpenBonusnodeUI(GetRewardGroup, pos, Offest, {}, WindowType::bonusnode);
}

void BonusnodeUIManager::CloseUI() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindowUI(WindowType::bonusnode);
}

void BonusnodeUIManager::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  ShowUI(object());
}

void BonusnodeUIManager::OnPointerUp(const PointerEvent& event) {
  HOTFIX(this, event);
  CloseUI();
}

// Its window may close under the finger and take it along, so that it hears of no release. All of them may be
// closing, for a new level: the list goes without a word, or a lesson would begin too early.
void BonusnodeUIManager::hidden() {
  if (const auto list = MainButtonUi::opened<BonusnodeUI>(WindowType::bonusnode))
    list->object().setActive(false);
}
