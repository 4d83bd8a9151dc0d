#include "badges/RedDotDataMgr.h"

#include "engine/hotfix.h"

MEMBERS(RedDotDataMgr, void, Main_DailyProgress_isRead, Main_Invetroy_isUnEnought,
        Main_UnLockDiKuai_isUnEnought, Main_Train_isRead, Main_Hero_isRead, BUilding_GoundDic,
        BUilding_PaveMentDic, BUilding_FloorTileDic, BUilding_BreedDic, BUilding_FactoryDic,
        BUilding_DecorateDic, Main_Mail_isRead, Main_Notice_isRead, Main_Task_isRead,
        Main_AchievementTask_isRead, Main_Shop_isRead, Main_Welfare_isRead, Main_Sign_Month_isRead,
        Main_Sign_OnLine_isRead, Main_Activity_isRead, Main_FriendApply_isRead, Main_Express_isRead,
        Main_Port_isRead, Main_Draw_isRead, Main_Steal_isRead, Main_RecommendTaskDic, Main_Charge_isRead,
        Clear)

void RedDotDataMgr::Clear() {
  HOTFIX();
  for (bool* flag : {&Main_DailyProgress_isRead, &Main_Invetroy_isUnEnought, &Main_UnLockDiKuai_isUnEnought,
                     &Main_Train_isRead,         &Main_Hero_isRead,          &Main_Mail_isRead,
                     &Main_Notice_isRead,        &Main_Task_isRead,          &Main_AchievementTask_isRead,
                     &Main_Shop_isRead,          &Main_Welfare_isRead,       &Main_Sign_Month_isRead,
                     &Main_Sign_OnLine_isRead,   &Main_Activity_isRead,      &Main_FriendApply_isRead,
                     &Main_Express_isRead,       &Main_Port_isRead,          &Main_Draw_isRead,
                     &Main_Steal_isRead,         &Main_Charge_isRead})
    *flag = true;
  for (Seen* seen : {&BUilding_GoundDic, &BUilding_PaveMentDic, &BUilding_FloorTileDic, &BUilding_BreedDic,
                     &BUilding_FactoryDic, &BUilding_DecorateDic, &Main_RecommendTaskDic})
    seen->clear();
}
