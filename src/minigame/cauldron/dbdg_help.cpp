/*
 * Leafs through the pages of the help panel: each turn starts a short wait, during which frame()
 * hides the tip and onClickNext ignores touches.
 */
#include "minigame/cauldron/dbdg_help.h"

#include <algorithm>

#include "engine/hotfix.h"
#include "engine/image.h"

MEMBERS(dbdg_help, Component, index, waittime, show, onClickNext, tip, icon, iconSprite, maxindex, back)

namespace {

constexpr float turning = 0.2f;  // seconds

}  // namespace

void dbdg_help::show() {
  HOTFIX(this);
  index = 0;
  waittime = turning;
  showPage();
  object().setActive(true);
}

void dbdg_help::showPage() {
  icon->sprite = iconSprite.at(size_t(index));
  back->setActive(index > 0);
}

void dbdg_help::frame(float seconds) {
  if (waittime <= 0) return;
  waittime -= seconds;
  tip->setActive(waittime <= 0);
}

void dbdg_help::onClickNext(bool isNext) {
  HOTFIX(this, isNext);
  if (waittime > 0) return;
  waittime = turning;
  index = std::max(index + (isNext ? 1 : -1), 0);
  // With maxindex 4 the pages are 0 to 3; going on from 3 closes the panel, going back from 0
  // stays there.
  if (index < maxindex)
    showPage();
  else
    object().setActive(false);
}
