/*
 * Switches a toggle and keeps its marks in step with its state. A click and setOn() both turn off
 * the others of the same group first, but only a click fires change, for those turned off and then
 * for the toggle itself.
 */
#include "engine/toggle.h"

MEMBERS(Toggle, Control, change, onMark, offMark, on_, setOn)
MEMBERS(ToggleGroup, Component, allowNone, chosen)

void Toggle::setOn(bool on) {
  if (on) turnOffOthers();
  on_ = on;
  show();
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (!usable()) return;
  const ToggleGroup* group = object().inParents<ToggleGroup>();
  if (on_ && group && !group->allowNone) return;
  // Held by Ref, since a listener of change may destroy a toggle that is still to be told. All
  // states are set before the first listener runs.
  std::vector<Ref<Toggle>> changed;
  if (!on_)
    for (Toggle* other : turnOffOthers()) changed.push_back(other);
  on_ = !on_;
  show();
  changed.push_back(this);
  for (const Ref<Toggle>& one : changed)
    if (one) one->change(one->on_);
}

// Answers those that were on.
std::vector<Toggle*> Toggle::turnOffOthers() {
  std::vector<Toggle*> others;
  if (const ToggleGroup* group = object().inParents<ToggleGroup>()) others = group->toggles();
  std::erase_if(others, [this](const Toggle* other) { return other == this || !other->on_; });
  for (Toggle* other : others) {
    other->on_ = false;
    other->show();
  }
  return others;
}

void Toggle::show() {
  if (onMark) onMark->setActive(on_);
  if (offMark) offMark->setActive(!on_);
}

std::vector<Toggle*> ToggleGroup::toggles() const {
  std::vector<Toggle*> all = object().inChildren<Toggle>(true);
  // Toggles of a group nested inside this one belong to that group.
  std::erase_if(all, [this](const Toggle* one) { return one->object().inParents<ToggleGroup>() != this; });
  return all;
}

Ref<Toggle> ToggleGroup::chosen() const {
  for (Toggle* toggle : toggles())
    if (toggle->on()) return toggle;
  return nullptr;
}
