/*
 * Fills the box of friendship requests. show() blanks it and asks the server, and the reply comes
 * back through Friend, which calls updateRequestList(). The last reply is kept in frlRes, from
 * which the buttons for all take their ids.
 */
#include "social/FriendRequestList.h"

#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "game/Friend.pb.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "social/FriendListCell.h"
#include "ui/fillCells.h"

MEMBERS(FriendRequestList, Component, frlRes, show, requestList, updateRequestList, onClickClose,
        onClickAllAccept, onClickAllRefuse, listContent, list, btnAllAccept, btnAllRefuse, nonttip)

void FriendRequestList::show() {
  HOTFIX(this);
  endCells(*listContent, 0);
  for (const Ref<SceneObject>& part : {list, btnAllAccept, btnAllRefuse, nonttip}) part->setActive(false);
  requestList();
}

void FriendRequestList::requestList() {
  HOTFIX(this);
  if (!mayAsk(MSG::FriendRequestListReq)) return;
  // Active before the request goes out, since Friend passes a reply on to a box that is open.
  object().setActive(true);
  Net::send(FriendRequestListReq());
}

void FriendRequestList::updateRequestList(Shared<const FriendRequestListRes> reply) {
  HOTFIX(this, reply);
  frlRes = reply;
  const int count = reply ? reply->players_size() : 0;
  // A null reply leaves the rows unfilled, but the count of 0 hides the list and shows the tip
  // instead.
  if (reply) fillCells(*listContent, reply->players(), FriendListCell::showing(FriendListCell::Asks));
  meansAnew(*listContent);  // others have moved up
  for (const Ref<SceneObject>& part : {list, btnAllAccept, btnAllRefuse}) part->setActive(count);
  nonttip->setActive(!count);
}

void FriendRequestList::onClickClose() {
  HOTFIX(this);
  object().setActive(false);
}

void FriendRequestList::onClickAllAccept() {
  HOTFIX(this);
  respondAll(true);
}

void FriendRequestList::onClickAllRefuse() {
  HOTFIX(this);
  respondAll(false);
}

void FriendRequestList::respondAll(bool agree) {
  std::vector<int> players;
  if (frlRes)
    for (const PlayerMsg& player : frlRes->players()) players.push_back(player.playerid());
  // Passing null also empties frlRes, so a second press finds no ids and respond() sends nothing.
  if (FriendListCell::respond(players, agree)) updateRequestList(nullptr);
}
