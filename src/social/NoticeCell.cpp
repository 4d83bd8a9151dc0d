#include "social/NoticeCell.h"

#include "core/cooldown.h"
#include "core/utils.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Notice.pb.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "social/EventNotice.h"

MEMBERS(NoticeCell, Component, manager, Info, init, choose, unchoose, readNotice, title, icon, exItem,
        MailUnOpen, MailOpening, exDefault, exOpen, NoticeCellGroup, redDotItem)

using State = EventNotice::State;

void NoticeCell::init(Shared<const NoticeInfo> notice, Ref<EventNotice> window) {
  HOTFIX(this, notice, window);
  constexpr int room = 9;
  info = notice;
  manager = window;
  object().setActive(true);
  title->setText(utils::StringCutByBytes(info->title(), room));
  exItem->object().setActive(info->rewards_size());
  exItem->sprite = info->state() == State::Claimed ? exOpen : exDefault;
  exItem->setNaturalSize();
  showState(EventNotice::current == Ref(this));
}

void NoticeCell::showState(bool chosen) {
  NoticeCellGroup->opacity = chosen ? 1 : 0.8f;
  icon->sprite = chosen || info->state() != State::Unread ? MailOpening : MailUnOpen;
  icon->setNaturalSize();
  redDotItem->setActive(info->state() != State::Claimed);
}

void NoticeCell::choose() {
  HOTFIX(this);
  if (EventNotice::current == Ref(this)) return;
  if (EventNotice::current) EventNotice::current->unchoose();
  EventNotice::current = this;
  showState(true);
  if (info->state() == State::Unread) readNotice();
  if (manager) manager->showNotice(info);
}

void NoticeCell::unchoose() {
  HOTFIX(this);
  showState(false);
}

void NoticeCell::readNotice() {
  HOTFIX(this);
  if (mayAsk(MSG::NoticeHandleReq)) EventNotice::request(info->id(), State::Read);
}
