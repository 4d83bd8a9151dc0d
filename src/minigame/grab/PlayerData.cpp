#include "minigame/grab/PlayerData.h"

#include "engine/hotfix.h"

MEMBERS(PlayerData, void, score, previousScore, a, b, Level, totalScore, Grade, isMovingToA, bValue,
        animation, UpdateScore, UpdatePreviousScore, UpdateLevel, UpdateTotalScore, UpdateGrade, UpdatebValue,
        UpdateA, UpdateB, UpdateisMovingToA, UpdateAnimation)

PlayerData PlayerData::instance;

void PlayerData::UpdateScore(int value) {
  HOTFIX(value);
  score = value;
}

void PlayerData::UpdatePreviousScore(int value) {
  HOTFIX(value);
  previousScore = value;
}

void PlayerData::UpdateLevel(int value) {
  HOTFIX(value);
  Level = value;
}

void PlayerData::UpdateTotalScore(int value) {
  HOTFIX(value);
  totalScore = value;
}

void PlayerData::UpdateGrade(int value) {
  HOTFIX(value);
  Grade = value;
}

void PlayerData::UpdatebValue(int value) {
  HOTFIX(value);
  bValue = float(value);
}

void PlayerData::UpdateA(int value) {
  HOTFIX(value);
  a = value;
}

void PlayerData::UpdateB(int value) {
  HOTFIX(value);
  b = value;
}

void PlayerData::UpdateisMovingToA(int value) {
  HOTFIX(value);
  isMovingToA = value;
}

void PlayerData::UpdateAnimation(int value) {
  HOTFIX(value);
  animation = value;
}
