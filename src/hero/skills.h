#pragma once

#include <string>

#include "game/heroMsg.names.h"

// What the skills of heroes say to the player. HeroUpgrade::parseSkillDescribe makes the sentences.

std::string skillText(const std::string& property, int skill, const std::string& color);

// The whole sentence for a row of a hero's table; empty when the row gives no skill.
template <class Row>
std::string skillText(const Row& row, const std::string& color = "") {
  return row.f_property.empty() ? "" : skillText(row.f_property, row.F_skill_id, color);
}

// What a hero can do by his stars and by his level: one sentence, or one for each.
std::string skillsOf(const HeroInfo& hero);
