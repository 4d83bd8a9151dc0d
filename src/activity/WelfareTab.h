#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

class Button;
class Image;
class Text;
class WelfareManager;

// A tab of the welfare window, for one kind of present.
class WelfareTab : public Component {
 public:
  int infoType = 0;  // WelfareManager::Present

  void InitTab(int type, Ref<WelfareManager> window);
  void Choose(bool frombutton);
  void unChoose();
  void mark(bool waits);  // something can be taken there

  static void members(Class&);

 private:
  void show(bool chosen);

  Ref<WelfareManager> manager;
  Bound<Image> tabIcon;
  Bound<Button> tabButton;
  Bound<Text> tabTxt;
  Bound<SceneObject> badge;
  Sprite selectImg, normalImg;
  Color chooseTabNameColor, unChooseTabNameColor, chooseEffectColor, unChooseEffectColor;
};
