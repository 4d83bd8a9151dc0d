#pragma once

#include "core/cost.h"
#include "core/table.h"

// What factories, farms and pens make, from what and in what time.
struct SynthesisJsonData : TableRow<SynthesisJsonData, std::string> {
  COLUMNS(int id, int F_item_id, int binding_item_id, Text F_name, int F_unlocking, int F_time, Text F_cost,
          int F_number, int F_exp, int F_building, int F_show_or_not, int F_jump)

  ItemCounts costNormal;

  inline static OrderedMap<int, Row<SynthesisJsonData>> dataForIDDic;
  inline static OrderedMap<int, std::vector<Row<SynthesisJsonData>>> dataBuildingDic;

  const ItemCounts& Cost() const { return costNormal; }

  void init() override;
  static Row<SynthesisJsonData> getItemData(int F_item_id);  // the last recipe that makes the item
  static Row<SynthesisJsonData> getSynthesisData(int id);
  static void members(Class&);
};
