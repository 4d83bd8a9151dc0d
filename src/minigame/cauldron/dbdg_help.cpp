#include "minigame/cauldron/dbdg_help.h"

#include <algorithm>

#include "engine/hotfix.h"
#include "engine/image.h"

MEMBERS(dbdg_help, Component, index, waittime, show, onClickNext, tip, icon, iconSprite, maxindex)

namespace {

constexpr float turning = 0.2f;  // seconds

}  // namespace

void dbdg_help::show() {
  HOTFIX(this);
  index = 0;
  waittime = turning;
  icon->sprite = iconSprite.at(0);
  object().setActive(true);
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
  if (index < maxindex)
    icon->sprite = iconSprite.at(size_t(index));
  else
    object().setActive(false);
}
