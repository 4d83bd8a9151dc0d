// Idle buildings and fields: now and then one of them shows the player that it could work.
#include "building/UBuildingManager.h"

#include "core/UserData.h"
#include "core/chance.h"
#include "engine/hotfix.h"
#include "net/NetManager.h"

void UBuildingManager::UpdateRedDotSynthesisDataTips() {
  HOTFIX(this);
  if (const Building shown = std::exchange(curryRedDotIdleBuilding, nullptr))
    if (const auto tip = shown->GetRedDotTipsUI()) tip->setActive(false);
  UpdateSynthesisTime = Net::Connection::now();
}

// Fields first, as they are soon at work again.
void UBuildingManager::pointAtIdle() {
  constexpr int offestTime = 60;  // seconds
  const int64_t now = Net::Connection::now();
  if (Tarn::UserData::IsVisitor || curryRedDotIdleBuilding || UpdateSynthesisTime < 1 ||
      UpdateSynthesisTime + offestTime >= now)
    return;
  UpdateSynthesisTime = now;
  const auto& idle = GengDiRedDotIdle.empty() ? buildingRedDotIdle : GengDiRedDotIdle;
  if (idle.empty()) return;
  curryRedDotIdleBuilding = std::next(idle.begin(), chance(0, int(idle.size()) - 1))->second;
  if (!curryRedDotIdleBuilding) return;
  if (const auto tip = curryRedDotIdleBuilding->GetRedDotTipsUI()) tip->setActive(true);
}
