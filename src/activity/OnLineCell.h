#pragma once

#include <optional>

#include "engine/object.h"
#include "engine/sprite.h"
#include "game/Welfare.names.h"

class Image;
class OnLineMnanger;
class Text;

// A reward for some time online: what it is, and how long it still takes.
class OnLineCell : public Component {
 public:
  Shared<const OnlineRewardDTO> info;

  // The last of the list has a frame of its own; without a word of it the frame stays.
  void InitCell(const OnlineRewardDTO& reward, std::optional<bool> moreFollow, Ref<OnLineMnanger> list);
  void OnClickGet();
  static std::string needed(int seconds);
  static std::string countDown(int64_t seconds);

  void frame(float) override;
  static void members(Class&);

 private:
  Ref<OnLineMnanger> manager;
  int64_t remainderTime = -1;  // seconds that are shown
  Bound<SceneObject> canReceive, shader, Check, content;
  Bound<Text> onLineTime, lackTime;
  Bound<Image> Board;
  std::vector<Sprite> boardSpr;
};
