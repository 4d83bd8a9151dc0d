#pragma once

#include "engine/tween.h"

class Image;

// A menu at the screen's side that unrolls.
class MainSideMenu : public Component {
 public:
  static Ref<MainSideMenu> instance;

  Ref<SceneObject> icon;  // where the pictures of newly unlocked entries fly to

  void show();  // or closes it when it is open
  void close();
  void hide();

  void started() override;
  static void members(Class&);

 private:
  Bound<SceneObject> backImg;  // in its place while it is closed
  Bound<SceneObject> content, btnClose;
  Bound<Image> backBoard;
  bool tag = false;  // it is moving
};
