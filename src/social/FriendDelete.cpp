/*
 * Asks before a friend is deleted: show() keeps the player and fills the box, and onClickDelete()
 * sends that player's id. The friend list changes later, when Friend hears FriendDeleteRes and
 * requests it again.
 */
#include "social/FriendDelete.h"

#include "core/AssetsManager.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Friend.pb.h"
#include "game/Info.pb.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "social/FriendListCell.h"

MEMBERS(FriendDelete, Component, msg, show, onClickDelete, onClickClose, headIcon, nameText, levelText)

void FriendDelete::show(Shared<const PlayerMsg> player) {
  HOTFIX(this, player);
  msg = player;
  nameText->setText(player->name());
  levelText->setText(str(player->level()));
  headIcon->sprite = AssetsManager::LoadHeroHeadSprite(FriendListCell::headOf(*player));
  object().setActive(true);
}

void FriendDelete::onClickDelete() {
  HOTFIX(this);
  if (!msg || !mayAsk(MSG::FriendDeleteReq)) return;
  FriendDeleteReq request;
  request.set_playerid(msg->playerid());
  // A failed send leaves the box open, so the player can press again.
  if (Net::send(request)) object().setActive(false);
}

void FriendDelete::onClickClose() {
  HOTFIX(this);
  object().setActive(false);
}
