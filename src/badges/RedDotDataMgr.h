#pragma once

#include <map>
#include <string>

#include "engine/class.h"

// What the badges depend on, as the features and the server tell it. A feature that writes here says so with
// RedDotSystem::UpdateRedDotState.
struct RedDotDataMgr {
  using Seen = std::map<std::string, bool>;  // what may carry a badge, and whether the player has seen it

  // False while something new waits.
  inline static bool Main_DailyProgress_isRead = true, Main_Train_isRead = true, Main_Hero_isRead = true,
                     Main_Mail_isRead = true, Main_Notice_isRead = true, Main_Task_isRead = true,
                     Main_AchievementTask_isRead = true, Main_Shop_isRead = true, Main_Welfare_isRead = true,
                     Main_Sign_Month_isRead = true, Main_Sign_OnLine_isRead = true,
                     Main_Activity_isRead = true, Main_FriendApply_isRead = true, Main_Express_isRead = true,
                     Main_Port_isRead = true, Main_Draw_isRead = true, Main_Steal_isRead = true,
                     Main_Charge_isRead = true;
  // False when the player has what it takes.
  inline static bool Main_Invetroy_isUnEnought = true, Main_UnLockDiKuai_isUnEnought = true;

  // The tabs of the build menu, by building type.
  inline static Seen BUilding_GoundDic, BUilding_PaveMentDic, BUilding_FloorTileDic, BUilding_BreedDic,
      BUilding_FactoryDic, BUilding_DecorateDic;
  inline static Seen Main_RecommendTaskDic;  // by "RecommendTask" and the task's number

  static void Clear();
  static void members(Class&);
};
