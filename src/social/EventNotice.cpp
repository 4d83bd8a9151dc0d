#include "social/EventNotice.h"

#include <algorithm>
#include <utility>

#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/PlayerPrefsOverride.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/texture.h"
#include "engine/toggle.h"
#include "game/Notice.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "net/sendOnce.h"
#include "social/NoticeCell.h"
#include "social/longDate.h"
#include "ui/WindowManager.h"
#include "ui/fillCells.h"
#include "ui/wanted.h"

MEMBERS(EventNotice, BaseWindow, instance, current, currentInfo, autoshow, initListener, clearListener, Clear,
        Autoshow, checkNotice, updateNoticeList, showNotice, loadImageFromUrl, updateNoticeState, onGet,
        OnNext, onClose, SetAutoTag, autoTag, message, eventImg, bonusContent, exNode, btnNextBase,
        btnCloseBase, activityParent, noticeListNode, noticeListContent, msgNode, msgPicture, onDataRes,
        DownloadImage)

using Message::MessageEvent;
using Tarn::CommonVariable;
using Tarn::MsgManager;

Ref<EventNotice> EventNotice::instance;
Ref<NoticeCell> EventNotice::current;

namespace {

// Kept for each player: whether the toggle is on, and the day on which the window was closed with it.
const std::string quietToday = "event_notice_AutoTag", quietDay = "event_notice_time";

// The activities that have a panel of their own.
const char* panelOf(int activity) {
  constexpr int spring = 103;
  return activity == spring ? "SpringFestival" : nullptr;
}

}  // namespace

void EventNotice::created() {
  instance = this;
}

void EventNotice::destroyed() {
  clearListener();
}

void EventNotice::initListener() {
  HOTFIX();
  MsgManager::listen({MSG::NoticeHandleRes, MSG::NoticeListRes}, &onDataRes);
}

void EventNotice::clearListener() {
  HOTFIX();
  MsgManager::unlisten({MSG::NoticeHandleRes, MSG::NoticeListRes}, &onDataRes);
}

void EventNotice::Clear() {
  HOTFIX();
  current = nullptr;
  currentInfo = nullptr;
  autoshow = checking = false;
}

void EventNotice::request(int notice, int state) {
  NoticeHandleReq request;
  request.set_id(notice);
  request.set_state(state);
  if (state == State::Claimed)
    Net::sendOnce(request, {MSG::NoticeHandleRes});
  else
    Net::send(request);
}

// --- Whether there is something to show ---

void EventNotice::checkNotice(bool automatic) {
  HOTFIX(this, automatic);
  if (!mayAsk(MSG::NoticeListReq)) return;
  autoshow = !automatic || PlayerPrefsOverride::GetString(quietDay) != today();
  checking = true;
  want(type);
  askAgain();
}

void EventNotice::askAgain() {
  Net::send(NoticeListReq());
}

void EventNotice::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  if (msg == MSG::NoticeHandleRes) {
    const auto reply = messageEvent.as<NoticeHandleRes>();
    if (instance) instance->updateNoticeState(reply);
    return;
  }
  const auto reply = messageEvent.as<NoticeListRes>();
  const bool opens = std::exchange(checking, false);
  if (opens) answered(WindowType::NoticeBox);
  if (const auto open = MainButtonUi::opened<EventNotice>(WindowType::NoticeBox))
    return open->updateNoticeList(reply);
  if (!CommonVariable::initOver() || CommonVariable::firstEvent || reply->infos().empty()) return;
  const bool quiet = PlayerPrefsOverride::GetString(quietDay) == today();
  if (!quiet) PlayerPrefsOverride::SetString(quietDay, "");
  const bool wanted = opens && (!quiet || autoshow || !PlayerPrefsOverride::GetInt(quietToday));
  // The daily presents may open by themselves at the same time.
  const bool waits = isWanted(WindowType::NoticeBox) || isWanted(WindowType::Welfare);
  if (wanted && waits) MainButtonUi::_instance->showEventNotice(reply);
  if (MainMenuManager::instance) MainMenuManager::instance->updateNoticeBtnState(true);
}

void EventNotice::SetAutoTag() {
  HOTFIX(this);
  PlayerPrefsOverride::SetInt(quietToday, autoTag->on());
}

// --- Opening and closing ---

bool EventNotice::opens(Ref<UBuilding>) {
  autoTag->setOn(PlayerPrefsOverride::GetInt(quietToday) == 1);
  showNothing();
  showMessage("获取信息中");
  return true;
}

void EventNotice::showNothing() {
  imgloadRoutine.stop();
  for (const Ref<SceneObject>& part : {msgNode, eventImg, noticeListNode, exNode}) part->setActive(false);
  showPanel(false);
  needShowActivityNode = false;
  currentInfo = nullptr;
}

void EventNotice::closed() {
  if (autoTag->on()) PlayerPrefsOverride::SetString(quietDay, today());
  autoshow = false;
}

void EventNotice::onClose() {
  HOTFIX(this);
  close();
}

// --- A notice ---

