#pragma once

#include "core/cost.h"
#include "core/table.h"

// What the item shops sell.
struct ShopJsonData : TableRow<ShopJsonData> {
  COLUMNS(int id, int F_item_id, Text F_purchase, int F_number, int F_weight, int F_lv, int F_chart,
          int F_Group)

  void init() override;
  static Row<ShopJsonData> getItemData(int id);
  static void members(Class&);
};

// Packs that hold several things.
struct GiftPckJsonData : TableRow<GiftPckJsonData> {
  COLUMNS(int id, int F_group, int F_level, int F_type, int F_parameter, Text name, Text txt, Text F_icon,
          int F_item, int F_num, int reward_type, int F_pay_id, Text obtain)

  void init() override;
  static Row<GiftPckJsonData> getItemData(int id);
  static void members(Class&);
};

// Items for other items, in the task window.
struct ExchangeJsonData : TableRow<ExchangeJsonData> {
  COLUMNS(int id, int f_level_min, int f_level_max, int f_group, int f_weight, Text F_title, Text F_describe,
          Text f_cost_item, Text f_gain_item)

  void init() override;
  static Row<ExchangeJsonData> getItemData(int id);
  static void members(Class&);
};

// Real goods and other things for points.
struct GoodsExchangeJsonData : TableRow<GoodsExchangeJsonData> {
  COLUMNS(int id, int F_type, int F_sign, Text F_title, Text F_item, Text F_goods_icon, Text F_goods_photo,
          int F_goods_num, Text F_purchase)

  void init() override;
  static Row<GoodsExchangeJsonData> getItemData(int id);
  static void members(Class&);
};

// The swap shop of the activities.
struct ItemExchangeJsonData : TableRow<ItemExchangeJsonData> {
  COLUMNS(int id, int num, int itemId, int limit_day_num, int limit_num)

  void init() override;
  static Row<ItemExchangeJsonData> getItemData(int id);
  static void members(Class&);
};

// What is sold for money. The rows come from the server, as JSON texts; the windows that show them file them.
struct ChargeJsonData : TableRow<ChargeJsonData> {
  COLUMNS(int id, int type, Text name, Text des, int parameter, Text channel, Text moneyType,
          double moneyYuan, Text moneyGame, Text moneyGameOriginal, Text reward, int showGroup, int showPoint,
          int limitCycle, int limitNum, int showType, Text showIcon, Text showTitle, Text showBoard,
          int payType, Text special, int moduleId)

  int limitNow = 0;  // set by the recharge window, as the server counts
  int64_t refreshTime = 0;
  ItemCounts rewardData;

  inline static OrderedMap<int, std::vector<Row<ChargeJsonData>>> displayListDic;  // by showGroup

  const ItemCounts& Reward() const { return rewardData; }

  void init() override;
  static Row<ChargeJsonData> getItemData(int id);
  static Row<ChargeJsonData> getItemData(int group, int index);
  static std::vector<Row<ChargeJsonData>> getItemList(int group);
  static OrderedMap<int, std::vector<Row<ChargeJsonData>>> getChargeList();
  static void clear();
  static void members(Class&);
};

// What the monthly card offers.
struct MonthlyCardJsonData : TableRow<MonthlyCardJsonData> {
  COLUMNS(int id, int F_group, int F_type_tag, int F_board_type, Text F_display_value, Text F_name,
          Text F_describe, Text F_icon, int F_item_id, int F_item_num, int F_reward_type, int F_buff_id)

  void init() override;
  static Row<MonthlyCardJsonData> getItemData(int id);
  static void members(Class&);
};

// Privileges that can be bought.
struct PrivilegeParameterJsonData : TableRow<PrivilegeParameterJsonData> {
  COLUMNS(int ID, Text title, Text content, Text price_original, Text price_now, Text buff_id,
          int charge_type)

  inline static OrderedMap<int, Row<PrivilegeParameterJsonData>> dataForBuffDic;  // by the buff it grants

  void init() override;
  static Row<PrivilegeParameterJsonData> getItemData(int ID);
  static void members(Class&);
};
