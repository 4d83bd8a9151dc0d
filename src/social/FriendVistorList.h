#pragma once

#include "engine/object.h"
#include "game/Friend.names.h"

class Text;

// What the player has on a visit: the way to the other friends, and the helps that are left.
class FriendVistorList : public Component {
 public:
  static Ref<FriendVistorList> instance;

  Vec3 stops;  // where the bar rests, from the edge of the screen

  void init(Shared<const FriendsListRes> flRes);
  void onClickShow();
  void onClickHide();
  void UpdateHelpNum(int helpNum);
  void CheckShowHelp();
  void HelpShuoMing();
  void GoHelp();
  void show();

  void created() override;
  void frame(float) override;
  static void members(Class&);

 private:
  void slide(bool open, float seconds);

  Bound<SceneObject> bar, listContent, btnShow, btnHide, list, nonetip;
  Bound<Text> buildingHelpNum;
  bool explains = false;  // how to help, once the town can be seen
};
