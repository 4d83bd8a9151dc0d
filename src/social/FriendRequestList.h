#pragma once

#include "engine/object.h"
#include "game/Friend.names.h"

// The box with those who ask to be the player's friends.
class FriendRequestList : public Component {
 public:
  Shared<const FriendRequestListRes> frlRes;

  void show();
  void requestList();
  void updateRequestList(Shared<const FriendRequestListRes> reply);
  void onClickClose();
  void onClickAllAccept();
  void onClickAllRefuse();

  static void members(Class&);

 private:
  void respondAll(bool agree);

  Bound<SceneObject> listContent, list, btnAllAccept, btnAllRefuse, nonttip;
};
