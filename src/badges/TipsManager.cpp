/*
 * Picks one hint when the window opens and acts on it when tapped. opens chooses by a fixed
 * priority and keeps the choice in TipsType, which OnClickView later reads to decide where to
 * lead.
 */
#include "badges/TipsManager.h"

#include "badges/RedDotSystem.h"
#include "building/UBuildingManager.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"
#include "ui/wanted.h"

MEMBERS(TipsManager, BaseWindow, TipsType, OnClickView, OnClose, tipTxt)

namespace {

// Indexed by int(TipsType), so the order must stay that of Tips.
constexpr const char* TipsString[] = {"", "仓库已刷新", "有新地块可解锁", "仓库可升级"};

bool waits(Pim::RedDotDefine badge) {
  const auto node = Pim::RedDotSystem::mRedDotLogicDic.get(badge);
  // A badge without a node counts as not waiting.
  return node && node->redDotActive;
}

}  // namespace

bool TipsManager::opens(Ref<UBuilding>) {
  using Badge = Pim::RedDotDefine;
  // The first that waits wins: with both land and warehouse waiting, it is Land.
  TipsType = waits(Badge::MainShop)           ? Tips::Shop
             : waits(Badge::MainUnLockDiKuai) ? Tips::Land
             : waits(Badge::MainInventory)    ? Tips::Warehouse
                                              : Tips::None;
  tipTxt->setText(TipsString[int(TipsType)]);
  return true;
}

void TipsManager::OnClickView() {
  HOTFIX(this);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  switch (TipsType) {
    case Tips::Shop:
      main->openShop(nullptr);
      break;
    case Tips::Land:
      for (const auto& [id, plot] : UBuildingManager::buildingDic)
        if (plot && plot->isPlot() && plot->GetCheckCanUnlock())
          wantAt(plot, [main, plot = plot] { main->OpenUnlockBuildingWindow(plot); });
      break;
    case Tips::Warehouse:
      main->openInventory();
      break;
    case Tips::None:
      break;
  }
  // Closes after every choice, None included.
  OnClose();
}

void TipsManager::OnClose() {
  HOTFIX(this);
  close();
}
