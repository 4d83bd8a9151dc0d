#pragma once

#include <functional>
#include <vector>

#include "engine/tween.h"

class Group;

// The story that a new player sees before he comes to the town: four pictures with a text each, then the
// game's title on a picture that shrinks and gives way to the town.
class CG : public Component {
 public:
  using Action = std::function<void()>;

  void show(bool start, Action callback);  // without `start` only the first cover
  void onClickNext(bool force);            // to the next picture, at once or when the text has had its time
  void fadeOut();                          // to the end

  static void members(Class&);

 private:
  void showScene(bool force);
  void ToShowText();
  void advance();
  void stopTimers();
  void end();

  Bound<Group> logo, baseImg;
  Bound<SceneObject> opening;    // the town on it; later pictures change over before its dark
  Bound<SceneObject> baseFront;  // what frames the title at the end
  Bound<Group> baseFrontImg;     // the picture in it
  std::vector<Ref<Group>> sceneTextNode, cgImgList;
  Bound<SceneObject> Skip, skipOnce;

  Action callback;
  int index = 0;
  int state = 0;
  Tween fading;  // of the picture that comes
};
