#include "social/TalkManager.h"

#include <algorithm>

#include "badges/RedDotSystem.h"
#include "core/LoadExcelData.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/inputField.h"
#include "engine/scrollView.h"
#include "engine/tween.h"
#include "game/Chat.pb.h"
#include "game/Info.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/news.h"
#include "net/send.h"
#include "social/GroupTalk.h"
#include "social/TalkCell.h"
#include "social/TalkHeadCell.h"
#include "toast/ToastManager.h"

MEMBERS(TalkManager, Component, instance, personDic, TalkDic, isShowIng, talkState, CurryPlayerId,
        currentCell, lockTime, BtnRedDot, BtnWordsRedDot, GroupTalkContent, PrivateTalkCell, init, onClickTab,
        onClickShow, onClickHide, ReqPersonList,
        (UpdatePersonList, void(Shared<const ChatPersonListRes>), void(Shared<const PlayerMsg>)),
        UpdatePersonDic,
        (UpdateTalkDic, void(Shared<const ChatPersonTalkRes>), void(Shared<const ChatSendMyRes>)),
        updatePrivateContent, UpdateCurryPlayerId, TryToCloseRedDot, select, onClickScroll, onClickSend,
        onEditChange, Clear, tabs, GroupNode, PrivateNode, PrivateTalkContent, headContent, friendNode,
        ChatNull, headCell, inputText, btnSend, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<TalkManager> TalkManager::instance;

namespace {

constexpr MSG::Id heard[] = {MSG::ChatNewRes, MSG::ChatSendMyRes, MSG::ChatPersonListRes,
                             MSG::ChatPersonTalkRes};
constexpr float slidesBy = 1000, slideTime = 0.5f;

// The last 29 lines with a partner are kept. After a broken line the server may tell some again, or late.
void file(int partner, TalkChatInfo line) {
  constexpr size_t full = 30;
  auto& lines = TalkManager::TalkDic[partner];
  if (std::ranges::count(lines, line)) return;
  lines.insert(std::ranges::upper_bound(lines, line.sendTime, {}, &TalkChatInfo::sendTime), std::move(line));
  if (lines.size() >= full) lines.erase(lines.begin());
}

int hearerOf(int channel, int partner) {
  constexpr int everybody = 0;
  return channel == int(TalkState::Private) ? partner : everybody;
}

}  // namespace

void TalkManager::created() {
  instance = this;
  stops = object().anchored();
  headContent->destroyChildren();
  PrivateTalkContent->destroyChildren();
  BtnWordsRedDot->setActive(false);
  BtnRedDot->setActive(false);
  MsgManager::listen(heard, this);
}

void TalkManager::destroyed() {
  MsgManager::unlisten(heard, this);
}

void TalkManager::frame(float seconds) {
  if (lockTime > 0) lockTime -= seconds;
  if (lockTime <= 0 && !saying.waits()) btnSend->interactable = true;
  takeBackUnheard();
}

// What one player has said must not be there for the next one.
void TalkManager::Clear() {
  HOTFIX();
  personDic.clear();
  TalkDic.clear();
  GroupTalk::lines.clear();
  isShowIng = false;
}

void TalkManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(this, msg, event);
  switch (msg) {
    case MSG::ChatNewRes:
      return hearNews(event.as<ChatNewRes>()->channel());
    case MSG::ChatSendMyRes:
      hearEcho(*event.as<ChatSendMyRes>());
      return UpdateTalkDic(event.as<ChatSendMyRes>());
    case MSG::ChatPersonListRes:
      return UpdatePersonList(event.as<ChatPersonListRes>());
    case MSG::ChatPersonTalkRes:
      return UpdateTalkDic(event.as<ChatPersonTalkRes>());
  }
}

void TalkManager::hearNews(int channel) {
  if (channel == int(TalkState::Private)) {
    light(BtnRedDot, true);
    ReqPersonList();
  } else if (channel == int(TalkState::Words)) {
    light(BtnWordsRedDot, true);
  }
}

void TalkManager::light(const Ref<SceneObject>& badge, bool on) {
  badge->setActive(on);
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainBaseBtn);
}

// --- The panel ---

// Measured from the edge: the screen may have another size by now.
void TalkManager::slide(float way) {
  Tween::stop(object());
  Tween::value(object(), &SceneObject::anchored, &SceneObject::setAnchored, stops + Vec2{way, 0}, slideTime);
}

void TalkManager::onClickShow() {
  HOTFIX(this);
  slide(slidesBy);
  isShowIng = true;
  init(int(TalkState::Private));
}

