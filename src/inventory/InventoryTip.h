#pragma once

#include "engine/object.h"

class Text;

// The warehouse, at the edge of the screen while gained goods fly into it: how full it is, and what comes.
class InventoryTip : public Component {
 public:
  inline static Vec3 lastAddPos;  // where addNum rests

  Bound<Text> addNum;
  Bound<SceneObject> icon;  // where the goods fly to

  void show();
  void hide();  // once it has come in and been looked at

  // "+12" rises to `lastpos`. `obj` is the label that it is modelled on.
  static void OpenAddNum(Ref<SceneObject> obj, Vec3 lastpos, int num);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void slide(float to, float wait, std::function<void()> done);

  Bound<Text> num;
  Bound<SceneObject> board;
  bool moveout = false;     // it has come in
  bool needtohide = false;  // as soon as it has
  int shown = 0;            // the number counts up to the present one
};