// The first one is shown; the others can be chosen beside it. The chosen one stays so in a newer list.
void EventNotice::updateNoticeList(Shared<const NoticeListRes> list) {
  HOTFIX(this, list);
  if (!list || list->infos().empty()) return showNothing(), showMessage("暂无公告");
  const auto same = std::ranges::find(list->infos(), currentInfo ? currentInfo->id() : 0, &NoticeInfo::id);
  const int chosen = same == list->infos().end() ? 0 : int(same - list->infos().begin());
  current = cellAt(*noticeListContent, chosen).get<NoticeCell>();
  fillCells(*noticeListContent, list->infos(), [this](SceneObject& cell, const NoticeInfo& info) {
    cell.get<NoticeCell>()->init(std::make_shared<NoticeInfo>(info), this);
  });
  noticeListNode->setActive(list->infos_size() > 1);
  showNotice(std::make_shared<NoticeInfo>(list->infos(chosen)));
}

void EventNotice::showMessage(const std::string& text) {
  message->setText(text);
  message->object().setActive(true);
}

void EventNotice::showNotice(Shared<const NoticeInfo> info) {
  HOTFIX(this, info);
  imgloadRoutine.stop();
  currentInfo = info;
  pictureLost = false;
  eventImg->setActive(false);
  showMessage(info->imgurl().empty() ? info->title() : "获取信息中");
  if (!info->imgurl().empty()) loadImageFromUrl(info->imgurl());
  guarded([&] { draw(*info); });
}

// An activity's own panel has its own slots and its own way on. It waits for the picture, if there is one,
// and can't do without it.
void EventNotice::draw(const NoticeInfo& info) {
  const char* name = pictureLost ? nullptr : panelOf(info.acitityid());
  SceneObject* panel = name ? activityParent->find(name) : nullptr;
  needShowActivityNode = panel;
  btnNextBase->setActive(!panel);
  showPanel(panel && (info.imgurl().empty() || eventImg->active()));
  endCells(*bonusContent, 0);

  SceneObject& content = panel ? *panel->findDeep("Content") : *bonusContent;
  const int count = info.state() < State::Claimed ? info.rewards_size() : 0;
  exNode->setActive(count && !panel);
  for (int i = 0; i < count; ++i) {
    const Item& reward = info.rewards(i);
    const auto row = ItemJsonData::getItemData(reward.itemid());
    if (!row) continue;
    SceneObject& slot = cellAt(content, i);
    showItem(slot, reward.itemid(), str(reward.num()));
    if (row->F_type == ItemType::heroPiece) slot.findDeep("heroPiece")->setActive(true);
  }
  endCells(content, count);
}

// Until the panel stands with its own button, the usual one leads out of the window.
void EventNotice::showPanel(bool on) {
  activityParent->setActive(on);
  btnCloseBase->setActive(!on);
}

void EventNotice::loadImageFromUrl(std::string url) {
  HOTFIX(this, url);
  imgloadRoutine = DownloadImage(url);
}

Routine EventNotice::DownloadImage(std::string url) {
  HOTFIX_ROUTINE(this, url);
  const HttpAnswer answer = co_await Http::fetch(url, *this);
  const auto texture = answer.ok() ? Texture::fromPng(answer.body) : nullptr;
  OrlDebug::Log(str("===========> check :", answer.error, " ", bool(texture)));
  eventImg->setActive(bool(texture));
  if (!texture) {
    showMessage("页面迷路了");
    pictureLost = true;
    guarded([&] { draw(*currentInfo); });
    co_return;
  }
  auto shown = std::make_shared<SpriteData>();
  shown->texture = texture;
  shown->size = texture->size();
  shown->area = {0, 0, shown->size.x, shown->size.y};
  msgPicture->sprite = Sprite(std::move(shown));
  msgPicture->setNaturalSize();
  message->object().setActive(false);
  showPanel(needShowActivityNode);
}

void EventNotice::updateNoticeState(Shared<const NoticeHandleRes> reply) {
  HOTFIX(this, reply);
  if (reply->state() == State::Gone) return;
  const auto renewed = [&](const NoticeInfo& old) {
    auto info = std::make_shared<NoticeInfo>(old);
    info->set_state(reply->state());
    return info;
  };
  for (const Ref<SceneObject>& child : noticeListContent->children())
    if (NoticeCell* cell = child->get<NoticeCell>(); cell && cell->info && cell->info->id() == reply->id())
      cell->init(renewed(*cell->info), this);
  if (!currentInfo || currentInfo->id() != reply->id()) return;
  currentInfo = renewed(*currentInfo);
  guarded([&] { draw(*currentInfo); });
}

void EventNotice::onGet() {
  HOTFIX(this);
  if (!currentInfo || currentInfo->rewards().empty()) return;
  if (!mayAsk(MSG::NoticeHandleReq) || currentInfo->state() > State::Read) return;
  request(currentInfo->id(), State::Claimed);
}

void EventNotice::OnNext() {
  HOTFIX(this);
  onGet();
  onClose();
}
