#include "ui/loadingwait.h"

#include <cmath>

#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/utf.h"

MEMBERS(loadingwait, Component, tip, showTip)

void loadingwait::showTip(std::string tip) {
  HOTFIX(this, tip);
  this->tip = std::move(tip);
}

void loadingwait::started() {
  index = 0;
  tiptext = get<Text>();
}

void loadingwait::frame(float seconds) {
  constexpr int dots = 6;
  constexpr float perSecond = 2;
  index = std::fmod(index + perSecond * seconds, float(dots));
  if (tiptext) tiptext->setText(std::string(Utf::part(tip, 0, Utf::length(tip) - dots + 1 + int(index))));
}
