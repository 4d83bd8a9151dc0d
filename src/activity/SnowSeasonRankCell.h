#pragma once

#include "engine/component.h"
#include "game/ActivityMsg.names.h"

class Image;
class Text;

// Somebody in a ranking of the snow season.
class SnowSeasonRankCell : public Component {
 public:
  Bound<Text> itemNum;  // of what the place brings

  void init(const ScoreRankInfo& info, int rewardId, std::string scoreName);

  static void members(Class&);

 private:
  Bound<Image> itemIcon, headIcon;
  Bound<Text> rankNum, scoreTip, userName;
};
