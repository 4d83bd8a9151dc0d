#include "social/MailCell.h"

#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Mail.pb.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "social/MailBox.h"
#include "social/longDate.h"

MEMBERS(MailCell, Component, manager, init, Info, choose, unchoose, readMail, expireTimeUpdate,
        getExpireTimeText, getReceiveDate, title, expireTime, mailState, exState, redDotItem, thisCell,
        mailUnread, mailOpening, exItem, exItemGet, chosenMark)

using State = MailCell::MAIL_STATE;

void MailCell::init(Shared<const MailInfo> mail, Ref<MailBox> window) {
  HOTFIX(this, mail, window);
  info = mail;
  manager = window;
  object().setActive(true);
  title->setText(info->title());
  exState->object().setActive(info->rewards_size());
  exState->sprite = info->state().state() == State::read_and_get ? exItemGet : exItem;
  showState(MailBox::current == Ref(this));
  shownLeft = INT64_MIN;
  expireTimeUpdate();
}

// Letters that have been read step back, unless they are the one on show.
void MailCell::showState(bool chosen) {
  const int state = info->state().state();
  mailState->sprite = state == State::unread && !chosen ? mailUnread : mailOpening;
  chosenMark->setActive(chosen);
  thisCell->opacity = state == State::unread || chosen ? 1 : 0.8f;
  redDotItem->setActive(state == State::unread || (state == State::read && info->rewards_size()));
}

void MailCell::choose() {
  HOTFIX(this);
  if (MailBox::current == Ref(this)) return;
  if (MailBox::current) MailBox::current->unchoose();
  MailBox::current = this;
  showState(true);
  if (info->state().state() == State::unread) {
    readMail();
    redDotItem->setActive(info->rewards_size());
  }
  if (manager) manager->showMail(info);
}

void MailCell::unchoose() {
  HOTFIX(this);
  showState(false);
}

void MailCell::readMail() {
  HOTFIX(this);
  MailBox::request({info->state().mailid()}, State::read);
}

// --- Dates ---

std::string MailCell::expiry(int64_t left) {
  constexpr int64_t hour = 3600, day = 24 * hour;
  if (left <= 0) return "<color=red>邮件已过期</color>";
  if (left < hour) return "<color=red>1小时内过期</color>";
  if (left < day) return str("<color=red>", left / hour, "小时之后过期</color>");
  return str(left / day, "天之后过期");
}

void MailCell::expireTimeUpdate() {
  HOTFIX(this);
  if (!info) return;
  const int64_t left = info->overdue() / 1000 - Net::Connection::now();
  if (std::exchange(shownLeft, left) != left) expireTime->setText(expiry(left));
}

std::string MailCell::getExpireTimeText() {
  HOTFIX_VALUE(this);
  return expireTime->text();
}

std::string MailCell::getReceiveDate() {
  HOTFIX_VALUE(this);
  return info ? "发件时间: " + longDate(info->createtime()) : "";
}
