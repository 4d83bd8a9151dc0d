/*
 * Files what the shops sell. Most tables are only kept by id, while charge rows are also listed by
 * the group they are shown in, and privileges by their buff. Charge rows can be cleared and filed
 * anew.
 */
#include "core/tables/shop.h"

#include "core/parse.h"

FILED_BY(ShopJsonData, id)
FILED_BY(GiftPckJsonData, id)
FILED_BY(ExchangeJsonData, id)
FILED_BY(GoodsExchangeJsonData, id)
FILED_BY(ItemExchangeJsonData, id)
FILED_BY(MonthlyCardJsonData, id)

ROW_MEMBERS(ChargeJsonData, limitNow, refreshTime, Reward, displayListDic,
            (getItemData, Row<ChargeJsonData>(int), Row<ChargeJsonData>(int, int)), getItemList,
            getChargeList, clear)
ROW_MEMBERS(PrivilegeParameterJsonData, dataForBuffDic, getItemData)

LOOKED_UP_BY(ChargeJsonData, int)
LOOKED_UP_BY(PrivilegeParameterJsonData, int)

void ChargeJsonData::init() {
  HOTFIX(this);
  dataDic[id] = self();
  addOnce(displayListDic[showGroup], self());
  if (!reward.absent()) readCostWithoutFailures(reward, rewardData);
}

Row<ChargeJsonData> ChargeJsonData::getItemData(int group, int index) {
  HOTFIX_VALUE(group, index);
  const auto* rows = displayListDic.get(group);
  // The index counts from 0 within the group's list; an unknown group or an index outside the list
  // gives null.
  return rows && index >= 0 && index < int(rows->size()) ? (*rows)[index] : nullptr;
}

std::vector<Row<ChargeJsonData>> ChargeJsonData::getItemList(int group) {
  HOTFIX_VALUE(group);
  return lookUp(displayListDic, group);
}

OrderedMap<int, std::vector<Row<ChargeJsonData>>> ChargeJsonData::getChargeList() {
  HOTFIX_VALUE();
  return displayListDic;
}

void ChargeJsonData::clear() {
  HOTFIX();
  // Both maps hold the rows, so both are emptied. As init only adds to the lists, rows of an
  // earlier filing would otherwise stay on display.
  displayListDic.clear();
  dataDic.clear();
}

void PrivilegeParameterJsonData::init() {
  HOTFIX(this);
  dataDic[ID] = self();
  // A buff_id that is no whole number leaves the row to be found by ID only.
  if (const auto buff = wholeNumber(buff_id)) dataForBuffDic[*buff] = self();
}
