#include "badges/RedDotItem.h"

#include "engine/hotfix.h"
#include "engine/text.h"

using Pim::RedDotSystem;

MEMBERS(RedDotItem, Component, redKey, redDotObj, countText, OnRedDotStateChangeEvent)

void RedDotItem::started() {
  RedDotSystem::RegisterRedDotChangeEvent(redKey, {this, &RedDotItem::OnRedDotStateChangeEvent});
  RedDotSystem::UpdateRedDotState(redKey);
}

void RedDotItem::shown() {
  RedDotSystem::UpdateRedDotState(redKey);
}

void RedDotItem::destroyed() {
  RedDotSystem::UnRegisterRedDotChangeEvent(redKey, {this, &RedDotItem::OnRedDotStateChangeEvent});
}

void RedDotItem::OnRedDotStateChangeEvent(Pim::RedDotType type, bool active, int count) {
  HOTFIX(this, type, active, count);
  const bool counts = type != Pim::RedDotType::Normal;
  redDotObj->setActive(active);
  if (counts) countText->setText(std::to_string(count));
  countText->object().setActive(counts);
}
