#pragma once

#include <string>
#include <vector>

#include "game/ActivityMsg.names.h"

// The score of an activity, with rewards at its steps: over the port, the daily tasks and the mini games.
namespace ScoreSteps {

enum State { Ahead, Ready, Claimed };  // of a step

void ask(int activity, const std::string& tag);  // the answer brings the tag back
bool claim(int activity, int score);
std::vector<ScoreReward> sorted(const ScoreInfoRes& info);
// How full the way to each step is. On a bar all ways have the same length, however far apart the scores are.
std::vector<float> ways(int score, const std::vector<ScoreReward>& steps);
float filled(const std::vector<float>& ways);

}  // namespace ScoreSteps
