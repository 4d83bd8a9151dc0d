/*
 * Keeps the sign-in and online presents in step with the server and shows them as tabs with
 * panels. The type list says which presents exist and builds the tabs; UpdateMsg turns it into
 * known groups and asks for each. The group replies then go to the panel whose group matches, and
 * mark its tab. Listening, the type list and autoShow are static, so replies count even without a
 * window, while instance leads to the window if there is one.
 */
#include "activity/WelfareManager.h"

#include <algorithm>

#include "activity/ActivityManager.h"
#include "activity/OnLineMnanger.h"
#include "activity/SignManager.h"
#include "activity/SourcePanel.h"
#include "activity/WeekPanel.h"
#include "activity/WelfareTab.h"
#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/TimeUtils.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "game/Welfare.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "net/sendOnce.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"
#include "ui/fillCells.h"
#include "ui/wanted.h"

MEMBERS(WelfareManager, BaseWindow, instance, autoShow, newWelfareToggleGroup, currentBtn, Panels, weekPanel,
        sourcePanel, signManager, onLineMnager, newTab, initListener, clearListener, requestSignList, Clear,
        InitPanelStates, UpdateMsg, GetNowTime, onClickHelp, OnClickCloseWelfarePanel, onDataRes,
        checkNeedAutoShow, UpdateSginGroup, ShowWindow)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<WelfareManager> WelfareManager::instance;
// Null means not told yet; an empty list means told, but with nothing in it.
Shared<const SginTypeListRes> WelfareManager::signTypeInfos;

namespace {

constexpr MSG::Id told[] = {MSG::SginTypeListRes, MSG::SginGroupListRes};

bool ready(const SignInfo& day) {
  return day.state() == WelfareManager::WELFARE_STATE::canSign;
}

// A group is null until UpdateMsg has found its type in the list, so it is tested before its
// number is read.
bool isGroup(const WelfareManager::Group& known, int group) {
  return known && known->signgroup() == group;
}

}  // namespace

void WelfareManager::created() {
  instance = this;
}

void WelfareManager::destroyed() {
  clearListener();
}

void WelfareManager::initListener() {
  HOTFIX();
  MsgManager::listen(told, &onDataRes);
  OnLineMnanger::initListener();
}

void WelfareManager::clearListener() {
  HOTFIX();
  MsgManager::unlisten(told, &onDataRes);
}

void WelfareManager::Clear() {
  HOTFIX();
  // Only a list that was told is replaced by an empty one; null stays null. Resetting autoShow
  // lets the window open by itself again.
  if (signTypeInfos) signTypeInfos = std::make_shared<SginTypeListRes>();
  autoShow = false;
}

// --- What the server tells ---

void WelfareManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  if (msg == MSG::SginTypeListRes) {
    signTypeInfos = event.as<SginTypeListRes>();
    if (MainButtonUi::_instance) MainButtonUi::_instance->UpdateWelfare();
    // The tabs are made anew on each type list, even while the window is open.
    if (instance) instance->InitPanelStates();
  } else {
    const auto reply = event.as<SginGroupListRes>();
    // Runs without a window too, since it may be what opens one.
    checkNeedAutoShow(*reply);
    if (instance) instance->UpdateSginGroup(*reply);
  }
}

// Once in each login the window opens by itself, when a day can be claimed.
void WelfareManager::checkNeedAutoShow(const SginGroupListRes& reply) {
  HOTFIX(reply);
  if (autoShow || Guide::guiding || std::ranges::none_of(reply.signbasereward(), ready)) return;
  // Set before it is known whether the window can open now, so later replies don't try again until
  // Clear resets it.
  autoShow = true;
  OrlDebug::Log("=======> check auto show True");
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  // The news may open by themselves at the same time.
  const bool waits = main && (main->isFree() || isWanted(WindowType::NoticeBox));
  if (Tarn::CommonVariable::initOver() && waits) main->ShowWelfare();
}

void WelfareManager::UpdateSginGroup(const SginGroupListRes& reply) {
  HOTFIX(this, reply);
  // One claimable day or box is enough to mark the tab.
  const bool waits = std::ranges::any_of(reply.signbasereward(), ready) ||
                     std::ranges::any_of(reply.signsourcereward(), ready);
  // The reply carries only a group number, so it is matched against the groups UpdateMsg stored. A
  // reply for any other group changes nothing.
  if (isGroup(weekBaseInfo, reply.signgroup())) {
    weekPanel->UpdateWeekBtnState(reply);
    mark(Present::Week, waits);
  } else if (isGroup(monthBaseInfo, reply.signgroup())) {
    sourcePanel->UpdateMonthBtnState(reply);
    mark(Present::Cumulative, waits);
  } else if (isGroup(accruedMonthBaseInfo, reply.signgroup())) {
    signManager->UpdateInfo(reply);
    mark(Present::Daily, waits);
  }
}

void WelfareManager::mark(int present, bool waits) {
  // The set is kept apart from the tabs because InitPanelStates replaces those; a present without
  // a tab is still remembered.
  if (waits)
    waiting.insert(present);
  else
    waiting.erase(present);
  for (const Ref<SceneObject>& tab : newWelfareToggleGroup->children())
    if (WelfareTab* one = tab->get<WelfareTab>(); one->infoType == present) one->mark(waits);
}

