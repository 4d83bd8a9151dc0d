/*
 * Files activity rows under their keys and, for the pass, works out the rewards of each level.
 */
#include "core/tables/activity.h"

FILED_BY(ActivityJsonData, id)
FILED_BY(SmallGameNortheastCauldronJsonData, id)
FILED_BY(RodJsonData, id)

ROW_MEMBERS(ActiveTicketJsonData, normalGetOver, vipGetOver, nowLevel, locked, RewardNormal, RewardVip,
            getItemData, clear)
ROW_MEMBERS(SignBaseRewardJsonData, getItemData)

LOOKED_UP_BY(ActiveTicketJsonData, int)
LOOKED_UP_BY(SignBaseRewardJsonData, const std::string&)

void ActiveTicketJsonData::init() {
  HOTFIX(this);
  // Filed by level, not id: a later row of the same level takes the place of the earlier one.
  dataDic[level] = self();
  readCostUntilFailure(reward1, rewardDic1);
  readCostUntilFailure(reward2, rewardDic2);
}

void ActiveTicketJsonData::clear() {
  HOTFIX();
  // Otherwise levels of an earlier pass would remain if the next one has fewer.
  dataDic.clear();
}

void SignBaseRewardJsonData::init() {
  HOTFIX(this);
  dataDic[tableKey(f_group_id, f_index)] = self();
}
