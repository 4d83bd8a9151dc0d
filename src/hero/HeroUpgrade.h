#pragma once

#include <string>
#include <vector>

#include "core/table.h"
#include "protocol/messages.h"

// What the skills of heroes say to the player.
struct HeroUpgrade {
  // The sentence of a skill, with the values of all these properties added up. `destype` 0 leaves the numbers
  // out, above 0 gives the first number alone. The color is that of the values, such as "#17BF53".
  static std::string parseSkillDescribe(std::vector<std::string> datalist, int skilldesid, int destype,
                                        std::string color);

  static void members(Class&);
};

// The whole sentence for a row of a hero's table; empty when the row gives no skill.
template <class Row>
std::string skillText(const Row& row, const std::string& color = "") {
  return row.f_property.empty()
             ? ""
             : HeroUpgrade::parseSkillDescribe({row.f_property}, row.F_skill_id, -1, color);
}

// What a hero can do by his stars and by his level: one sentence, or one for each.
std::string skillsOf(const HeroInfo& hero);
