#include "minigame/fishing/FishingWindow.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "engine/button.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "game/Fishing.pb.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "minigame/fishing/FishingCollectionBonus.h"
#include "minigame/fishing/FishingHandbook.h"
#include "minigame/fishing/FishingRodManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "ui/Help.h"

MEMBERS(FishingWindow, BaseWindow, instance, fishingState, fishList, totalType, collectType, currentRodId,
        currentBaitId, Init, RequestBaseMsg, (OnClickClose, void(), void(Action)), OnClickHelp,
        OnClickStorage, closeHelpBoard, InitListener, ClearListener, OnClickPull, RequestFishing, Pull,
        ShowPowerArea, StartAreaMove, OnClickPullOut, UpdateChanceTip, ShowPullTip, ShowResult, PullOut,
        ResetRod, InitBaitList, OnClickBait, UpdateNum, OnClickRod, RequestUseRod, UpdateRod,
        (OnClickHandBook, void(), void(bool)), CloseHandBook, pullOutChance, pullProgress, direct,
        fishingHandbook, fishingCollectionBonus, fishingRodManager, rodSpine, rodSpineGlass, currentRodSpine,
        btnPull, btnPullOut, btnBait, btnStroage, btnNode, progressNode, powerNode, powerArea, chanceNode,
        progressImg, chanceTip, baitIcon, rodIcon, progressNum, currentBaitNumText, checkArea, pullTipList,
        hookNode, hookNodeGlass, helpBoard, baitList, baitContent, currentBaitNum, fish, CheckPullOutRate,
        PullCD, ToReset, ShowWindow, InitFishingData, OnDataRes, rodDataList, baitDataList, baitNumTextList,
        callback)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<FishingWindow> FishingWindow::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::FishingBaseShowRes, MSG::FishingReadyRes, MSG::FishingResultRes,
                             MSG::ItemChangeRes, MSG::FishingChangeRodRes};

}  // namespace

void FishingWindow::created() {
  instance = this;
  for (const Ref<Figure>& rod : {Ref<Figure>(rodSpine), Ref<Figure>(rodSpineGlass)})
    rod->completed.add(mine([this, rod](const std::string& animation) { rodDone(*rod, animation); }));
  InitListener();
}

void FishingWindow::frame(float) {
  btnPull->interactable = currentBaitNum > 0 && !cast.waits();
  if (pulled && !landing.waits()) ResetRod();  // nobody will say any more what came of it
}

void FishingWindow::destroyed() {
  ClearListener();
}

// --- Opening and closing ---

void FishingWindow::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                               bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  stopRoutines();
  fishingState = FishingState::Prepare;
  pulled = untold = false;
  cast.answered();  // whatever has come of it, this window asks how things stand
  chosenBait = 0;
  this->callback = std::move(callback);
  BaseWindow::ShowWindow(type, needEffect, building, nullptr, FromMainUI, mine([this] { Init(); }));
}

void FishingWindow::closed() {
  pulled = false;
  Tween::stop(*powerArea);
}

// Nothing can be done until the server has told how things stand.
void FishingWindow::Init() {
  HOTFIX(this);
  constexpr const char* known = "firstfishing";
  fishingCollectionBonus->object().setActive(false);
  fishingHandbook->object().setActive(false);
  fishingRodManager->Hide();
  askAgain();
  hidePull();
  currentBaitNum = 0;
  for (SceneObject* part :
       {&*btnNode, &btnPull->object(), &btnStroage->object(), &btnBait->object(), &*baitList})
    part->setActive(false);
  fishList.clear();
  clearHook();
  readGear();
  helpBoard->setActive(!Settings::getInt(known));
  Settings::setInt(known, 1);
}

void FishingWindow::RequestBaseMsg() {
  HOTFIX(this);
  Net::send(FishingBaseShowReq());
}

// Who has a hook in the water would haul in an empty one. A fish whose name was lost with the line is hauled
// in once more, and only once: perhaps the server has never heard of it.
void FishingWindow::askAgain() {
  if (fishingState > FishingState::Idle || cast.waits()) return;
  if (!untold) return RequestBaseMsg();
  land(true);
  untold = false;
}

void FishingWindow::InitFishingData(int rodId, int baitId, const FishingCollectRes& fishState) {
  HOTFIX(this, rodId, baitId, fishState);
  const auto rod = ItemJsonData::getItemData(rodId), bait = ItemJsonData::getItemData(baitId);
  if (!rod || !bait) OrlDebug::LogError(str("nobody fishes with ", rodId, " and ", baitId));
  currentRodId = rodId;
  currentBaitId = baitId;
  if (rod) showRod(*rod);
  fishList.clear();
  for (const int id : fishState.itmes_all()) fishList[id] = -1;
  totalType = fishState.itmes_all_size();
  collectType = fishState.items_size();
  for (const int id : fishState.items())
    if (const auto row = ItemJsonData::getItemData(id)) fishList[id] = row->quality;

  constexpr double mostShown = 99;
  const double* held = rod && bait ? InventoryManager::itemDic.get(baitId) : nullptr;
  const double count = held ? *held : 0;
  showBait(bait ? AssetsManager::LoadFishingIcon(bait->F_picture) : Sprite(), count,
           std::min(count, mostShown));
  btnBait->object().setActive(true);
  ResetRod();
  if (const Action opened = std::exchange(callback, nullptr)) opened();
}

void FishingWindow::OnClickClose() {
  HOTFIX(this);
  OnClickClose(nullptr);
}

void FishingWindow::OnClickClose(Action callback) {
  HOTFIX(this, callback);
  if (currentRodSpine) currentRodSpine->play("a_yugan/idle", true);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeFishingPool(std::move(callback));
}

void FishingWindow::OnClickHelp() {
  HOTFIX(this);
  showHelp(Tarn::CommonVariable::TipType::helpFishing);
}

void FishingWindow::OnClickStorage() {
  HOTFIX(this);
}

void FishingWindow::closeHelpBoard() {
  HOTFIX(this);
  helpBoard->setActive(false);
}

// --- What the server says ---

void FishingWindow::InitListener() {
  HOTFIX(this);
  MsgManager::listen(heard, {this, &FishingWindow::OnDataRes});
}

void FishingWindow::ClearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, {this, &FishingWindow::OnDataRes});
}

void FishingWindow::OnDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(this, msg, event);
  const auto then = [this](auto action) { Loom::QueueOnMainThread(mine(std::move(action))); };
  switch (msg) {
    case MSG::FishingBaseShowRes: {
      const auto res = event.as<FishingBaseShowRes>();
      return then([=, this] {
        InitFishingData(res->rod_now(), chosenBait ? chosenBait : res->bait_now(), res->collection());
      });
    }
    case MSG::FishingReadyRes:
      return then([this] { Pull(); });
    case MSG::FishingResultRes: {
      const auto res = event.as<FishingResultRes>();
      return then([=, this] { ShowResult(res); });
    }
    case MSG::FishingChangeRodRes: {
      const auto res = event.as<FishingChangeRodRes>();
      return then([=, this] { UpdateRod(res->rodid()); });
    }
    case MSG::ItemChangeRes: {
      const auto res = event.as<ItemChangeRes>();
      return then([=, this] { UpdateNum(res); });
    }
    default:
      return;
  }
}
