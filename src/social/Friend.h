#pragma once

#include "game/Friend.names.h"
#include "game/Info.names.h"
#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}
class FriendDelete;
class FriendRequestList;
class HeadCell;
class InputField;
class Text;

// The friends' window: who they are, who would like to be one, and the way into their towns.
class Friend : public BaseWindow {
 public:
  static Ref<Friend> instance;

  Shared<const FriendsListRes> flRes;  // the last list with somebody in it
  Ref<HeadCell> currentCell;
  bool needshowmsg = false;  // the box of requests waits for its list

  void onClickClose();
  void onClickHelp();
  void RequestListReq();
  void requestFriendList();
  void askAgain() override;
  void updateFriendList(Shared<const FriendsListRes> list);
  void updateRequestState(Shared<const FriendRequestListRes> list);
  void updateRequestList(Shared<const FriendRequestListRes> list);
  void showDelete(Shared<const PlayerMsg> player);
  void onClickAddWnd();
  void onClickAdd();
  void onClickAddWndClose();
  void onClickMsg();
  void visit(Shared<const PlayerMsg> player);
  void select(Ref<HeadCell> cell);
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  void showCount(int friends);
  void awaitTown();

  Net::Awaited visiting;
  bool asksSomebody = false;  // until the server has taken the code, or refused it

  Bound<SceneObject> listContent, list, noneTip, addWnd, requestBtn;
  Bound<FriendRequestList> msgWnd;
  Bound<FriendDelete> deleteWnd;
  Bound<InputField> idInput;
  Bound<Text> friendnum;
};
