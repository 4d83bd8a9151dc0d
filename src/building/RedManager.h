#pragma once

#include "engine/sprite.h"
#include "ui/BaseWindow.h"

class Image;
class ScrollView;
class Text;

// Tells the story of a heritage site.
class RedManager : public BaseWindow {
 public:
  int typeId = 0;  // the story's row in t_travel

  // The window may have further pages: setting the flag turns to one.
  inline static bool flag = false;
  inline static int redIndex = 0;
  inline static bool RedTextFlag = false;  // a page has been turned

  void show(Ref<UBuilding> building);
  void quit();
  Routine InsSrollBar();  // back to the beginning of the text

  void shown() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  Bound<Text> biaoti, address, introduceText;
  Bound<Image> photo;
  Bound<ScrollView> scrollRect;
  std::vector<Sprite> photos;  // of the sites, in the order of their types
  std::vector<Ref<SceneObject>> content;
};
