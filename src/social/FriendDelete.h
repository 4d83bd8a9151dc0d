#pragma once

#include "engine/object.h"
#include "game/Info.names.h"

class Image;
class Text;

// Asks whether a friend is to be one no longer.
class FriendDelete : public Component {
 public:
  Shared<const PlayerMsg> msg;

  void show(Shared<const PlayerMsg> player);
  void onClickDelete();
  void onClickClose();

  static void members(Class&);

 private:
  Bound<Image> headIcon;
  Bound<Text> nameText, levelText;
};
