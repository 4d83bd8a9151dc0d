#pragma once

#include <functional>
#include <map>

#include "core/orderedMap.h"
#include "engine/tween.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace protocol {
class FishingResultRes;
class FriendsListRes;
class ItemShowRes;
class NoticeListRes;
}  // namespace protocol
using namespace protocol;

namespace Message {
class MessageEvent;
}
class Group;
class Image;
class UBuilding;

// The main screen of the game: holds the containers of all windows, opens and closes them by number, and lets
// the town appear and go.
class MainButtonUi : public Component {
 public:
  using Action = std::function<void()>;
  using Building = Ref<UBuilding>;
  using Items = OrderedMap<int, int>;  // to how many

  static Ref<MainButtonUi> _instance;
  inline static std::map<int, Ref<BaseWindow>> Window;  // those made so far
  inline static bool marketOpen = false;                // the market's guide may start

  bool uiusing = false;       // a window that was opened here is in use
  bool updateMapOver = true;  // the layers of the map may build themselves

  // --- The town comes and goes ---
  void onNetDataReady();
  void fetchAccount();
  void fadeIn(Action callback);  // which hides the cover itself
  void fadeOut(Action callback);
  void hideCover();
  bool covers() const;  // the town can't be seen yet
  void townStands();    // the one to be shown was there already: a cover that waits for it is lifted
  // For a visit and the way home: `callBack` says whose town is shown from now on.
  void updateMap(int playerId, Shared<const FriendsListRes> flRes, Action callBack);
  void onClickBackHome();
  static void onVisit(MSG msg, const Message::MessageEvent& event);  // a visit begins, or leads home
  void showCG(bool start, Action callback);                          // the story that new players see

  // --- What is open ---
  bool checkNoneWindow();
  bool isMainUI();
  bool isFree() const;      // nothing at all asks for the player, and nothing is in his hand
  bool builds() const;      // from the menu, or with a brush in hand
  bool isBusy() const;      // something does, or he touches, chats, learns or waits for a window
  bool isIdle() const;      // not busy for a moment: what nobody has called may come only now
  static bool needsRoom();  // a window is open for which the buttons have slid away
  // The town takes taps. While the player works on something, and beside a window that is open or on its way,
  // it can only be seen, and also while the buttons come back: who taps there means them.
  static bool townIsFree();

  // --- Guides ---
  bool checkGuide(int groupId, int step);  // starts it when it is due
  void invokeTriggerGuide(int guideid);
  void inovkeGuide();
  bool checkCloseGuide(bool force);  // a window has closed: starts the guide that the level brings
  void showNameEdit(bool needguide);
  void checkName();

  // A feature's window as its class: made if need be, or only while it is shown. None where there is none.
  template <class T>
  static Ref<T> window(int type) {
    const Ref<BaseWindow> made = _instance ? _instance->UpdateWindow(type) : nullptr;
    return made ? made->get<T>() : nullptr;
  }
  template <class T>
  static Ref<T> opened(int type) {
    const auto made = Window.find(type);
    const bool open = made != Window.end() && made->second && made->second->object().active();
    return open ? made->second->get<T>() : nullptr;
  }

  // --- Windows by number, in MainButtonUi.routing.cpp ---
  void show(int type);                     // for buttons: click="MainButtonUi.show(25)"
  Ref<BaseWindow> UpdateWindow(int type);  // made, if need be, and hidden
  void InitWindow(int type, Building building, Action callback);
  void CloseWindow(int type, Action callback);
  void CloseWindowUI(int WindowKey);  // only if it is shown
  void CloseSkipUI();
  void CloseAllWnd();  // at once
  void CloseOtherWnd();

  // --- Panels of the main screen, likewise ---
  void openPlant(Building CropBuild, int itemid);
  void closePlant();
  void harvestAllPlant();
  void OpenGenrepanel();
  void CloseBuild();
  void openItemMessage(int id, Ref<SceneObject> transform, int type);
  void CloseItemMessage();

  // --- Windows by name, in MainButtonUi.windows.cpp: those that need a level, a building or something to
  // tell ---
  void ShowWelfare();
  void showMailBox();
  void showEventNotice(Shared<const NoticeListRes> notices);
  void openFactory(Building building, Action callback);
  void CloseFactory();
  void openBreed(Building building, Action callback);
  void closeBreed();
  void openType1SkipUI(int id, Building building);
  void openType2SkipUI(int id, int num, Building building, int windowType);
  void OpenGoodsNotEnoughPopUI(Items RewardGroup, int ChildNum, std::string Pretype, Building building,
                               int windowType);
  void OpenBonusnodeUI(Items RewardGroup, Ref<SceneObject> transform, float Offest, Building building,
                       int windowType);
  void openSetting();
  void closeSetting();
  void showHeadEdit();
  void openShop(Action callback);
  void closeShop();
  void openHeroShop(Building building);
  void closeHeroShop();
  void openInventory();
  void closeInventory();
  void showBonusTip(Shared<const ItemShowRes> reward);
  void showBonusTip(Shared<const FishingResultRes> reward);
  void openTask(Action callback);
  void closeTask();
  void openAchievement();
  void closeAchievementTask();
  void openExpress();
  void openExpress(Building building);
  void CloseExpress();
  void openPort();
  void openPort(Building building);
  void ClosePort();
  void openTrain(Action callback = {});
  void openTrain(Building building);
  void CloseTrain();
  void showRank(int activeType);
  void openHero(Action callback);
  void closeHero();
  void openEmploy();
  void openWorkingSite(Building building);
  void openExchangeWnd();
  void openSnowSeasonWnd();
  void openChargeWnd();
  void openRed(Building building);
  void closeRed();
  void openFishingPool(Building building, Action callback);
  void closeFishingPool(Action callback);
  void OpenMiniGamesEntry();
  void OpenMiniGamesEntryNew();
  void OpenMonthlyCard();
  void OpenAnnualPass();
  void showHelp(int type);  // a TipType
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

  // --- Windows that stay hidden and only ask the server, in MainButtonUi.badges.cpp ---
  void UpdateWelfare();
  void checkEventNotice(bool automatic);
  void onUpdateHead();
  void checkRedDotInventory();
  void CheckRedDotExpress();
  void CheckRedDotPort();
  void CheckRedDotTrain(bool unlock);
  void CheckRedDotChargeWnd();
  void CheckMiniGamesEntry();
  void CheckRedDotNewFriend();
  void CheckRedDotCommTask();
  void InitPrivilege();
  void InitActiveTicket();
  void CheckRedDotMasterTask();
  void CheckRedDotBuilding();

  static void Clear();

  void created() override;
  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

  Bound<SceneObject> mapUIGroup, toolGroup, menuGroup, editUIGroup, windowsGroup, frontWindowGroup, tipsGroup,
      AchievementGroup, marketSceneGroup;
  Bound<SceneObject> mainpanel;  // the buttons
  // Features bring these with them.
  Ref<SceneObject> genrepanel, plant, guide, FriendVisitWnd, cgNode, BonusTip, NameEdit;

 private:
  SceneObject& group(int number) const;
  void open(int type, Building building = {}, Action callback = {});
  void openFixed(int type, int building, Action callback = {});
  bool nothingOpen() const;
  void timeTurned();
  void renew();
  void refreshBadges();

  Bound<Image> fadeCover;
  Bound<Group> loading;  // the panel on the cover
  Bound<SceneObject> loadingAnimation, loadingNote;
  Tween fading;
  float rested = 0;          // seconds since the player was busy
  bool townAwaited = false;  // the cover has come down and nothing has lifted it since
  int tempGuideId = 0, tempGuideStep = 0;
};
