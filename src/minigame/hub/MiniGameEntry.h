#pragma once

#include "minigame/hub/MiniGameHub.h"

class MiniGameOption;

// The mini games that are paid with vitality. It serves the running game: checks its vitality and shows its
// option panel.
class MiniGameEntry : public MiniGameHub {
 public:
  using MiniGameHub::Action;

  void startGame(int id, int stage) override;
  void updateData() override;  // and puts the option panel away
  // The type is a MiniGameOption::OP_TYPE. `data` is the score of a finished stage.
  void showOptionMenu(int type, Value data, Action cancel, Action back, Action confirm);

  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  std::string address(const std::string& path) const override;
  void bringMusicBack() override;

 private:
  Bound<MiniGameOption> optmenu;
};
