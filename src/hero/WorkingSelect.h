#pragma once

#include <vector>

#include "core/tables/hero.h"
#include "engine/toggle.h"
#include "ui/EffectsManager.h"

// Which heroes a list shows, by what they are good at and how rare they are.
class WorkingSelect : public Component {
 public:
  void Init();  // all of them
  void Show();
  void Confirm();
  void Close();  // without a change
  void UpdateWorkingContent();
  bool lists(const HeroStarJsonData& hero) const;

  static void members(Class&);

 private:
  static constexpr int kinds = 3;
  void showChoice();

  std::vector<bool> containOccupation, containRare;  // by kind, from 1
  std::vector<Ref<Toggle>> togoccupation, togRare;
  Bound<EffectsManager> effMang;
};
