#pragma once

#include <functional>
#include <map>

#include "engine/object.h"
#include "net/msg.h"
#include "ui/WindowManager.h"

namespace Message {
class MessageEvent;
}
class BaseWindow;
class Group;
class Image;
class UBuilding;

// The main screen of the game: holds the containers of all windows, opens and closes them by number, and lets
// the town appear and go.
class MainButtonUi : public Component {
 public:
  using Action = std::function<void()>;
  using Building = Ref<UBuilding>;

  static Ref<MainButtonUi> _instance;
  inline static std::map<int, Ref<BaseWindow>> Window;  // those made so far

  bool uiusing = false;       // a window that was opened here is in use
  bool updateMapOver = true;  // the layers of the map may build themselves

  // --- The town comes and goes ---
  void onNetDataReady();
  void fadeIn(Action callback);
  void fadeOut(Action callback);
  void hideCover();
  void updateMap(int playerId, Action callBack);  // for a visit and the way home
  void onClickBackHome();
  static void onVisit(MSG msg, const Message::MessageEvent& event);  // a visit begins, or leads home
  bool checkNoneWindow();
  bool isMainUI();

  // --- Windows by number, in windowRouting.cpp ---
  Ref<BaseWindow> UpdateWindow(int type);  // made, if need be, and hidden
  void InitWindow(int type, Building building, Action callback);
  void CloseWindow(int type, Action callback);
  void CloseWindowUI(int WindowKey);
  void CloseAllWnd();
  void CloseOtherWnd();

  // --- Windows by name, likewise; with the player's level and the lock of the buttons ---
  void ShowWelfare();
  void showMailBox();
  void openFactory(Building building, Action callback);
  void CloseFactory();
  void openBreed(Building building, Action callback);
  void closeBreed();
  void openSetting();
  void closeSetting();
  void onUpdateHead();
  void showHeadEdit();
  void openShop(Action callback);
  void closeShop();
  void openHeroShop(Building building);
  void closeHeroShop();
  void openInventory();
  void closeInventory();
  void openTask(Action callback);
  void closeTask();
  void openAchievement();
  void closeAchievementTask();
  void openExpress();
  void CloseExpress();
  void openPort();
  void ClosePort();
  void openTrain(Action callback);
  void CloseTrain();
  void showRank(int activeType);
  void openHero(Action callback);
  void closeHero();
  void openEmploy();
  void openWorkingSite(Building building);
  void openExchangeWnd();
  void openSnowSeasonWnd();
  void openChargeWnd();
  void closeRed();
  void openFishingPool(Building building, Action callback);
  void closeFishingPool(Action callback);
  void OpenMiniGamesEntry();
  void OpenMiniGamesEntryNew();
  void OpenMonthlyCard();
  void OpenAnnualPass();
  void showHelp(int type);
  void showFriendWnd();
  void OpenSteal();
  void OpenRecomTask();
  void OpenPrivilege();
  void OpenActiveTicket();
  void OpenManure();
  void OpenMarket(Action callback);
  void OpenMarketWnd(int groupId, int frunitureId);
  void OpenRedDotTips();
  void OpenMasterStroke();
  void openFinishBuilding(Building building);
  void CloseFinishBuilding();
  void openShare();
  void CloseShare();
  void OpenUnlockBuildingWindow(Building building);

  static void Clear();

  void created() override;
  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  SceneObject& group(int number) const;
  void open(int type, Building building = {}, Action callback = {});
  void openFixed(int type, int building, Action callback = {});
  void showCover(float colour, float panel);

  Bound<SceneObject> mapUIGroup, toolGroup, menuGroup, editUIGroup, windowsGroup, frontWindowGroup, tipsGroup,
      AchievementGroup, marketSceneGroup;
  Bound<SceneObject> mainpanel;
  Bound<Image> fadeCover;
  Bound<Group> loading;  // the panel on the cover
};
