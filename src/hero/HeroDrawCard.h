#pragma once

#include "engine/tween.h"

class Image;
class Text;

// A card with something that was drawn. It lies on its face until it is turned over.
class HeroDrawCard : public Component {
 public:
  void initCard(int itemid, int num);
  Tween turnOver();
  void switchItemEffect(int index);  // one of the glows behind heroes
  int hero() const;                  // who is on it; 0 for things
  void openMessage();

  static void members(Class&);

 private:
  int itemid = 0;
  Bound<SceneObject> back, face, backlight, burst;
  Bound<Image> itemBoard;
};
