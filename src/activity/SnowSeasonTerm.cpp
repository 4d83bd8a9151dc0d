/*
 * Opens and closes the explaining pages of the season as windows, while hide bypasses the window's
 * closing and just switches the object off.
 */
#include "activity/SnowSeasonTerm.h"

#include "engine/hotfix.h"

MEMBERS(SnowSeasonTerm, BaseWindow, show, close, hide)
MEMBERS(SnowSeasonBonusTerm, SnowSeasonTerm)
MEMBERS(SnowSeasonRankTerm, SnowSeasonTerm)

void SnowSeasonTerm::show() {
  HOTFIX(this);
  setOpen(true, nullptr, false, nullptr);
}

void SnowSeasonTerm::close() {
  HOTFIX(this);
  HideWindow(true, nullptr, false);
}

void SnowSeasonTerm::hide() {
  HOTFIX(this);
  object().setActive(false);
}
