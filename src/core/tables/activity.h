#pragma once

#include "core/cost.h"
#include "core/table.h"

// The levels of the pass, each with a normal and a paid reward. The rows come from the server, as JSON texts;
// the pass window files them.
struct ActiveTicketJsonData : TableRow<ActiveTicketJsonData> {
  COLUMNS(int id, int level, int exp, int rewardType1, int rewardType2, Text reward1, Text reward2,
          Text rewardIcon1, Text rewardIcon2, Text name1, Text name2, Text describe1, Text describe2)

  // Set by the window before init().
  bool normalGetOver = false;
  bool vipGetOver = false;
  int nowLevel = 0;
  bool locked = false;  // the paid rewards

  ItemCounts rewardDic1;
  ItemCounts rewardDic2;

  const ItemCounts& RewardNormal() const { return rewardDic1; }
  const ItemCounts& RewardVip() const { return rewardDic2; }

  void init() override;
  static Row<ActiveTicketJsonData> getItemData(int level);
  static void clear();
  static void members(Class&);
};

// Activities. The server alone says when they are open, and for whom.
struct ActivityJsonData : TableRow<ActivityJsonData> {
  COLUMNS(int id, Text f_name, int f_open_level_min, int f_open_level_max, int f_model_id, int f_type,
          int f_time_type, Text f_time_start, Text f_time_notice, Text f_time_cycle, Text f_time_open,
          Text f_time_score, int f_score_type, Text f_entry_res, Text f_game_res, Text f_des)

  void init() override;
  static Row<ActivityJsonData> getItemData(int id);
  static void members(Class&);
};

// What signing in brings.
struct SignBaseRewardJsonData : TableRow<SignBaseRewardJsonData, std::string> {
  COLUMNS(int id, int f_group_id, int f_index, Text f_reward)

  void init() override;
  static Row<SignBaseRewardJsonData> getItemData(const std::string& str);  // group and index, "11_7"
  static void members(Class&);
};

// The food of the cauldron game.
struct SmallGameNortheastCauldronJsonData : TableRow<SmallGameNortheastCauldronJsonData> {
  COLUMNS(int id, int f_group, int f_group_sequence, int f_synthesis_id, Text F_cost, int f_generate_weight,
          double f_generate_weight_coefficient, int f_steps, int f_steps_min, double f_steps_coefficient,
          int f_satiety, double f_satiety_coefficient)

  void init() override;
  static Row<SmallGameNortheastCauldronJsonData> getItemData(int id);
  static void members(Class&);
};

// Fishing rods.
struct RodJsonData : TableRow<RodJsonData> {
  COLUMNS(int id, int parameter01)

  void init() override;
  static Row<RodJsonData> getItemData(int id);
  static void members(Class&);
};
