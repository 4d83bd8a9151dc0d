#pragma once

#include <string>
#include <vector>

#include "engine/class.h"

namespace Tarn {

// Settings of animations, as an authoring tool or a script stores them: named sets of named values.
struct PBTweenData {
  struct V4 {
    std::string key;
    float x = 0, y = 0, z = 0, r = 0;
    std::string text;
    static void members(Class&);
  };
  struct TweenData {
    std::string tweenName;
    std::vector<V4> v4List;
    static void members(Class&);
  };
  struct TweenAniData {
    std::string tweenName;
    std::vector<TweenData> tweenAniList;
    static void members(Class&);
  };
  std::vector<TweenAniData> tweenDataList;
  static void members(Class&);
};

struct PBTweenManager {
  inline static std::vector<std::string> pblist;

  static void saveTweenData(const std::vector<PBTweenData::TweenAniData>& data);  // into the player's folder
  static std::vector<PBTweenData::TweenAniData> getTweenData();                   // of the content
  static void members(Class&);
};

}  // namespace Tarn
