/*
 * Plays a named animation on the character's figure and ties its speed to gamePace, so that it
 * freezes at pace 0 together with the level.
 */
#include "minigame/grab/SpineAnimationController.h"

#include "core/OrlDebug.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "minigame/gamePace.h"

MEMBERS(SpineAnimationController, Component, skeletonAnimation, born, idle, loop, ChangeAnimation)

void SpineAnimationController::frame(float) {
  if (skeletonAnimation) skeletonAnimation->speed = gamePace;
}

void SpineAnimationController::ChangeAnimation(std::string animationName, bool loop) {
  HOTFIX(this, animationName, loop);
  // Looked up at the first change of animation; until then frame() has no figure to slow down
  // unless one was set.
  if (!skeletonAnimation) skeletonAnimation = get<Figure>();
  if (skeletonAnimation) {
    skeletonAnimation->clear();
    skeletonAnimation->play(animationName, loop);
  }
  OrlDebug::Log("正在运行动画: " + animationName);
}
