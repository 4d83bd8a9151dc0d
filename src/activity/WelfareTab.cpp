#include "activity/WelfareTab.h"

#include "activity/WelfareManager.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"

MEMBERS(WelfareTab, Component, infoType, InitTab, Choose, unChoose, badge, tabIcon, tabButton, tabTxt,
        selectImg, normalImg, chooseTabNameColor, unChooseTabNameColor, chooseEffectColor,
        unChooseEffectColor)

void WelfareTab::InitTab(int type, Ref<WelfareManager> window) {
  HOTFIX(this, type, window);
  constexpr const char* labels[] = {"七日奖励", "累签", "每日签到", "在线奖励"};
  infoType = type;
  manager = window;
  if (type >= 1 && type <= int(std::size(labels))) tabTxt->setText(labels[type - 1]);
  mark(manager->waiting.contains(type));
  unChoose();
}

void WelfareTab::mark(bool waits) {
  badge->setActive(waits);
}

void WelfareTab::Choose(bool frombutton) {
  HOTFIX(this, frombutton);
  const Ref<WelfareTab> before = manager->currentBtn;
  if (frombutton && before == Ref(this)) return;
  if (before) before->unChoose();
  manager->currentBtn = this;
  show(true);
}

void WelfareTab::unChoose() {
  HOTFIX(this);
  show(false);
}

void WelfareTab::show(bool chosen) {
  manager->Panels.at(infoType - 1)->setActive(chosen);
  tabIcon->sprite = chosen ? selectImg : normalImg;
  tabButton->setEnabled(!chosen);
  tabTxt->color = chosen ? chooseTabNameColor : unChooseTabNameColor;
  tabTxt->outline = chosen ? chooseEffectColor : unChooseEffectColor;
}
