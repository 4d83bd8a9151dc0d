#include "social/TalkHeadCell.h"

#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/cooldown.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Chat.pb.h"
#include "game/Info.pb.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "social/FriendListCell.h"
#include "social/TalkManager.h"

MEMBERS(headCell, Component, headName, playerId, msg, manager, redDot, Mask, InIt, TalkReq, OnClickTalkReq,
        OnClickDelete, unSelect, headIcon, nameText)

// What is new is left for later while nobody would see it. Right after an answer was fetched another one may
// come, which has to wait for the lock.
void headCell::InIt(Shared<const PlayerMsg> player, Ref<TalkManager> panel, bool ShowRedDot) {
  HOTFIX(this, player, panel, ShowRedDot);
  constexpr float lock = 0.4f;
  headName = FriendListCell::headOf(*player);
  playerId = player->playerid();
  msg = player;
  manager = panel;
  headIcon->sprite = AssetsManager::LoadHeroHeadSprite(headName);
  nameText->setText(player->name());
  Mask->setEnabled(false);
  redDot->setActive(ShowRedDot);
  if (manager->CurryPlayerId != playerId) return;
  if (manager->looksAt(TalkState::Private)) {
    TalkReq();
    if (redDot->active()) later(lock, &headCell::TalkReq);
  }
  manager->select(this);
}

bool headCell::fetch() {
  constexpr int lock = 13130000;
  if (!mayAsk(int(uint32_t(lock) + uint32_t(playerId)))) return false;
  ChatPersonTalkReq request;
  request.set_playerid(playerId);
  if (!Net::send(request)) return false;
  redDot->setActive(false);
  manager->TryToCloseRedDot();
  return true;
}

void headCell::TalkReq() {
  HOTFIX(this);
  fetch();
}

void headCell::OnClickTalkReq() {
  HOTFIX(this);
  if (!fetch()) return;
  OrlDebug::Log(str("OnClickTalkReq", playerId));
  manager->select(this);
}

// Only out of the column: what was said is kept, and he comes back when he writes.
void headCell::OnClickDelete() {
  HOTFIX(this);
  const Ref<TalkManager> panel = manager;
  TalkManager::personDic.erase(playerId);
  if (panel->currentCell == this) panel->currentCell = nullptr;
  if (panel->CurryPlayerId == playerId) panel->CurryPlayerId = -1;
  object().destroy();
  panel->UpdateCurryPlayerId();
  panel->TryToCloseRedDot();
}

void headCell::unSelect() {
  HOTFIX(this);
  Mask->setEnabled(false);
}
