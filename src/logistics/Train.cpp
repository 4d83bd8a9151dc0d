/*
 * Runs the station's window: it asks the server for the train lines, shows them on panels and
 * keeps track of what the player has asked for. Answers arrive in onDataRes, which hands them to
 * the live window; a whole list goes through heardList, a single line through changed. The lines
 * are kept twice, in infoDic as panels by line id and in lastInfos as data for the badge. Lists
 * are sorted by id first, because panels and lastInfos go by position. Requests that must not
 * overlap are held in opening, hurried and each carriage's asked, and these are released as
 * answers come in.
 */
#include "logistics/Train.h"

#include <algorithm>

#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "building/UBuilding.h"
#include "building/buffIcons.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/cooldown.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "game/Buff.pb.h"
#include "game/BuildingMsg.pb.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "logistics/FillTip.h"
#include "logistics/PrivilegeNodeCell.h"
#include "logistics/TrainBody.h"
#include "logistics/TrainBuffItemChooseManager.h"
#include "logistics/TrainMap.h"
#include "logistics/TrainPort.h"
#include "map/UTouchManager.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "production/workplace.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/itemCell.h"

MEMBERS(Train, BaseWindow, instance, currentBuilding, showing, bagMax, onClickHelp, requestTrainList,
        onBuildingUpgrade, requestExchangeItem, requestSpeedUp, requestVideoSpeedUp, requestUnlockTrain,
        showFillTip, closeFillTip, updateTrainList, updateTrainPort, UpdateLight, updateRedDot,
        updateBuffList, ReqBuildingBuffsRewardLockShow, UpDatePrivilege, Buildingid, getBuildingLevel,
        getBuildingID, portContent, portPrefab, itemDelay, trainOutCur, buffListContent, trainOutTime,
        itemChoose, privilegeContent, privilegeNodeCell, fillTip, fillBlank, lightImg, buildingId, updateflag,
        infoDic, operBodyList, UnLockPort, lastInfos, initListener, clearListener, onDataRes)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<Train> Train::instance;

namespace {

// As many panels are shown even when the server lists fewer lines; the rest get no line data.
constexpr int lines = 3;
// Listening and unlistening share this table, so they can't drift apart. A message added here also
// needs its case in onDataRes.
constexpr MSG::Id told[] = {MSG::TrainListRes, MSG::TrainUpdataRes, MSG::BuildingBuffsRewardLockShowRes,
                            MSG::BuildingBuffRewardChooseRes};

bool loadable(const TrainInfo& line) {
  // One item that could be loaded in full is enough; a stock of 4 for a carriage that wants 5
  // doesn't count.
  return line.state() == TrainState::Loading && std::ranges::any_of(line.items(), [](const TrainItem& item) {
           return !item.isfull() && InventoryManager::inquireAmount(item.itemid()) >= item.num();
         });
}

}  // namespace

void Train::created() {
  // The instance is set before listening starts, because onDataRes passes its work to it.
  instance = this;
  initListener();
  BuffManager::changed.add({this, &Train::updateBuffList});
}

void Train::destroyed() {
  clearListener();
  BuffManager::changed.remove({this, &Train::updateBuffList});
}

// --- Opening and closing ---

bool Train::opens(Ref<UBuilding> building) {
  // A second opening while the window stands is refused, as it would wipe the panels and the
  // carriages that are waiting.
  if (showing || !building) return false;
  currentBuilding = building;
  updateflag = false;
  building->manager = object();
  buildingId = building->id;
  itemChoose->object().setActive(false);
  closeFillTip();
  endCells(*privilegeContent, 0);
  endCells(*portContent, 0);
  for (const Ref<SceneObject>& lights : lightImg) endCells(*lights, 0);
  // Carriages from an earlier opening are forgotten. A late answer for them then finds no match in
  // settle and just refreshes the line.
  operBodyList.clear();
  bagMax = false;
  return true;
}

void Train::appears() {
  updateBuffList(BuffManager::buffList);
}

void Train::askAgain() {
  requestTrainList(false, nullptr);
  ReqBuildingBuffsRewardLockShow();
}

void Train::stands() {
  showing = true;
}

bool Train::closes() {
  closeFillTip();
  // The guide can hold the window open. The fill tip is closed even then, but the panels and the
  // showing flag stay untouched.
  if (Guide::keepsWindow()) return false;
  showing = false;
  putAway();
  return true;
}

void Train::closed() {
  showing = false;
}

