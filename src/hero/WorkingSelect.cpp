/*
 * Keeps two filters for a list of heroes and the toggles that edit them. The toggles are only a
 * draft: Confirm copies them into the filters and rebuilds the list, Close puts them back. The
 * list asks lists() about a hero.
 */
#include "hero/WorkingSelect.h"

#include "engine/hotfix.h"
#include "hero/HeroBaseUpdate.h"

MEMBERS(WorkingSelect, Component, Init, Show, Confirm, Close, UpdateWorkingContent, containOccupation,
        containRare, togoccupation, togRare, effMang)

void WorkingSelect::Init() {
  HOTFIX(this);
  // Everything is allowed at first, and the toggles are set to match.
  containOccupation.assign(kinds, true);
  containRare.assign(kinds, true);
  showChoice();
  object().setActive(false);
}

void WorkingSelect::showChoice() {
  for (size_t i = 0; i < kinds; ++i) {
    togoccupation.at(i)->setOn(containOccupation.at(i));
    togRare.at(i)->setOn(containRare.at(i));
  }
}

void WorkingSelect::Show() {
  HOTFIX(this);
  object().setActive(true);
  effMang->Open(nullptr, true, nullptr);
}

void WorkingSelect::Confirm() {
  HOTFIX(this);
  for (size_t i = 0; i < kinds; ++i) {
    containOccupation.at(i) = togoccupation.at(i)->on();
    containRare.at(i) = togRare.at(i)->on();
  }
  UpdateWorkingContent();
  effMang->Close(nullptr, false);
}

void WorkingSelect::UpdateWorkingContent() {
  HOTFIX(this);
  object().inParents<HeroBaseUpdate>()->UpdateContent();
}

void WorkingSelect::Close() {
  HOTFIX(this);
  // Undoes unconfirmed changes, so the next Show starts from what the list really uses.
  showChoice();
  effMang->Close(nullptr, false);
}

bool WorkingSelect::lists(const HeroStarJsonData& hero) const {
  const auto allowed = [](const std::vector<bool>& kind, int number) {
    // Kinds count from 1, so kind 2 is entry 1. Numbers outside 1 to 3 are listed whatever is
    // chosen, and so is everything before Init.
    return number < 1 || number > kinds || kind.empty() || kind[size_t(number - 1)];
  };
  return allowed(containOccupation, hero.F_hero_type) && allowed(containRare, hero.F_quality);
}
