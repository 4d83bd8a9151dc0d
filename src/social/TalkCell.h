#pragma once

#include "engine/object.h"
#include "social/TalkChatInfo.h"

class Image;
class Text;

// One side of a line's cell.
struct TalkNode {
  Ref<Image> characterIcon;
  Ref<Text> words, Time;
  Ref<SceneObject> Node;

  static void members(Class&);
};

// A line of the chat: the player's own stand on the right, those of others on the left.
class TalkCell : public Component {
 public:
  TalkNode MySelfNode, OthersNode, CurryNode;
  int headId = -1;
  std::string headName;

  void init(bool fromMySelf, TalkChatInfo chatInfo);
  // With the writer's picture, and his name where several write.
  void show(bool fromMySelf, int head, const std::string& writer, const TalkChatInfo& line);

  static void members(Class&);
};
