#pragma once

#include "engine/object.h"
#include "engine/sprite.h"
#include "game/Welfare.names.h"

class Button;
class Image;
class Text;

// A box that opens once the player has signed in so many times.
class SourceBtn : public Component {
 public:
  int sourceNum = 0, SourceGroup = 0;

  void SourceInit(const SignInfo& box, int groupNum);
  void ClickSourceBtn();

  static void members(Class&);

 private:
  Bound<SceneObject> canReceiveImage;
  Bound<Image> picture;
  Bound<Button> button;
  Bound<Text> days;
  Sprite boxSprite, boxOpenSprite;
};
