/*
 * Runs the friends' window: its methods send requests, and onDataRes() hands each reply to the
 * method that redraws the part concerned. opens() hides the parts, and the replies then decide
 * which of them appear. The friend list is not patched when somebody is accepted or deleted; it is
 * requested again and drawn as a whole. needshowmsg and asksSomebody carry a player's intention
 * from a click to its reply, so they are cleared as soon as they have served. A visit holds back
 * other messages through MsgManager::KeyMsgOver until awaitTown() sees the cover or gives up.
 */
#include "social/Friend.h"

#include "building/UBuilding.h"
#include "core/CommonVariable.h"
#include "core/cooldown.h"
#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/inputField.h"
#include "engine/text.h"
#include "game/Friend.pb.h"
#include "game/Info.pb.h"
#include "main/HeadCell.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "social/FriendDelete.h"
#include "social/FriendListCell.h"
#include "social/FriendRequestList.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"
#include "ui/fillCells.h"

MEMBERS(Friend, BaseWindow, instance, flRes, currentCell, needshowmsg, onClickClose, onClickHelp,
        RequestListReq, requestFriendList, updateFriendList, updateRequestState, updateRequestList,
        showDelete, onClickAddWnd, onClickAdd, onClickAddWndClose, onClickMsg, visit, select, listContent,
        list, noneTip, addWnd, requestBtn, msgWnd, deleteWnd, idInput, friendnum, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

Ref<Friend> Friend::instance;

namespace {

// The visit itself is led by the main screen.
constexpr MSG::Id heard[] = {MSG::FriendsListRes,   MSG::FriendRequestRes, MSG::FriendRequestListRes,
                             MSG::FriendRespondRes, MSG::FriendDeleteRes,  MSG::TipRes};

}  // namespace

void Friend::created() {
  instance = this;
  MsgManager::listen(heard, this);
}

void Friend::destroyed() {
  // The same array serves both calls, so an id added to heard is also dropped here.
  MsgManager::unlisten(heard, this);
}

// --- Opening and closing ---

bool Friend::opens(Ref<UBuilding>) {
  // Refusing comes before anything is changed, so a window that may not open keeps its flags and
  // parts as they were.
  if (!mayAsk(MSG::FriendDeleteReq) || !mayAsk(MSG::FriendRequestListReq)) return false;
  endCells(*listContent, 0);
  // If these stayed set from the last time, the next list of requests would go into the box, or
  // the next TipRes would raise addWnd.
  needshowmsg = asksSomebody = false;
  // A braced list in a for loop needs one common type, hence the explicit Ref<SceneObject>; msgWnd
  // and deleteWnd are components, so their objects are taken.
  for (const Ref<SceneObject>& part :
       {Ref<SceneObject>(msgWnd->object()), Ref<SceneObject>(addWnd), Ref<SceneObject>(deleteWnd->object()),
        Ref<SceneObject>(list), Ref<SceneObject>(noneTip), Ref<SceneObject>(requestBtn)})
    part->setActive(false);
  showCount(0);
  return true;
}

void Friend::onClickClose() {
  HOTFIX(this);
  close();
}

void Friend::onClickHelp() {
  HOTFIX(this);
  showHelp(Tarn::CommonVariable::TipType::helpFriend);
}

// --- The list ---

void Friend::requestFriendList() {
  HOTFIX(this);
  if (mayAsk(MSG::FriendsListReq)) Net::send(FriendsListReq());
}

void Friend::askAgain() {
  requestFriendList();
  RequestListReq();
  // The exchange reads and clears the flag in one step, so addWnd comes back once for each request
  // sent. This path does not empty idInput as onClickAddWnd() does.
  if (std::exchange(asksSomebody, false)) addWnd->setActive(true);  // lost with the line, perhaps
}

void Friend::updateFriendList(Shared<const FriendsListRes> reply) {
  HOTFIX(this, reply);
  const int count = reply ? reply->friends_size() : 0;
  // An empty or null reply clears the display but not flRes. After the last friend is deleted the
  // count says 0/20 while flRes still holds the list before that.
  if (count) flRes = reply;
  // default_instance() lives as long as the program, so its empty list can be passed by reference
  // when there is no reply.
  fillCells(*listContent, reply ? reply->friends() : FriendsListRes::default_instance().friends(),
            FriendListCell::showing(FriendListCell::Known));
  list->setActive(count);
  noneTip->setActive(!count);
  showCount(count);
}

void Friend::showCount(int friends) {
  friendnum->setText(str("好友数量:", friends, "/20"));
}

void Friend::select(Ref<HeadCell> cell) {
  HOTFIX(this, cell);
  // Only the former cell is told to change; the new one is merely remembered. Choosing the current
  // cell again unselects it, yet it stays current.
  if (currentCell) currentCell->unSelect();
  currentCell = cell;
}

void Friend::showDelete(Shared<const PlayerMsg> player) {
  HOTFIX(this, player);
  deleteWnd->show(player);
}

// --- Asking somebody ---

void Friend::onClickAddWnd() {
  HOTFIX(this);
  addWnd->setActive(true);
  idInput->setText("");
}

void Friend::onClickAddWndClose() {
  HOTFIX(this);
  addWnd->setActive(false);
}

void Friend::onClickAdd() {
  HOTFIX(this);
  const std::string code = trimmed(idInput->text());
  if (code.empty()) return ToastManager::tip("好友身份码不能为空");
  if (!mayAsk(MSG::FriendRequestReq)) return;
  // The text is trimmed first, so " 123 " asks player 123. A code that does not parse or is
  // negative ends here, while 0 passes.
  const std::optional<int> id = wholeNumber(code);
  if (!id || *id < 0) return ToastManager::tip("身份码格式错误");
  FriendRequestReq request;
  request.set_playerid(*id);
  if (!Net::send(request)) return;
  // Set only after a successful send: a failed one leaves addWnd open with the code in it. From
  // here FriendRequestRes clears the flag, or TipRes or askAgain() takes it and opens addWnd
  // again.
  asksSomebody = true;
  addWnd->setActive(false);
}

// --- Being asked ---

void Friend::RequestListReq() {
  HOTFIX(this);
  if (!instance) instance = this;
  Net::send(FriendRequestListReq());
}

void Friend::onClickMsg() {
  HOTFIX(this);
  // Set before show(), which sends the request, so that the reply finds it.
  needshowmsg = true;
  msgWnd->show();
}

void Friend::updateRequestState(Shared<const FriendRequestListRes> reply) {
  HOTFIX(this, reply);
  requestBtn->setActive(reply && reply->players_size());
}

void Friend::updateRequestList(Shared<const FriendRequestListRes> reply) {
  HOTFIX(this, reply);
  needshowmsg = false;
  msgWnd->updateRequestList(reply);
}

// --- Visits ---

// Until the friend's town stands, what belongs into it waits.
void Friend::visit(Shared<const PlayerMsg> player) {
  HOTFIX(this, player);
  if (!player || !mayAsk(MSG::VisitPlayerReq)) return;
  VisitPlayerReq request;
  request.set_playerid(player->playerid());
  if (!visiting.send(request, {MSG::VisitPlayerRes})) return;
  // KeyMsgOver is cleared only once the request is out; a failed send must not hold messages back,
  // as nothing would release them.
  MsgManager::KeyMsgOver = false;
  awaitTown();
}

// The cover lifts when the town stands, and what waits comes then. Without an answer there will be none.
void Friend::awaitTown() {
  const bool covered = MainButtonUi::_instance && MainButtonUi::_instance->covers();
  if (covered || MsgManager::KeyMsgOver) return;
  // Looks again while the answer is still due. Once waits() is false with no cover up, the line
  // below releases the messages itself.
  if (visiting.waits()) return later(1, &Friend::awaitTown);
  MsgManager::KeyMsgOver = true;
}

void Friend::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  switch (msg) {
    case MSG::FriendsListRes:
      updateFriendList(messageEvent.as<FriendsListRes>());
      break;
    case MSG::FriendRequestRes:
      // Without this, a later TipRes about something else would open addWnd again.
      asksSomebody = false;
      ToastManager::tip("好友申请已发送", false);
      break;
    case MSG::TipRes:  // says why not: the player can correct the code
      if (std::exchange(asksSomebody, false)) addWnd->setActive(true);
      break;
    case MSG::FriendRequestListRes: {
      const auto reply = messageEvent.as<FriendRequestListRes>();
      updateRequestState(reply);
      // The button follows each reply, but the box is filled only if it was asked for or is open.
      // An open box is thus refreshed after each answer the player gives.
      if (needshowmsg || msgWnd->object().active()) updateRequestList(reply);
      break;
    }
    case MSG::FriendRespondRes:
      // A refusal changes no friendship, so the friend list is requested only on agreement; the
      // requests are fetched in both cases.
      if (messageEvent.as<FriendRespondRes>()->agree()) {
        ToastManager::tip("好友添加成功", false);
        requestFriendList();
      }
      RequestListReq();
      break;
    case MSG::FriendDeleteRes:
      ToastManager::tip("好友删除成功", false);
      requestFriendList();
      break;
  }
}
