#include "logistics/TrainPort.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/coloured.h"
#include "core/cooldown.h"
#include "core/cost.h"
#include "core/ids.h"
#include "core/tables/building.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/button.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/stock.h"
#include "logistics/Train.h"
#include "logistics/TrainBody.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(TrainPort, Component, initData, updateTime, onClickSpeedUp, onClickVideoSpeedUp, onClickUnlock,
        setBodyinteract, release, ClearFx, GetIntStation, GetOutStation, GetState, trainBase, train,
        msgTipBase, unlockNode, unlockTip, coverBase, speedUpNode, speedUpPrice, speedUpIcon, timetip, time,
        targettip, targetname, trainBodyPrefab, coverSprite, arrow, currentPrice, currentUnit, targetTime,
        intStation, outStation, state, linetype, waitforback, trainId)

using Tarn::CommonVariable;

namespace {

constexpr int places = 5;
constexpr const char *amber = "#FFA525", *green = "#47FF39";
constexpr const char* locktips[] = {"第一条线路将于{l}级解锁", "第二条线路将于{l}级解锁",
                                    "第三条线路将于{l}级解锁"};

}  // namespace

void TrainPort::created() {
  constexpr float edge = 64;
  const float width = trainBase->size().x;
  intStation = width - edge;
  outStation = -edge - width;
}

// --- What is seen ---

void TrainPort::initData(int type, Shared<const TrainInfo> info, bool update) {
  HOTFIX(this, type, info, update);
  if (!update) linetype = type >= 0 && type < int(std::size(locktips)) ? type : 0;
  targetTime = 0;
  waitforback = false;
  Tween::stop(train);
  train->setPosition({});
  for (SceneObject* ground : {&*coverBase, &*trainBase}) ground->get<Image>()->sprite = coverSprite;
  for (int i = 0; i < places; ++i) cellAt(*train, i, *trainBodyPrefab).setActive(false);
  msgTipBase->setActive(bool(info));
  trainBase->setActive(bool(info));
  coverBase->setActive(!info);
  Group& cover = *coverBase->get<Group>();
  cover.opacity = 1;
  cover.blocksTouches = true;
  speedUpNode->setActive(false);
  if (!info) return showClosed();

  trainId = info->id();
  state = info->state();
  targetTime = info->cd() / 1000;
  if (state == TrainState::Away)
    showJourney(*info);
  else if (state >= TrainState::Loading && state <= TrainState::Back)
    showPlatform(info);
}

// The first and the last carriage have engines; up to three stand between them.
void TrainPort::showPlatform(Shared<const TrainInfo> info) {
  OrlDebug::Log(str("==============> init train body :", state));
  const int count = info->items_size();
  const auto place = [&](int slot, TrainBody::Kind kind, int number) {
    TrainBody& body = *train->child(slot).get<TrainBody>();
    body.object().setActive(true);
    body.initData(kind, {info, &info->items(number - 1)}, state, trainId, number, false);
  };
  if (count) place(0, TrainBody::Head, 1);
  for (int i = 1; i < std::min(count, places) - 1; ++i) place(i, TrainBody::Middle, i + 1);
  if (count) place(places - 1, TrainBody::Tail, count);

  if (state == TrainState::Loading)
    showStatus("等待装货", amber, 0, 3);
  else
    showStatus("等待卸货", green, 1, 1);
  for (const auto& text : {time, targettip, targetname}) text->setText("");
}

void TrainPort::showJourney(const TrainInfo& info) {
  showStatus("预计返回用时", green, 0, 2);
  targettip->setText("目的地:");
  targetname->setText(info.placename());
  speedUpNode->setActive(true);
  updateTime(true);
}

void TrainPort::showStatus(const char* text, const char* color, size_t arrow, int light) {
  timetip->setText(text);
  timetip->color = utils::getColorFromString(color);
  Image& tag = *msgTipBase->get<Image>();
  tag.sprite = this->arrow.at(arrow);
  if (Train::instance) Train::instance->UpdateLight(trainId, light);
}

void TrainPort::showClosed() {
  const int line = linetype + 1, station = Train::instance ? Train::instance->getBuildingID() : -1;
  const auto building = BuildingUnlockJsonData::getItemData(str(station, "_1"));
  const auto levelRow = [&](int level) {
    return building ? BuildingLevelJsonData::getItemData(str(building->id, "_", level)) : nullptr;
  };
  const auto opens = levelRow(line), before = levelRow(line - 1);
  unlockNode->setActive(false);
  if (!opens) return unlockTip->setText("暂未开放");
  if (Tarn::UserData::level < opens->F_player_lv) {
    std::string tip = locktips[linetype];
    return unlockTip->setText(tip.replace(tip.find("{l}"), 3, str(opens->F_player_lv)));
  }
  if (Train::instance->getBuildingLevel() < line - 1) return unlockTip->setText("需要解锁上一列高铁");
  unlockTip->setText("可解锁");
  ItemCounts price;
  if (before) readCostWithoutFailures(before->F_upgrade_cost, price);
  currentUnit = price.empty() ? 0 : price.begin()->first;
  currentPrice = price.empty() ? 0 : price.begin()->second;
  unlockNode->setActive(true);
  showPrice();
}

