// From which level on the parts of the game can be used.
#include "main/MainMenuManager.h"

#include "core/tables/task.h"
#include "engine/hotfix.h"

int MainMenuManager::unlockLevel(int function) {
  return instance && instance->ready ? UnlockJsonData::getItemData(function) : 999;
}

#define OPENS(name, function)               \
  int MainMenuManager::name() {             \
    HOTFIX_VALUE();                         \
    return unlockLevel(MODEL_ID::function); \
  }
OPENS(HeroUnlockLevel, hero)
OPENS(GetTaskDailyUnlockLevel, taskDaily)
OPENS(GetShopUnlockLevel, shop)
OPENS(SginUnlockLevel, Sgin)
OPENS(GetInventoryUnlockLevel, inventory)
OPENS(ActivityUnlockLevel, Activity)
OPENS(GetEmployUnlockLevel, employ)
OPENS(GetRecommendTaskUnlockLevel, recommendTask)
OPENS(GetMarketUnlockLevel, market)
OPENS(GetMasterUnlockLevel, taskLine)
OPENS(GetHeroShopUnlockLevel, heroShop)
OPENS(GetFishingUnlockLevel, Fishing)
OPENS(GetMiNiGamesBtnUnlockLevel, MiniGame)
