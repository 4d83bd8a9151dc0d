#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

class Image;

// The pages that explain the cauldron game.
class dbdg_help : public Component {
 public:
  int index = 0;       // the page
  float waittime = 0;  // until it may be turned

  void show();
  void onClickNext(bool isNext);

  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showPage();

  Bound<SceneObject> tip;  // that a touch goes on
  Bound<Image> icon;
  Bound<SceneObject> back;  // to the page before, if there is one
  std::vector<Sprite> iconSprite;
  int maxindex = 4;
};
