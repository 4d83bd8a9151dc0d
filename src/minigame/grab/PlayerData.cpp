/*
 * Holds the one shared state of the grab game, with a setter for each field. Manager, SetUp and
 * Save use the fields of the instance directly, so the setters are no gate: they check no range
 * and announce no change. Code that depends on a change has to look again, as Save does in each
 * frame.
 */
#include "minigame/grab/PlayerData.h"

#include "engine/hotfix.h"

MEMBERS(PlayerData, void, score, previousScore, a, b, Level, totalScore, Grade, isMovingToA, bValue,
        animation, UpdateScore, UpdatePreviousScore, UpdateLevel, UpdateTotalScore, UpdateGrade, UpdatebValue,
        UpdateA, UpdateB, UpdateisMovingToA, UpdateAnimation)

PlayerData PlayerData::instance;

void PlayerData::UpdateScore(int value) {
  HOTFIX(this, value);
  score = value;
}

void PlayerData::UpdatePreviousScore(int value) {
  HOTFIX(this, value);
  previousScore = value;
}

void PlayerData::UpdateLevel(int value) {
  HOTFIX(this, value);
  Level = value;
}

void PlayerData::UpdateTotalScore(int value) {
  HOTFIX(this, value);
  totalScore = value;
}

void PlayerData::UpdateGrade(int value) {
  HOTFIX(this, value);
  Grade = value;
}

void PlayerData::UpdatebValue(int value) {
  HOTFIX(this, value);
  // The height comes in as a whole number: 1 is kept as 1.0.
  bValue = float(value);
}

void PlayerData::UpdateA(int value) {
  HOTFIX(this, value);
  a = value;
}

void PlayerData::UpdateB(int value) {
  HOTFIX(this, value);
  b = value;
}

void PlayerData::UpdateisMovingToA(int value) {
  HOTFIX(this, value);
  isMovingToA = value;
}

void PlayerData::UpdateAnimation(int value) {
  HOTFIX(this, value);
  animation = value;
}
