#pragma once

#include <functional>

#include "core/orderedMap.h"
#include "engine/object.h"

class Button;
class Text;

// The main screen's buttons around the town: which the player's level shows, where they slide while a window
// is open, and how the screen looks on a visit.
class MainMenuManager : public Component {
 public:
  using Action = std::function<void()>;
  static Ref<MainMenuManager> instance;

  // Buttons that wait for the flight that unlocks them, by function id.
  inline static OrderedMap<int, Ref<SceneObject>> unlockIDLevelDic;

  static int unlockLevel(int function);  // 0 for what has none; 999 before the menu has started

  void UpdateButton();
  void showVisit(int playerId);
  void hideButton(Action callback);
  void showButton(Action callback);
  void ShowExbtn();
  void CloseExbtn();
  void OnClickSwitchExbtn();
  void lendCurrency(Ref<SceneObject> window);  // the amounts stand in a full-screen window while it is open
  static void Clear();

  Bound<Text> uid;
  Ref<SceneObject> recommendTaskGuideRedDot;  // the player has not been shown the recommended tasks

  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  struct Entry {
    int function;
    Ref<SceneObject> button;
    const int* building;  // that must stand, if any
  };
  std::vector<Entry> entries() const;
  bool open(const Entry& entry) const;
  void UpdateButtonParent();
  void slide(float base, float build, bool shown, Action callback);

  Bound<SceneObject> btnHero, btnTask, btnTrain, btnPort, btnExpress, btnEmploy, btnRecommendTask,
      btnMasterStroke, btnMiniGames, btnBuild, baseBtn;
  Bound<Button> btnAchieve;
  Bound<SceneObject> mainNode, visitNode, CurrencyNode, currencyParend, userPannel, side, exbtnNode,
      exbtnContent, switchExbtn, snowEffectNode;
  float baseBtnStartY = 0, buildingbtnStartY = 0;
  bool ready = false;
};
