/*
 * Collects the lines of the common chat and draws them when the player is looking at that tab. Own
 * and foreign messages arrive under different ids, become the same kind of Line and meet in add(),
 * which sorts them in by time. The lines are static, so they do not depend on one component's
 * life.
 */
#include "social/GroupTalk.h"

#include <algorithm>

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "game/Chat.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "social/TalkCell.h"
#include "social/TalkManager.h"
#include "ui/itemCell.h"

MEMBERS(GroupTalk, Component, showLines, onDataRes)

using Tarn::MsgManager;

void GroupTalk::created() {
  MsgManager::listen({MSG::ChatSendMyRes, MSG::ChatSendOtherRes}, this);
}

void GroupTalk::destroyed() {
  MsgManager::unlisten({MSG::ChatSendMyRes, MSG::ChatSendOtherRes}, this);
}

void GroupTalk::onDataRes(MSG msg, const Message::MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  constexpr int group = int(TalkState::Words);
  if (msg == MSG::ChatSendMyRes) {
    const auto own = messageEvent.as<ChatSendMyRes>();
    // These messages carry other channels too, so the channel is checked. No writer marks the line
    // as the player's own.
    if (own->channel() == group) add({nullptr, {Tarn::UserData::userId, own->chat(), own->sendtime()}});
    return;
  }
  const auto other = messageEvent.as<ChatSendOtherRes>();
  if (other->channel() == group)
    add({std::make_shared<PlayerMsg>(other->player()),
         {other->player().playerid(), other->chat(), other->sendtime()}});
}

void GroupTalk::add(Line line) {
  constexpr size_t most = 29;
  if (std::ranges::count(lines, line.info, &Line::info)) return;  // after a broken line it is told again
  const auto sent = [](const Line& one) { return one.info.sendTime; };
  // Read before the line is moved into the list.
  const bool own = !line.writer;
  // Lines may arrive out of order. With times 10 and 20, a 15 goes between them, and another 20
  // goes after the first.
  lines.insert(std::ranges::upper_bound(lines, sent(line), {}, sent), std::move(line));
  // The 30th line pushes out the oldest, which may be the new one itself.
  if (lines.size() > most) lines.erase(lines.begin());
  const Ref<TalkManager> panel = TalkManager::instance;
  if (!panel) return;
  const bool sees = panel->looksAt(TalkState::Words);
  // Looking at the tab puts the dot out, and a foreign line lights it otherwise. An own line that
  // is not being looked at leaves the dot as it is.
  if (sees || !own) panel->light(panel->BtnWordsRedDot, !sees);
  if (sees) showLines();
}

void GroupTalk::showLines() {
  HOTFIX(this);
  // The panel must exist here; add() checks that before it calls.
  const Ref<TalkManager> panel = TalkManager::instance;
  SceneObject& content = *panel->GroupTalkContent;
  content.destroyChildren();
  for (const auto& [writer, info] : lines)
    copy(*panel->PrivateTalkCell, &content)
        .get<TalkCell>()
        ->show(!writer, writer ? writer->head() : Tarn::UserData::headId, writer ? writer->name() + "　" : "",
               info);
  panel->toLastLine(content);
}
