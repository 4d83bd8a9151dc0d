/*
 * Files each recipe by its id, by the item it makes and by its building.
 */
#include "core/tables/production.h"

ROW_MEMBERS(SynthesisJsonData, Cost, dataForIDDic, dataBuildingDic, getItemData, getSynthesisData)

void SynthesisJsonData::init() {
  HOTFIX(this);
  // One map holds both kinds of keys, and the prefixes keep recipe 7 apart from item 7. Going
  // through dataDic therefore meets recipes under both keys.
  dataDic["synthesis_" + std::to_string(id)] = self();
  dataDic["item_" + std::to_string(F_item_id)] = self();
  dataForIDDic[id] = self();
  addOnce(dataBuildingDic[F_building], self());
  readCostUntilFailure(F_cost, costNormal);
}

Row<SynthesisJsonData> SynthesisJsonData::getItemData(int F_item_id) {
  HOTFIX_VALUE(F_item_id);
  return lookUp(dataDic, "item_" + std::to_string(F_item_id));
}

Row<SynthesisJsonData> SynthesisJsonData::getSynthesisData(int id) {
  HOTFIX_VALUE(id);
  return lookUp(dataDic, "synthesis_" + std::to_string(id));
}
