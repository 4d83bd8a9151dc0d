#pragma once

#include "core/table.h"

struct HeroStarJsonData;
using HeroStars = OrderedMap<int, Row<HeroStarJsonData>>;  // one hero's rows by star

// What a hero is at each star. Each hero's row of star 1 comes first in the table.
struct HeroStarJsonData : TableRow<HeroStarJsonData, int, Row<HeroStars>> {
  COLUMNS(int id, int f_hero_id, int F_hero_star, Text F_hero_icon, Text F_hero_name, Text F_describe,
          int F_quality, Text F_hero_model, Text F_star_upgrade_cost, int F_hero_relation_main,
          int F_skill_id, Text F_hero_sell, int F_hero_type, Text F_hero_mark, Text f_property, Text F_action,
          Text F_recommend_proportion)

  std::vector<Text> actions;  // three names of animations, some may be absent
  Vec2 scale;                 // on the cells of recommended tasks; only on a hero's first row

  inline static std::vector<int> RecommendTaskdataDic;  // the heroes that recommend tasks

  const std::vector<Text>& Actions() const { return actions; }
  Vec2 Scale() const { return scale; }

  void init() override;
  static Row<const HeroStars> getItemData(int heroId);
  static Row<HeroStarJsonData> star(int heroId, int star);
  static void members(Class&);

 private:
  void recommend();
};

// The levels of friendship with a hero.
struct HeroFavorJsonData : TableRow<HeroFavorJsonData, std::string> {
  COLUMNS(int id, int f_hero_id, Text f_property, int f_favor_lv, int f_hero_favor_exp, int F_skill_id)

  inline static OrderedMap<int, int> maxLevelDataDic;  // hero to the top level

  void init() override;
  static Row<HeroFavorJsonData> getItemData(const std::string& str);  // hero and level, "4_2"
  static void members(Class&);
};

// How much experience an item gives to a hero.
struct HeroItemExpJsonData : TableRow<HeroItemExpJsonData, int, std::vector<Row<HeroItemExpJsonData>>> {
  COLUMNS(int id, int f_hero_id, int f_item_id, int f_exp, Text f_like)

  inline static OrderedMap<std::string, Row<HeroItemExpJsonData>> HeroItemDic;  // hero and item, "4_1001"

  void init() override;
  static void members(Class&);
};

// What the members of a relation must reach, and what they get for it.
struct HeroRelationConditionJsonData : TableRow<HeroRelationConditionJsonData> {
  COLUMNS(int id, int f_relation_id, Text f_des, Text f_hero_relation_condition, Text f_property,
          int F_skill_describe_id)

  inline static OrderedMap<int, std::vector<Row<HeroRelationConditionJsonData>>> heroRelationConDic;

  void init() override;
  static Row<HeroRelationConditionJsonData> getItemData(int id);
  static void members(Class&);
};

// Heroes that belong together.
struct HeroRelationMainJsonData : TableRow<HeroRelationMainJsonData> {
  COLUMNS(int id, Text f_hero_ids, Text f_name, Text F_des)

  void init() override;
  static Row<HeroRelationMainJsonData> getItemData(int id);
  static void members(Class&);
};

// The ways to draw heroes, with what they cost ("1=100").
struct HeroDrawConfigJsonData : TableRow<HeroDrawConfigJsonData> {
  COLUMNS(int id, int f_count_type, Text F_cost1, Text F_cost2, int F_draw_num, Text F_one_reward)

  void init() override;
  static Row<HeroDrawConfigJsonData> getItemData(int id);
  static void members(Class&);
};

// What can be drawn, and how often.
struct HeroDrawInfoJsonData : TableRow<HeroDrawInfoJsonData> {
  COLUMNS(int id, int f_group, int f_weight, int f_reward_id, int f_reward_num)

  void init() override;
  static Row<HeroDrawInfoJsonData> getItemData(int id);
  static void members(Class&);
};

// What the preview of the draw shows.
struct HeroDrawPreviewJsonData : TableRow<HeroDrawPreviewJsonData> {
  COLUMNS(int id, Text name, int f_reward_id)

  void init() override;
  static Row<HeroDrawPreviewJsonData> getItemData(int id);  // by f_reward_id
  static void members(Class&);
};

// The texts of skills.
struct SkillDescribeJsonData : TableRow<SkillDescribeJsonData> {
  COLUMNS(int id, int f_skill_id, Text f_num_type, Text F_skill_describe, Text F_skill_title)

  void init() override;
  static Row<SkillDescribeJsonData> getItemData(int id);
  static void members(Class&);
};