void Train::putAway() {
  for (const Ref<SceneObject>& panel : portContent->children()) {
    // Panels are released and cleared of effects while still active, and hidden last.
    panel->get<TrainPort>()->release();
    panel->get<TrainPort>()->ClearFx();
    panel->setActive(false);
  }
}

void Train::onClickHelp() {
  HOTFIX(this);
  showHelp(CommonVariable::TipType::helpTrain);
}

void Train::frame(float) {
  // The mark set by blockCollecting lasts until no finger is down, so it covers the rest of the
  // same swipe.
  if (!Tarn::UTouchManager::fingerIsDown()) bagMax = false;
  // Repeats a request that was held back by mayAsk; the flag clears itself once the request gets
  // through.
  if (rewardsOutdated) ReqBuildingBuffsRewardLockShow();
}

void Train::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  offerBuffs(*buffListContent, list, BuildingType::gaotie);
}

int Train::Buildingid() const {
  HOTFIX_VALUE(this);
  return buildingId;
}

int Train::getBuildingLevel() const {
  HOTFIX_VALUE(this);
  return currentBuilding ? currentBuilding->ModelLevel : -1;
}

int Train::getBuildingID() const {
  HOTFIX_VALUE(this);
  return currentBuilding ? currentBuilding->buildingType : -1;
}

// --- What the server says ---

void Train::initListener() {
  HOTFIX();
  MsgManager::listen(told, &onDataRes);
}

void Train::clearListener() {
  HOTFIX();
  MsgManager::unlisten(told, &onDataRes);
}

void Train::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  const auto then = inNextFrame(instance);
  switch (msg) {
    case MSG::TrainListRes: {
      // The list is copied because it is about to be sorted, and the event's own message must not
      // change under other listeners.
      const auto list = std::make_shared<TrainListRes>(*event.as<TrainListRes>());
      auto& infos = *list->mutable_infos();
      // Positions carry meaning later: ids 3, 1, 2 become 1, 2, 3, so the line with id 2 stands at
      // index 1, where changed looks for it with id - 1.
      std::stable_sort(infos.pointer_begin(), infos.pointer_end(),
                       [](const TrainInfo* one, const TrainInfo* other) { return one->id() < other->id(); });
      return then([list](Train& train) { train.heardList(list); });
    }
    case MSG::TrainUpdataRes:
      return then([res = event.as<TrainUpdataRes>()](Train& train) {
        train.ReqBuildingBuffsRewardLockShow();
        // The pointer to the line shares ownership of the whole message, which therefore lives as
        // long as the line is used.
        if (res->has_infos()) train.changed({res, &res->infos()});
      });
    case MSG::BuildingBuffsRewardLockShowRes:
      return then(
          [res = event.as<BuildingBuffsRewardLockShowRes>()](Train& train) { train.UpDatePrivilege(res); });
    case MSG::BuildingBuffRewardChooseRes:
      return then([res = event.as<BuildingBuffRewardChooseRes>()](Train& train) {
        // The choice may have been made for another station, whose rewards aren't shown here.
        if (res->buildingid() == train.buildingId) train.ReqBuildingBuffsRewardLockShow();
      });
  }
}

void Train::heardList(Shared<const TrainListRes> list) {
  // A list that was asked for before doesn't know of it yet.
  const bool isOpen = UnLockPort && UnLockPort->object().siblingIndex() < list->infos_size();
  // The panel at index 2 counts as opened once the list holds three lines. With a shorter list,
  // both UnLockPort and the pending request stay for a later one.
  if (isOpen) opening.answered();
  // Taking the panel out of UnLockPort makes the opening play once; the next list is shown in the
  // plain way.
  const Ref<TrainPort> opened = isOpen ? std::exchange(UnLockPort, nullptr) : nullptr;
  if (opened && object().active())
    openLine(*opened, list);
  else
    updateTrainList(list);
  // The badge, the map and the guide are updated even when the window is inactive, in which case
  // updateTrainList has returned early.
  updateRedDot(list);
  if (const Ref<TrainMap> map = TrainMap::GetInstance()) map->UpdateTrainList(list);
  guideOn(*list);
}

// The other lines go on meanwhile.
void Train::openLine(TrainPort& panel, Shared<const TrainListRes> list) {
  const int opened = panel.object().siblingIndex();
  showLines(list, 0, opened);
  panel.fadeCover(mine([=, this, panel = Ref<TrainPort>(panel)] {
    constexpr float seconds = 1.15f;
    // The window may have been closed during the fade, and drawing would bring its panels back.
    if (!object().active()) return;
    showLines(list, opened, lines);
    panel->pullIn(panel->GetIntStation(), seconds, false);
  }));
}

