#pragma once

#include <vector>

#include "core/tables/hero.h"

class SceneObject;

// Heroes who belong together, as the table of relations says.

std::vector<Row<HeroStarJsonData>> membersOf(int relation);  // each as with one star
void showMembers(SceneObject& row, int relation);            // in a row of HeroModelCards
std::string bondName(int relation);

// What is gained where these conditions are met; empty for none.
std::string bondText(int relation, const std::vector<int>& conditions);
// What the members must reach and what they get for it, line by line.
void showConditions(SceneObject& rows, int relation);