// --- Requests ---

void WelfareManager::requestSignList(int group) {
  HOTFIX(group);
  SginGroupListReq request;
  request.set_signgroup(group);
  Net::send(request);
}

void WelfareManager::ask(const Group& group) {
  if (group) requestSignList(group->signgroup());
}

void WelfareManager::claimDay(int group, int day, Repay repay, int thenAsk) {
  SginBaseRewardReq request;
  request.set_signgroup(group);
  request.set_signnum(day);
  request.set_repaytype(int(repay));
  // If the claim didn't go out, nothing has changed and no list is asked for.
  if (!Net::sendOnce(request, {MSG::SginGroupListRes})) return;
  requestSignList(thenAsk);
  // With group 12 and thenAsk 7 both lists are asked for, 7 first; if both are 12, one request
  // does.
  if (thenAsk != group) requestSignList(group);
}

// Both are tested because a claim is followed at once by a list request.
bool WelfareManager::mayClaim(MSG claim) {
  return mayAsk(claim) && mayAsk(MSG::SginGroupListReq);
}

void WelfareManager::UpdateMsg() {
  HOTFIX(this);
  OrlDebug::Log("更新数据");
  // The groups must be stored before the panels ask below: ask skips an unknown group, and
  // UpdateSginGroup needs them to place the replies. Before the type list has come, the groups
  // stay as they are.
  if (signTypeInfos)
    for (const SignTypeInfo& info : signTypeInfos->signtypes()) {
      const auto known = std::make_shared<SignTypeInfo>(info);
      if (info.signtype() == Present::Week) weekBaseInfo = known;
      if (info.signtype() == Present::Cumulative) monthBaseInfo = known;
      if (info.signtype() == Present::Daily) accruedMonthBaseInfo = known;
    }
  weekPanel->UpdateSgin();
  sourcePanel->UpdateSgin();
  signManager->UpdateSgin();
  onLineMnager->RequestOnLineBase();
}

std::string WelfareManager::GetNowTime() {
  HOTFIX_VALUE(this);
  const DateTime day = TimeUtils::TimeStampToDateTime(Net::Connection::now());
  // A date such as 2024年05月01日 takes 17 bytes in UTF-8, so the buffer has ample room.
  char text[64];
  std::strftime(text, sizeof text, "%Y年%m月%d日", &day);
  return text;
}

// --- The window ---

void WelfareManager::InitPanelStates() {
  HOTFIX(this);
  std::vector<int> presents;
  if (signTypeInfos) {
    // Types outside 1 to 3 get no tab from this list. Online has its own condition below, the
    // running activity, but also waits for the list to have come.
    for (const SignTypeInfo& info : signTypeInfos->signtypes())
      if (info.signtype() >= Present::Week && info.signtype() <= Present::Daily)
        presents.push_back(info.signtype());
    if (ActivityManager::getActivity(OnLineMnanger::activity)) presents.push_back(Present::Online);
  }
  // Kept as a number because the tabs are about to be refilled. 0 equals no present, so without an
  // earlier choice none is made.
  const int chosen = currentBtn ? currentBtn->infoType : 0;
  currentBtn = nullptr;
  for (const Ref<SceneObject>& panel : Panels) panel->setActive(false);
  fillCells(
      *newWelfareToggleGroup, presents,
      [this](SceneObject& tab, int present) { tab.get<WelfareTab>()->InitTab(present, this); }, &*newTab);
  // Restores the choice only while the window is open; opens makes its own. If 3 was chosen and
  // the new list lacks it, no tab is chosen and all panels stay off.
  for (WelfareTab* tab : newWelfareToggleGroup->inChildren<WelfareTab>())
    if (object().active() && tab->infoType == chosen) tab->Choose(false);
}

// The callback runs before the window is laid out.
void WelfareManager::ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback,
                                bool FromMainUI, Action RequestCallback) {
  HOTFIX(this, type, needEffect, building, callback, FromMainUI, RequestCallback);
  if (callback) callback();
  // The callback has already run, so null goes on in its place to keep it from running twice.
  BaseWindow::ShowWindow(type, needEffect, building, nullptr, FromMainUI, RequestCallback);
}

bool WelfareManager::opens(Ref<UBuilding>) {
  // The tabs come from InitPanelStates, so there are none before the type list or when it offers
  // nothing; the window then refuses to open and a tip says so.
  if (!newWelfareToggleGroup->childCount()) {
    ToastManager::tip(Tip::noWelfare, false);
    return false;
  }
  // All panels go off first, so that one left from the last visit doesn't stay beside that of the
  // first tab.
  for (const Ref<SceneObject>& panel : Panels) panel->setActive(false);
  newWelfareToggleGroup->child(0).get<WelfareTab>()->Choose(false);
  signManager->initPass();
  autoShow = true;  // whoever closes it before the answer doesn't want it again
  return true;
}

void WelfareManager::closed() {
  weekPanel->spinePause();
}

void WelfareManager::onClickHelp(int type) {
  HOTFIX(this, type);
  // Every type but 0 leads to the second help text.
  showHelp(type == 0 ? Tarn::Ids::TipType::helpWelfareGroupD : Tarn::Ids::TipType::helpWelfareGroupS);
}

void WelfareManager::OnClickCloseWelfarePanel() {
  HOTFIX(this);
  close();
}
