#include "social/MailBox.h"

#include <algorithm>
#include <span>
#include <tuple>

#include "building/UBuilding.h"
#include "core/LoadExcelData.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "core/parse.h"
#include "core/tables/general.h"
#include "engine/device.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Mail.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "net/sendOnce.h"
#include "social/MailCell.h"
#include "ui/fillCells.h"

MEMBERS(MailBox, BaseWindow, instance, current, mailList, maxnum, exchangeCode, initListener, clearListener,
        Clear, updateMailList, showMail, updateMailState, onGetExitem, onAllGet, onAllDelete, onClose,
        onClickCopyExchangeCode, onClickShowQRCode, onClickScreenCapture, mailNode, noneNode, noneTip,
        mailListContent, msgNode, msgNoneNode, bonusNode, mailBonusContent, btnMailBonusGet, exchangeNode,
        qrNode, qrBtnCapture, mailNum, unreadNum, title, mailMsgContent, fromText, expireTime, date,
        exchangeCodeText, qrTitleText, qrTimeText, qrPhoneText, qrExchangCodeText, qrCordeImage, onDataRes)

using Message::MessageEvent;
using State = MailCell::MAIL_STATE;
using Tarn::MsgManager;

Ref<MailBox> MailBox::instance;
Ref<MailCell> MailBox::current;

void MailBox::created() {
  instance = this;
}

void MailBox::destroyed() {
  clearListener();
}

void MailBox::initListener() {
  HOTFIX();
  MsgManager::listen({MSG::MailHandleRes, MSG::MailListRes}, &onDataRes);
}

void MailBox::clearListener() {
  HOTFIX();
  MsgManager::unlisten({MSG::MailHandleRes, MSG::MailListRes}, &onDataRes);
}

void MailBox::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  if (msg == MSG::MailListRes) {
    const auto reply = messageEvent.as<MailListRes>();
    if (instance) instance->updateMailList(reply);
  } else {
    const auto reply = messageEvent.as<MailHandleRes>();
    if (instance) instance->updateMailState(reply);
  }
}

void MailBox::Clear() {
  HOTFIX();
  current = nullptr;
}

void MailBox::request(const std::vector<int>& letters, int state) {
  if (!mayAsk(MSG::MailHandleReq)) return;
  MailHandleReq request;
  request.mutable_mailid()->Assign(letters.begin(), letters.end());
  request.set_state(state);
  if (state == State::read_and_get)
    Net::sendOnce(request, {MSG::MailHandleRes});
  else
    Net::send(request);
}

// --- Opening and closing ---

bool MailBox::opens(Ref<UBuilding>) {
  current = nullptr;
  mailNode->setActive(false);
  noneNode->setActive(true);
  noneTip->setActive(false);  // the server has yet to say so
  qrNode->setActive(false);
  return true;
}

void MailBox::askAgain() {
  if (mayAsk(MSG::MailListReq)) Net::send(MailListReq());
}

void MailBox::onClose() {
  HOTFIX(this);
  close();
}

// --- The list ---

// Unread letters come first, then those that still hold something, then those that stay longest.
void MailBox::updateMailList(Shared<const MailListRes> reply) {
  HOTFIX(this, reply);
  constexpr int capacityRow = 12, usual = 20;
  const auto row = ConfigJsonData::getItemData(capacityRow);
  const auto capacity = row ? wholeNumber(row->f_option) : usual;
  if (!capacity) OrlDebug::LogError("read config mail data error " + std::string(row->f_option));
  maxnum = capacity.value_or(usual);

  const int read = current ? current->info->state().mailid() : -1;
  current = nullptr;
  mailList.clear();
  for (const MailInfo& info : reply->mail()) mailList.push_back(std::make_shared<MailInfo>(info));
  std::ranges::stable_sort(mailList, {}, [](const auto& mail) {
    return std::tuple(mail->state().state(), mail->rewards().empty(), -mail->overdue());
  });
  mailNode->setActive(!mailList.empty());
  noneNode->setActive(mailList.empty());
  noneTip->setActive(true);

  const int count = std::clamp(maxnum, 0, int(mailList.size()));
  fillCells(*mailListContent, std::span(mailList).first(count),
            [this](SceneObject& cell, const auto& mail) { cell.get<MailCell>()->init(mail, this); });
  mailNum->setText(str(mailList.size(), "/", maxnum));
  countUnread();
  if (!count) return showMail(nullptr);
  const auto cells = shownCells();
  const auto same =
      std::ranges::find(cells, read, [](const auto& cell) { return cell->info->state().mailid(); });
  (same == cells.end() ? cells.front() : *same)->choose();
}

std::vector<Ref<MailCell>> MailBox::shownCells() const {
  std::vector<Ref<MailCell>> cells;
  for (const Ref<SceneObject>& cell : mailListContent->children())
    if (cell->active()) cells.push_back(cell->get<MailCell>());
  return cells;
}

void MailBox::countUnread() {
  unreadNum->setText(str(std::ranges::count_if(
      shownCells(), [](const auto& cell) { return cell->info->state().state() == State::unread; })));
}

void MailBox::updateMailState(Shared<const MailHandleRes> handleRes) {
  HOTFIX(this, handleRes);
  for (const MailState& changed : handleRes->mailchangestate()) {
    if (changed.state() == State::deleted) {
      askAgain();
      continue;
    }
    const auto mail =
        std::ranges::find(mailList, changed.mailid(), [](const auto& one) { return one->state().mailid(); });
    if (mail == mailList.end()) continue;
    auto renewed = std::make_shared<MailInfo>(**mail);
    renewed->mutable_state()->set_state(changed.state());
    *mail = renewed;
    for (const Ref<MailCell>& cell : shownCells()) {
      if (cell->info->state().mailid() != changed.mailid()) continue;
      cell->init(renewed, this);
      if (cell == current) showMail(renewed);
    }
    countUnread();
  }
}

void MailBox::onGetExitem() {
  HOTFIX(this);
  if (current) request({current->info->state().mailid()}, State::read_and_get);
}

void MailBox::onAllGet() {
  HOTFIX(this);
  std::vector<int> all;
  for (const auto& mail : mailList) all.push_back(mail->state().mailid());
  request(all, State::read_and_get);
}

void MailBox::onAllDelete() {
  HOTFIX(this);
  std::vector<int> done;
  for (const auto& mail : mailList)
    if (mail->state().state() == State::read_and_get) done.push_back(mail->state().mailid());
  request(done, State::deleted);
}
