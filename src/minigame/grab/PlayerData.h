#pragma once

#include "engine/class.h"

// How the grab game is being played, over all levels of the run.
struct PlayerData {
  static PlayerData instance;

  int score = -1;  // the combo: valuables in a row, up to 4; no bonus at -1 and 0
  int previousScore = 0;
  int a = 0;  // asks for saving
  int b = 0;  // 0 while a level runs, 1 after its end, more once the player has gone on
  int Level = 1;
  int totalScore = 0;   // of all levels that have ended
  int Grade = 0;        // of the last object that arrived
  int isMovingToA = 0;  // 1 while the points of a catch fly
  float bValue = 0.2f;  // how tall the last caught object is drawn
  int animation = 0;    // of the character: -1 at rest, 1 at the launch, then counting

  void UpdateScore(int value);
  void UpdatePreviousScore(int value);
  void UpdateLevel(int value);
  void UpdateTotalScore(int value);
  void UpdateGrade(int value);
  void UpdatebValue(int value);
  void UpdateA(int value);
  void UpdateB(int value);
  void UpdateisMovingToA(int value);
  void UpdateAnimation(int value);

  static void members(Class&);
};