// The player may have been away while his first train was.
void Train::guideOn(const TrainListRes& list) {
  // Without lines the state is 0, which reports nothing to the guide.
  const int first = list.infos().empty() ? 0 : list.infos(0).state();
  if (first == TrainState::Away) Guide::did(Act::TrainAway);
  if (first == TrainState::Unloading) Guide::did(Act::TrainBack);
}

int Train::firstState() {
  const Line first = instance && !instance->lastInfos.empty() ? instance->lastInfos[0] : nullptr;
  if (!first) return 0;
  // The return time may pass before the server sends the new state, so an away train whose time is
  // up is reported as back. A cd of 5000999 becomes second 5000 and counts as back from that
  // second on.
  const bool isBack = first->state() == TrainState::Away && first->cd() / 1000 <= Net::Connection::now();
  return isBack ? int(TrainState::Back) : first->state();
}

void Train::updateTrainList(Shared<const TrainListRes> res) {
  HOTFIX(this, res);
  if (!object().active()) return;
  // The ids are assigned to panels anew below; an old entry would let panelOf find a panel for a
  // line that is gone.
  infoDic.clear();
  showLines(res, 0, lines);
}

void Train::showLines(Shared<const TrainListRes> res, int first, int end) {
  for (int i = first; i < end; ++i) {
    SceneObject& panel = cellAt(*portContent, i, *portPrefab);
    // A place beyond the list gets a null line. Its panel is shown, but it has no entry in
    // infoDic, so panelOf doesn't find it.
    const Line line = i < res->infos_size() ? Line(res, &res->infos(i)) : nullptr;
    panel.setActive(true);
    if (line) infoDic[line->id()] = panel;
    panel.get<TrainPort>()->initData(i, line, updateflag);
  }
}

TrainPort* Train::panelOf(int line) const {
  const Ref<SceneObject>* panel = infoDic.get(line);
  return panel && *panel ? (*panel)->get<TrainPort>() : nullptr;
}

void Train::updateTrainPort(Line info) {
  HOTFIX(this, info);
  // A line without a panel, for instance before the first list has been shown, is skipped.
  if (TrainPort* panel = panelOf(info->id())) panel->initData(0, info, true);
}

void Train::UpdateLight(int index, int lightindex) {
  HOTFIX(this, index, lightindex);
  // Both numbers count from 1. A lightindex of 2 lights the second child and puts out the others;
  // 0 puts out all of them.
  if (index < 1 || size_t(index) > lightImg.size()) return;
  SceneObject& lights = *lightImg[size_t(index - 1)];
  for (int i = 0; i < lights.childCount(); ++i) lights.child(i).setActive(i == lightindex - 1);
}

// The badge says that something for a waiting train is in store.
void Train::updateRedDot(Shared<const TrainListRes> res) {
  HOTFIX(this, res);
  // A null list means that lastInfos is already up to date, as when changed has just replaced one
  // line in it.
  if (res) {
    lastInfos.clear();
    for (const TrainInfo& line : res->infos()) lastInfos.emplace_back(res, &line);
  }
  // A train that is no longer away has nothing left to speed up. Dropping its entry ends the wait
  // that hurries reports.
  for (const Line& line : lastInfos)
    if (line->state() != TrainState::Away) hurried.erase(line->id());
  // The flag says that there is nothing to see, so it is true when no line can be loaded and also
  // when there are no lines.
  RedDotDataMgr::Main_Train_isRead =
      std::ranges::none_of(lastInfos, [](const Line& line) { return loadable(*line); });
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainTrain);
}

// --- What the player asks for ---

void Train::requestTrainList(bool update, Ref<UBuilding> building) {
  HOTFIX(this, update, building);
  // The list can be asked for before created has run, and the answer needs an instance to go to.
  if (!instance) instance = this;
  updateflag = update;
  // The given building is taken over only while none is known; after that the request keeps to the
  // station already set.
  if (!buildingId && building) {
    currentBuilding = building;
    buildingId = building->id;
  }
  TrainListReq request;
  request.set_buildingid(buildingId);
  Net::send(request);
}

void Train::onBuildingUpgrade(bool islevelUp) {
  HOTFIX(this, islevelUp);
  // The fresh list is where heardList finds a line that has just been unlocked.
  requestTrainList(false, nullptr);
}

// All carriages are loaded, or are about to be.
bool Train::completes(int line) const {
  const TrainPort* panel = panelOf(line);
  return panel && std::ranges::all_of(panel->carriages(), [](const TrainBody* wagon) {
           return wagon->isFull() || wagon->asked.waits();
         });
}

