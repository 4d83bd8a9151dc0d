#pragma once

#include "engine/sprite.h"
#include "game/Info.names.h"
#include "main/HeadCell.h"

class Text;

// A player in a list: a friend, somebody who asks to be one, or a friend whose town is near.
class FriendListCell : public Component {
 public:
  enum Type : int { Known, Asks };
  Shared<const PlayerMsg> msg;
  int type = Known;

  void init(Shared<const PlayerMsg> player, int kind);
  void onClickVisit();
  void onClickPrivate();
  void onClickDelete();
  void onClickAccept();
  void onClickRefuse();

  // For fillCells().
  static std::function<void(SceneObject& row, const PlayerMsg& player)> showing(Type type);
  static std::string headOf(const PlayerMsg& player);  // the name of the picture
  static bool respond(const std::vector<int>& players, bool agree);
  static void members(Class&);

 private:
  void answer(bool agree);

  Bound<HeadCell> cell;
  Bound<Text> nameText, level;
  Bound<SceneObject> listnode, msgnode;  // the buttons for each type
};