void TalkManager::onClickHide() {
  HOTFIX(this);
  slide(0);
  isShowIng = false;
  markTab();
}

void TalkManager::onClickTab(int state) {
  HOTFIX(this, state);
  if (isShowIng && talkState == state) return onClickHide();
  if (!isShowIng) onClickShow();
  if (talkState != state) init(state);
}

void TalkManager::init(int state) {
  HOTFIX(this, state);
  talkState = state;
  GroupNode->setActive(state == int(TalkState::Words));
  PrivateNode->setActive(state == int(TalkState::Private));
  markTab();
  if (state == int(TalkState::Private)) {
    TryToCloseRedDot();
    ReqPersonList();
  }
  if (state != int(TalkState::Words)) return;
  light(BtnWordsRedDot, false);
  get<GroupTalk>()->showLines();
}

void TalkManager::markTab() {
  for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->setActive(isShowIng && talkState == int(i) + 1);
}

bool TalkManager::looksAt(TalkState tab) const {
  return isShowIng && talkState == int(tab);
}

// --- Partners ---

void TalkManager::ReqPersonList() {
  HOTFIX(this);
  Net::send(ChatPersonListReq());
}

::headCell& TalkManager::cellOf(const Shared<const PlayerMsg>& partner) {
  UpdatePersonDic(partner);
  for (int i = 0; i < headContent->childCount(); ++i)
    if (::headCell* cell = headContent->child(i).get<::headCell>(); cell->playerId == partner->playerid())
      return *cell;
  return *copy(*headCell, headContent.get()).get<::headCell>();
}

// Whoever has written comes first, but nobody changes his place under the player's finger.
void TalkManager::UpdatePersonList(Shared<const ChatPersonListRes> res) {
  HOTFIX(this, res);
  if (!res || res->player().empty()) {
    if (personDic.empty()) UpdateCurryPlayerId();
    return;
  }
  for (int i = 0; i < res->player_size(); ++i) {
    const auto partner = std::make_shared<PlayerMsg>(res->player(i));
    ::headCell& cell = cellOf(partner);
    cell.object().setActive(true);
    cell.InIt(partner, this, true);
    if (!looksAt(TalkState::Private)) cell.object().setSiblingIndex(i);
  }
  UpdateCurryPlayerId();
  if (unread()) light(BtnRedDot, true);
}

// The player has asked for him, so that he gets the next line, whoever did before.
void TalkManager::UpdatePersonList(Shared<const PlayerMsg> Msg) {
  HOTFIX(this, Msg);
  ::headCell& cell = cellOf(Msg);
  cell.object().setActive(true);
  cell.InIt(Msg, this, false);
  cell.TalkReq();
  select(cell);
  UpdateCurryPlayerId();
}

void TalkManager::UpdatePersonDic(Shared<const PlayerMsg> playermsg) {
  HOTFIX(this, playermsg);
  personDic[playermsg->playerid()] = playermsg;
}

void TalkManager::select(Ref<::headCell> cell) {
  HOTFIX(this, cell);
  if (currentCell) {
    currentCell->unSelect();
    OrlDebug::Log(str("unselect======", currentCell->playerId));
  }
  currentCell = cell;
  const bool another = std::exchange(CurryPlayerId, cell->playerId) != cell->playerId;
  cell->Mask->setEnabled(true);
  if (another) showTalk(CurryPlayerId);
}

// Without a choice of the player the first one is chosen. Whoever gets the next line has to be seen, with
// what he has written.
void TalkManager::UpdateCurryPlayerId() {
  HOTFIX(this);
  if (!currentCell && headContent->childCount() && headContent->child(0).active()) {
    select(headContent->child(0).get<::headCell>());
    if (looksAt(TalkState::Private)) currentCell->TalkReq();
  }
  friendNode->setActive(bool(currentCell));
  ChatNull->setActive(!currentCell);
  if (currentCell) CurryPlayerId = currentCell->msg->playerid();
}

bool TalkManager::unread() const {
  return std::ranges::any_of(headContent->children(), [](const Ref<SceneObject>& cell) {
    return cell->get<::headCell>()->redDot->active();
  });
}

void TalkManager::TryToCloseRedDot() {
  HOTFIX(this);
  if (!unread()) light(BtnRedDot, false);
}

// --- What is said ---

