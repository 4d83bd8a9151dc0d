#pragma once

#include <array>

#include "core/orderedMap.h"
#include "core/tables/item.h"
#include "engine/sprite.h"
#include "game/Fishing.names.h"
#include "game/Item.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Button;
class Figure;
class FishingCollectionBonus;
class FishingHandbook;
class FishingRodManager;
class Image;
class Text;

// The fishing ground: the player casts, waits for the bite, and pulls while the marker is near the middle of
// the bar. The server says what hangs on the hook.
class FishingWindow : public BaseWindow {
 public:
  static Ref<FishingWindow> instance;
  CLASS_ENUM(FishingState, Prepare = -1, Idle, Pull, Waiting, PullOut, Result)
  FishingState fishingState = FishingState::Prepare;

  OrderedMap<int, int> fishList;  // every kind of fish to its quality, -1 until it has been caught
  int totalType = 0, collectType = 0;
  int currentRodId = 0, currentBaitId = 0;  // for the next cast

  FishingWindow() { asks = Asks::ByItself; }
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void Init();
  void RequestBaseMsg();
  void askAgain() override;
  void InitFishingData(int rodId, int baitId, const FishingCollectRes& fishState);
  void OnClickClose();
  void OnClickClose(Action callback);
  void OnClickHelp();
  void OnClickStorage();  // for scripts: the button is hidden
  void closeHelpBoard();

  void InitListener();
  void ClearListener();
  void OnDataRes(MSG msg, const Message::MessageEvent& event);

  // --- A cast, in FishingWindow.cast.cpp ---
  void OnClickPull();
  void RequestFishing();
  void Pull();
  void ShowPowerArea();
  void StartAreaMove();
  void OnClickPullOut();
  void land(bool fish);              // or an empty hook: the server says what it was
  int CheckPullOutRate(int& index);  // the points of a pull, and its verdict
  void UpdateChanceTip();
  void ShowPullTip(int index);
  Routine PullCD();
  void ShowResult(Shared<const FishingResultRes> frRes);
  void PullOut(Shared<const FishingResultRes> fishRes);
  Routine ToReset(float time, Action callback, Action precall, float pretime);
  void ResetRod();
  // The fish that is shown of a catch: the first that is known.
  static Row<ItemJsonData> caught(const FishingResultRes& res);

  // --- Rods, baits and the handbook, in FishingWindow.gear.cpp ---
  void InitBaitList();
  void OnClickBait();
  void UpdateNum(Shared<const ItemChangeRes> icRes);
  void OnClickRod();
  void RequestUseRod(int rodId);
  void UpdateRod(int rodId);
  void OnClickHandBook();
  void OnClickHandBook(bool showtask);
  void CloseHandBook();

  void created() override;
  void frame(float) override;
  void destroyed() override;
  static void members(Class&);

 protected:
  void closed() override;

 private:
  void showRod(const ItemJsonData& rod);
  void playPhase();
  void showBait(const Sprite& icon, double count, double shown);
  void readGear();
  void chooseBait(int bait, const Sprite& icon);
  void rodDone(Figure& rod, const std::string& animation);
  void hidePull();
  void clearHook();

  Action callback;  // of whoever has opened it; runs when the server has told how things stand
  OrderedMap<int, Row<ItemJsonData>> baitDataList, rodDataList;
  OrderedMap<int, Ref<Text>> baitNumTextList;
  int currentBaitNum = 0;
  int chosenBait = 0;  // in this window; the server hears of it with the cast
  Net::Awaited cast, landing;
  bool pulled = false;  // and the server is to say what hangs on the hook
  bool untold = false;  // a fish was landed, and the server hasn't said which
  int pullOutChance = 4, pullProgress = 0;
  float direct = 1;  // of the marker

  Bound<FishingHandbook> fishingHandbook;
  Bound<FishingCollectionBonus> fishingCollectionBonus;
  Bound<FishingRodManager> fishingRodManager;
  Bound<Figure> rodSpine, rodSpineGlass;
  Ref<Figure> currentRodSpine;
  Bound<Button> btnPull, btnPullOut, btnBait, btnStroage;
  Bound<SceneObject> btnNode, progressNode, powerNode, powerArea, chanceNode;
  Bound<Image> progressImg, chanceTip, baitIcon, rodIcon;
  Bound<Text> progressNum, currentBaitNumText;
  std::vector<Ref<SceneObject>> checkArea;  // the best part of the bar, and the good one
  std::vector<Ref<Image>> pullTipList;      // best, good, missed
  Bound<SceneObject> hookNode, hookNodeGlass, helpBoard, baitList, baitContent;
  Ref<SceneObject> fish;  // on the hook
};