bool Train::requestExchangeItem(int trainId, int bodyId, Ref<TrainBody> trainBody, int repayId) {
  HOTFIX_VALUE(this, trainId, bodyId, trainBody, repayId);
  constexpr int lock = 3530000;
  if (!currentBuilding || !mayAsk(lock + trainId * 100 + trainBody->getIndex())) return false;
  TrainGetReq request;
  request.set_buildingid(currentBuilding->id);
  request.set_trainid(trainId);
  request.set_index(bodyId);
  request.set_repayoption(repayId);
  if (!trainBody->asked.send(request)) return false;
  // Remembered after a successful send, so that settle can match the next change of this line to
  // the carriage and animate it.
  operBodyList.push_back(trainBody);
  Guide::asked(Act::WagonFilled);
  // Must follow the send: this carriage isn't full yet and can count only as one that is waiting.
  if (completes(trainId)) Guide::asked(Act::TrainLeaves);
  return true;
}

void Train::requestSpeedUp(int trainId, int video) {
  HOTFIX(this, trainId, video);
  if (!buildingId) return;
  BuildingAccelerateReq request;
  request.set_id(buildingId);
  request.set_index(trainId);
  request.set_repaytype(video);
  // A video that was watched is told of also while he is paying: the server returns it.
  if (!hurried[trainId].send(request) && video) Net::send(request);
}

bool Train::hurries(int trainId) const {
  // Uses find, because the index operator would add an entry for a line that was never hurried.
  const auto asked = hurried.find(trainId);
  return asked != hurried.end() && asked->second.waits();
}

void Train::requestVideoSpeedUp(int trainId) {
  HOTFIX(this, trainId);
  if (!currentBuilding) return;
  // The number is read now and copied, since the window may be gone when the video ends.
  const int64_t own = object().number();
  AdManager::requestRewardAD(AdManager::AdModule::TrainSpeedUp, own, {currentBuilding->id, trainId},
                             [=, station = currentBuilding->id, window = Ref<Train>(this)](int64_t watched) {
                               if (watched != own) return;
                               window ? window->requestSpeedUp(trainId, 1)
                                      : speedUpForVideo(station, trainId);
                             });
}

void Train::requestUnlockTrain(Ref<TrainPort> unLock) {
  HOTFIX(this, unLock);
  if (!currentBuilding) return;
  BuildingUpgradeReq request;
  request.set_id(currentBuilding->id);
  // The panel is noted only if the request went out; otherwise some later list could play an
  // opening that nobody asked for.
  if (opening.send(request)) UnLockPort = unLock;
}

void Train::showFillTip(int trainId, int bodyId, Ref<TrainBody> target) {
  HOTFIX(this, trainId, bodyId, target);
  constexpr int train = 22;
  if (!currentBuilding) return;
  fillTip->show(currentBuilding->buildingType, train, target, bodyId);
  fillBlank->setActive(true);
  Guide::did(Act::WagonOpened);
}

void Train::closeFillTip() {
  HOTFIX(this);
  fillBlank->setActive(false);
  fillTip->close();
}

void Train::blockCollecting() {
  ToastManager::tip(Tip::bagFull);
  bagMax = true;
}

// --- Rewards of buffs ---

void Train::ReqBuildingBuffsRewardLockShow() {
  HOTFIX(this);
  // A refused request isn't lost: the flag makes frame try again, and several refusals in between
  // end in one request.
  rewardsOutdated = !mayAsk(MSG::BuildingBuffsRewardLockShowReq);
  if (rewardsOutdated) return;
  BuildingBuffsRewardLockShowReq request;
  request.set_buildingid(buildingId);
  Net::send(request);
}

void Train::UpDatePrivilege(Shared<const BuildingBuffsRewardLockShowRes> res) {
  HOTFIX(this, res);
  for (int i = 0; i < res->locks_size(); ++i) {
    // Cells are reused by position, so Init has to set everything that a cell shows.
    SceneObject& cell = cellAt(*privilegeContent, i, *privilegeNodeCell);
    cell.setActive(true);
    cell.get<PrivilegeNodeCell>()->Init(res->locks(i));
  }
  endCells(*privilegeContent, res->locks_size());
}

void Train::chooseReward(int group, int buff, int chosen) {
  // The fill tip is closed first, so it doesn't stay open along with the choice of items.
  closeFillTip();
  itemChoose->ShowBuffItemChoose(group, buff, chosen);
}
