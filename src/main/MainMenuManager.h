#pragma once

#include <functional>
#include <vector>

#include "badges/RedDotSystem.h"
#include "core/ids.h"
#include "core/orderedMap.h"
#include "engine/tween.h"

class Button;
class Text;

// The main screen's buttons around the town: which the player's level shows, where they slide while a window
// is open, how the screen looks on a visit, and the times that run out on some of them.
class MainMenuManager : public Component {
 public:
  using Action = std::function<void()>;
  using MODEL_ID = Tarn::Ids::MODEL_ID;
  static Ref<MainMenuManager> instance;

  // Buttons that wait for the flight that unlocks them, by function id.
  inline static OrderedMap<int, Ref<SceneObject>> unlockIDLevelDic;

  // Told by the feature that takes crops from strangers; server seconds.
  inline static int64_t nextStealTime = 0, runTime = 0;
  inline static bool StealOver = true;  // no attempt is under way
  inline static float shakeTime = 0;
  inline static bool shouldShake = false;

  // --- From which level on something can be used: 0 for what has none, 999 before the menu has started ---
  static int unlockLevel(int function);
  static int HeroUnlockLevel(), GetTaskDailyUnlockLevel(), GetShopUnlockLevel(), SginUnlockLevel(),
      GetInventoryUnlockLevel(), ActivityUnlockLevel(), GetEmployUnlockLevel(), GetRecommendTaskUnlockLevel(),
      GetMarketUnlockLevel(), GetMasterUnlockLevel(), GetHeroShopUnlockLevel(), GetFishingUnlockLevel(),
      GetMiNiGamesBtnUnlockLevel();

  void UpdateButton();
  void showVisit(int playerId);
  void hideButton(Action callback);  // makes room for a window; without one the buttons come back
  void showButton(Action callback);
  bool slides() const { return sliding.running(); }  // away or back
  // The amounts stand in the open window that has borrowed them last.
  void lendCurrency(Ref<SceneObject> window);
  void returnCurrency(Ref<SceneObject> window);
  void ShowExbtn();
  void CloseExbtn();
  void OnClickSwitchExbtn();
  void updateNoticeBtnState(int state);
  void UpdateGuideTips();
  void UpdateShake();
  static void Clear();

  // --- In MainMenuManager.times.cpp ---
  std::string UpdateActiveTicketTime();  // what is left of the level pass
  static std::string timeLeft(int64_t seconds, bool withDays);

  Bound<Text> uid;
  Bound<SceneObject> btnHero, btnTask, btnTrain, btnPort, btnExpress, btnEmploy, btnRecommendTask,
      btnMasterStroke, btnMiniGames, btnBuild, btnInventory, btnSteal, btnReddotTips, btnSign, btnActivity,
      btnNotice, btnExChange, btnPrivilege, btnActiveTicket, btnAnnualPass;
  Bound<Button> btnAchieve;
  Bound<SceneObject> recommendTaskGuideRedDot;
  Ref<SceneObject> masterTipsManager;  // what the mayor's task is about; comes with the task lines

  void started() override;
  void frame(float seconds) override;
  void lateFrame() override;
  static void members(Class&);

 private:
  // A button that the player's level shows.
  struct Entry {
    int function, level;
    Ref<SceneObject> button;
    const int* building = nullptr;  // that must stand, if any
    Pim::RedDotDefine badge = Pim::RedDotDefine::None;
    bool due() const;
  };
  void listEntries();
  void came(const Entry& entry);
  void UpdateButtonParent();
  void showGames();
  void slide(float base, float build, bool shown, Action callback);
  void placeCurrency();
  void showStealTime();
  void showPrivilegeTime();

  Bound<SceneObject> baseBtn, baseMessageBtn, mainNode, visitNode, CurrencyNode, currencyParend, addJewel,
      userPannel, btnContent, side, buffNode, exbtnNode, exbtnContent, switchExbtn, snowEffectNode;
  Bound<SceneObject> offers;  // festivals, passes and cards
  Bound<Text> RemainingTime, PrivilegeTime, activeTicketTime;
  std::vector<Entry> entries;
  std::vector<Ref<SceneObject>> borrowers;  // of the amounts
  std::vector<Action> coming;               // open windows that wait until the buttons have slid away
  bool away = false;                        // the buttons are
  Tween sliding;
  float baseBtnStartY = 0, buildingbtnStartY = 0;
  int64_t timesShown = 0;  // when; they change once a second
  bool ready = false;
  bool gamesAreNew = false;  // they show themselves, once, when the player is idle
};
