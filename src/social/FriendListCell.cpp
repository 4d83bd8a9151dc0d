/*
 * Draws one player as a row and passes its buttons on. Visits and deletions go to Friend, private
 * talk goes to TalkManager, and answers to a request are sent from here by respond(), which
 * FriendRequestList shares for answering everybody at once.
 */
#include "social/FriendListCell.h"

#include "core/cooldown.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Friend.pb.h"
#include "game/Info.pb.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "social/Friend.h"
#include "social/TalkManager.h"

MEMBERS(FriendListCell, Component, msg, type, init, onClickVisit, onClickPrivate, onClickDelete,
        onClickAccept, onClickRefuse, cell, nameText, level, listnode, msgnode)

std::string FriendListCell::headOf(const PlayerMsg& player) {
  const auto row = DefaultHeadJsonData::getItemData(player.head());
  // A head without a row in the table gets the default picture.
  return row ? std::string(row->F_url) : "TX_default";
}

void FriendListCell::init(Shared<const PlayerMsg> player, int kind) {
  HOTFIX(this, player, kind);
  msg = player;
  type = kind;
  nameText->setText(player->name());
  level->setText(str(player->level()));
  cell->init(player->head(), headOf(*player), nullptr);
  // Exactly one set of buttons shows; a kind other than Known gets the one for requests.
  listnode->setActive(type == Known);
  msgnode->setActive(type != Known);
  object().setActive(true);
}

std::function<void(SceneObject&, const PlayerMsg&)> FriendListCell::showing(Type type) {
  return [type](SceneObject& row, const PlayerMsg& player) {
    // The row keeps its own copy, because the player passed in is only a reference into the
    // caller's list.
    row.get<FriendListCell>()->init(std::make_shared<PlayerMsg>(player), type);
  };
}

void FriendListCell::onClickVisit() {
  HOTFIX(this);
  if (Friend::instance) Friend::instance->visit(msg);
}

void FriendListCell::onClickPrivate() {
  HOTFIX(this);
  if (Friend::instance) Friend::instance->onClickClose();
  const Ref<TalkManager> talk = TalkManager::instance;
  if (!talk) return;
  talk->onClickShow();
  talk->UpdatePersonList(msg);
}

void FriendListCell::onClickDelete() {
  HOTFIX(this);
  if (Friend::instance) Friend::instance->showDelete(msg);
}

void FriendListCell::onClickAccept() {
  HOTFIX(this);
  answer(true);
}

void FriendListCell::onClickRefuse() {
  HOTFIX(this);
  answer(false);
}

void FriendListCell::answer(bool agree) {
  // The row disappears only if the answer was sent; otherwise it stays and can be pressed again.
  if (!respond({msg->playerid()}, agree)) return;
  object().setActive(false);
  meansAnew(*object().parent());  // others move up
}

bool FriendListCell::respond(const std::vector<int>& players, bool agree) {
  // False means that nothing was sent, also for an empty list, so callers leave their display
  // alone.
  if (players.empty() || !mayAsk(MSG::FriendRespondReq)) return false;
  FriendRespondReq request;
  request.mutable_playerid()->Assign(players.begin(), players.end());
  request.set_agree(agree);
  return Net::send(request);
}