// The player may have closed the chat while it was fetched, and has seen nothing of it.
void TalkManager::UpdateTalkDic(Shared<const ChatPersonTalkRes> PersonTalkRes) {
  HOTFIX(this, PersonTalkRes);
  const int partner = PersonTalkRes->playerid();
  for (const ChatInfo& line : PersonTalkRes->chats()) file(partner, {partner, line.chat(), line.sendtime()});
  if (PersonTalkRes->chats_size() && !looksAt(TalkState::Private)) light(BtnRedDot, true);
  updatePrivateContent(partner);
}

void TalkManager::UpdateTalkDic(Shared<const ChatSendMyRes> ChatMyRes) {
  HOTFIX(this, ChatMyRes);
  const int partner = ChatMyRes->playerid();
  if (ChatMyRes->channel() == int(TalkState::Private))
    file(partner, {Tarn::UserData::userId, ChatMyRes->chat(), ChatMyRes->sendtime()});
  updatePrivateContent(partner);
}

// Whoever has turned to another friend meanwhile goes on reading what belongs to that one.
void TalkManager::updatePrivateContent(int Playerid) {
  HOTFIX(this, Playerid);
  if (!currentCell || Playerid == CurryPlayerId) showTalk(Playerid);
  UpdateCurryPlayerId();
}

void TalkManager::showTalk(int partner) {
  PrivateTalkContent->destroyChildren();
  if (const auto lines = TalkDic.get(partner))
    for (const TalkChatInfo& line : *lines)
      copy(*PrivateTalkCell, PrivateTalkContent.get())
          .get<TalkCell>()
          ->init(line.fromPlayerId != partner, line);
  onClickScroll();
}

void TalkManager::onClickScroll() {
  HOTFIX(this);
  toLastLine(*PrivateTalkContent);
}

void TalkManager::toLastLine(SceneObject& content) {
  constexpr float time = 0.3f;
  SceneObject& list = *content.parent()->parent();
  if (content.size().y <= list.size().y) return;
  const Ref<ScrollView> view = list.get<ScrollView>();
  Tween::stop(view);
  Tween::scroll(view, {view->position().x, 0}, time);
}

void TalkManager::onClickSend() {
  HOTFIX(this);
  constexpr float pause = 2;
  if (lockTime > 0 || saying.waits()) return;
  btnSend->interactable = false;
  lockTime = pause;
  if (talkState == int(TalkState::Private) && CurryPlayerId < 1) {
    const auto tip = TipJsonData::getItemData(Tip::choosePartner);
    if (tip && !tip->F_explain.empty() && tip->client_display == 1) ToastManager::tip(tip->F_explain);
    return;
  }
  if (inputText->text().empty()) return ToastManager::tip(Tip::messageEmpty);
  ChatSendReq request;
  request.set_channel(talkState);
  request.set_playerid(CurryPlayerId);
  request.set_chat(inputText->text());
  if (!saying.send(request, {MSG::ChatSendMyRes})) return;
  takeUpReturned();
  unheard.emplace_back(hearerOf(talkState, CurryPlayerId), inputText->text());
  inputText->setText("");
}

// What the server has refused, or a broken line has lost, can be said once more. It stands in the field until
// the player writes something or turns to others; and it comes neither while he types, nor before the line
// stands again: the server may have heard it.
void TalkManager::takeBackUnheard() {
  if (inputText->text() != returned) return;
  if (returned.empty() && (inputText->focused() || saying.waits() || !Net::lineStands())) return;
  const auto line =
      std::ranges::find(unheard, hearerOf(talkState, CurryPlayerId), &std::pair<int, std::string>::first);
  returned = line == unheard.end() ? "" : line->second;
  if (inputText->text() != returned) inputText->setText(returned);
}

// He says it again, or makes something else of it.
void TalkManager::takeUpReturned() {
  std::erase(unheard, std::pair(hearerOf(talkState, CurryPlayerId), std::exchange(returned, "")));
}

// The server also repeats what may have been lost: friends shouldn't read that twice.
void TalkManager::hearEcho(const ChatSendMyRes& echo) {
  const std::pair line(hearerOf(echo.channel(), echo.playerid()), echo.chat());
  if (std::erase(unheard, line) || !saying.waits() || unheard.empty()) return;
  unheard.pop_back();  // it has changed the words that were under way
  saying.answered();
}

void TalkManager::onEditChange() {
  HOTFIX(this);
  takeUpReturned();
  std::string allowed = utils::getSimpleNumOrSymbol(inputText->text());
  std::erase(allowed, ' ');
  if (allowed != inputText->text()) inputText->setText(allowed);
}
