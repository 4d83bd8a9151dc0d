#pragma once

#include "engine/object.h"
#include "game/Info.names.h"

class Image;
class TalkManager;
class Text;

// Somebody with whom the player talks, in the chat's column.
class headCell : public Component {
 public:
  std::string headName = "TX_default";
  int playerId = 0;
  Shared<const PlayerMsg> msg;
  Ref<TalkManager> manager;
  Bound<SceneObject> redDot;  // he has written something that was not fetched yet
  Bound<Image> Mask;          // marks the one who is chosen

  void InIt(Shared<const PlayerMsg> msg, Ref<TalkManager> manager, bool ShowRedDot);
  void TalkReq();
  void OnClickTalkReq();
  void OnClickDelete();
  void unSelect();

  static void members(Class&);

 private:
  bool fetch();  // his new lines, unless that was done just now

  Bound<Image> headIcon;
  Bound<Text> nameText;
};
