/*
 * Switches the panel on, plays "tanchu" and changes to "idle" after 0.6 seconds.
 */
#include "task/UpMessage.h"

#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/object.h"

MEMBERS(UpMessage, Component, board, Show)

void UpMessage::Show() {
  HOTFIX(this);
  object().setActive(true);
  board->play("tanchu");
  board->playLater(0.6f, "idle", true);
}
