#pragma once

#include <string>

#include "core/cost.h"
#include "hero/HeroSpineManager.h"

class Image;

// The picture of a reward of the level pass: an item, a piece of a hero, or the hero himself. Its image holds
// the frame of pieces, "heroPiece", and the place of the figure, "hero".
class PassReward {
 public:
  void show(Image& icon, const ItemCounts& reward, const std::string& picture);

 private:
  HeroPortrait hero;
};

// "x12" for a single thing.
std::string countOf(const ItemCounts& reward);
// Asks for a level's reward: 0 that for everybody, 1 the paid one.
void claimPassReward(int level, int type);
