/*
 * Lets the plate behind the text grow anew from nothing at each show, after stopping the tween of
 * an earlier one.
 */
#include "task/AchieveTask.h"

#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"

MEMBERS(AchieveTask, UpMessage, Tip, Show)

void AchieveTask::Show(std::string tip) {
  HOTFIX(this, tip);
  UpMessage::Show();
  Tip->setText(tip);
  SceneObject& plate = *Tip->object().parent();
  plate.setScale(0);
  Tween::stop(plate);
  Tween::scale(plate, 1, 0.2f).ease(Ease::OutBack).delay(0.6f);
}