void TrainPort::showPrice() {
  const std::string price = str("x", currentPrice);
  const bool affordable = InventoryManager::inquireAmount(currentUnit) >= currentPrice;
  unlockNode->find("btnboard/cost/icon")->get<Image>()->sprite = AssetsManager::LoadItemIcon(currentUnit);
  unlockNode->find("btnboard/cost/tip")
      ->get<Text>()
      ->setText(currentPrice < 1 ? "免费"
                : affordable     ? price
                                 : coloured(CommonVariable::fontcolor_red, price));
}

// --- The journey ---

void TrainPort::frame(float) {
  updateTime(false);
}

void TrainPort::updateTime(bool now) {
  HOTFIX(this, now);
  if (state != TrainState::Away || targetTime <= 0) return;
  const int64_t left = std::max<int64_t>(targetTime - Net::Connection::now(), 0);
  if (left < 1 && !std::exchange(waitforback, true) && Train::instance)
    Train::instance->requestTrainList(true, nullptr);
  time->setText(countdown(left, {"天", "时", "分", "秒"}));
  const int unit = CommonVariable::g_train_time_unit, price = CommonVariable::g_train_time_price,
            rate = CommonVariable::g_train_time_pricerate;
  if (now) speedUpIcon->sprite = AssetsManager::LoadItemIcon(unit);
  const int cost = unit < 0 ? -1 : priceOfTime(left, price, rate);
  if (cost >= 0) speedUpPrice->setText(str("x", cost));
  const bool waits = Train::instance && Train::instance->hurries(trainId);
  for (int i = 0; i < speedUpNode->childCount(); ++i)
    speedUpNode->child(i).get<Button>()->interactable = !waits;
}

// --- Buttons ---

// Whether there is enough for it, the server says.
void TrainPort::onClickSpeedUp() {
  HOTFIX(this);
  if (!Train::instance) return;
  Train::instance->closeFillTip();
  if (!mayAsk(MSG::BuildingAccelerateReq)) return;
  Train::instance->requestSpeedUp(trainId, 0);
  Guide::asked(Act::TrainArrived);
}

void TrainPort::onClickVideoSpeedUp() {
  HOTFIX(this);
  if (!Train::instance) return;
  Train::instance->closeFillTip();
  if (mayAsk(MSG::BuildingAccelerateReq)) Train::instance->requestVideoSpeedUp(trainId);
}

void TrainPort::onClickUnlock() {
  HOTFIX(this);
  if (!Train::instance) return;
  Train::instance->closeFillTip();
  if (InventoryManager::inquireAmount(currentUnit) < currentPrice) return ToastManager::tip(Tip::notEnough);
  Train::instance->requestUnlockTrain(this);
}

// --- Movements ---

float TrainPort::GetIntStation() const {
  HOTFIX_VALUE(this);
  return intStation;
}

float TrainPort::GetOutStation() const {
  HOTFIX_VALUE(this);
  return outStation;
}

int TrainPort::GetState() const {
  HOTFIX_VALUE(this);
  return state;
}

std::vector<TrainBody*> TrainPort::carriages() const {
  return train->inChildren<TrainBody>();
}

void TrainPort::setBodyinteract(bool interactable) {
  HOTFIX(this, interactable);
  for (TrainBody* body : carriages()) body->SetItemInteract(interactable);
}

void TrainPort::release() {
  HOTFIX(this);
  for (TrainBody* body : carriages()) body->release();
  Tween::stop(train);
}

void TrainPort::ClearFx() {
  HOTFIX(this);
  for (int i = 0; i < std::min(places, train->childCount()); ++i) train->child(i).get<TrainBody>()->ClearFx();
}

// Its button has done its work and would open the next line.
void TrainPort::fadeCover(Action then) {
  Group& cover = *coverBase->get<Group>();
  cover.blocksTouches = false;
  Tween::opacity(cover, 0, 1).then(mine(std::move(then)));
}

void TrainPort::pullOut(float way, Action then) {
  constexpr float seconds = 2;
  setBodyinteract(false);
  MusicManager::play(Sound::train);
  Tween::moveX(train, way, seconds).ease(Ease::InQuad).then(mine(std::move(then)));
}

void TrainPort::pullIn(float way, float seconds, bool full) {
  train->setPosition({way, 0, 0});
  for (TrainBody* body : carriages()) body->shutDoor();
  setBodyinteract(false);
  MusicManager::play(Sound::train);
  Tween::moveX(train, 0, seconds).then(mine([=, this] {
    for (TrainBody* body : carriages()) body->OpenDoor(full, nullptr);
  }));
}
